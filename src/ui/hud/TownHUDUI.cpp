#include "ui/hud/TownHUDUI.h"

#include "client/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(TownHUDUI::SocialTab) {
  QORV_MEMBERS(TownHUDUI::SocialTab, Friends, Mailbox, Guild);
}
QORV_DESCRIBE(TownHUDUI) {
  type.Add("m_ShopButton", &Self::m_ShopButton);
  type.Add("m_MapButton", &Self::m_MapButton);
  type.Add("m_HomeButton", &Self::m_HomeButton);
  type.Add("m_FreeSafesButton", &Self::m_FreeSafesButton);
  type.Add("m_LibraryButton", &Self::m_LibraryButton);
  type.Add("m_moveModeButton", &Self::m_moveModeButton);
  type.Add("m_OptionsButton", &Self::m_OptionsButton);
  type.Add("m_socialButton", &Self::m_socialButton);
  type.Add("m_ChatButton", &Self::m_ChatButton);
  type.Add("m_NewspaperButton", &Self::m_NewspaperButton);
  type.Add("m_eventsButton", &Self::m_eventsButton);
  type.Add("m_MeteorButton", &Self::m_MeteorButton);
  type.Add("m_meteorRevealAnimator", &Self::m_meteorRevealAnimator);
  type.Add("m_MissionSafesButton", &Self::m_MissionSafesButton);
  type.Add("m_battleButtonAnchor", &Self::m_battleButtonAnchor);
  type.Add("m_battleButtonAnimator", &Self::m_battleButtonAnimator);
  type.Add("m_battleButtonCanvasGroup", &Self::m_battleButtonCanvasGroup);
  type.Add("m_battleBtnGlowObj", &Self::m_battleBtnGlowObj);
  type.Add("m_arsenalBtnGlowObj", &Self::m_arsenalBtnGlowObj);
  type.Add("m_PlaceholderButtonsGO", &Self::m_PlaceholderButtonsGO);
  type.Add("m_ShopButtonPlaceholder", &Self::m_ShopButtonPlaceholder);
  type.Add("m_MapButtonPlaceholder", &Self::m_MapButtonPlaceholder);
  type.Add("m_FreeSafesButtonPlaceholder", &Self::m_FreeSafesButtonPlaceholder);
  type.Add("m_LibraryButtonPlaceholder", &Self::m_LibraryButtonPlaceholder);
  type.Add("m_moveModeButtonPlaceholder", &Self::m_moveModeButtonPlaceholder);
  type.Add("m_AchievementButtonPlaceholder", &Self::m_AchievementButtonPlaceholder);
  type.Add("m_socialButtonPlaceholder", &Self::m_socialButtonPlaceholder);
  type.Add("m_MissionSafesButtonPlaceholder", &Self::m_MissionSafesButtonPlaceholder);
  type.Add("m_MapNewNotification", &Self::m_MapNewNotification);
  type.Add("m_HomeNewNotification", &Self::m_HomeNewNotification);
  type.Add("m_DefenseLogNotification", &Self::m_DefenseLogNotification);
  type.Add("m_MoveModeNotification", &Self::m_MoveModeNotification);
  type.Add("m_secsToDelayNotification", &Self::m_secsToDelayNotification);
  type.Add("m_shopActive", &Self::m_shopActive);
}

Animator* TownHUDUI::LibraryButtonAnimator() {
  NotBuilt("TownHUDUI::LibraryButtonAnimator");
}
SceneObject* TownHUDUI::LibraryButtonAttractionPoint() {
  NotBuilt("TownHUDUI::LibraryButtonAttractionPoint");
}
bool TownHUDUI::HasActiveShowers() const {
  NotBuilt("TownHUDUI::HasActiveShowers");
}
void TownHUDUI::MapButtonClicked() {
  NotBuilt("TownHUDUI::MapButtonClicked");
}
void TownHUDUI::EnterMap() {
  NotBuilt("TownHUDUI::EnterMap");
}
Routine TownHUDUI::EnterMapCR(bool /*a_refreshRegionNameplates*/) {
  NotBuilt("TownHUDUI::EnterMapCR");
}
void TownHUDUI::EnteringMapHUD() {
  NotBuilt("TownHUDUI::EnteringMapHUD");
}
void TownHUDUI::ExitMapToHUD() {
  NotBuilt("TownHUDUI::ExitMapToHUD");
}
void TownHUDUI::HomeButtonClicked() {
  NotBuilt("TownHUDUI::HomeButtonClicked");
}
void TownHUDUI::ReturnHomeFromFriendsTown(TownMode /*a_townMode*/) {
  NotBuilt("TownHUDUI::ReturnHomeFromFriendsTown");
}
void TownHUDUI::ResetUIAfterResync() {
  NotBuilt("TownHUDUI::ResetUIAfterResync");
}
void TownHUDUI::RefreshUIOnReload(bool /*a_isNewTown*/) {
  NotBuilt("TownHUDUI::RefreshUIOnReload");
}
void TownHUDUI::HideForCombat(bool /*a_InCombat*/) {
  NotBuilt("TownHUDUI::HideForCombat");
}
void TownHUDUI::InPvECombat(bool /*a_OK*/) {
  NotBuilt("TownHUDUI::InPvECombat");
}
void TownHUDUI::HideForFollowCam(bool /*a_hide*/) {
  NotBuilt("TownHUDUI::HideForFollowCam");
}
void TownHUDUI::SetButtonVisibility(bool /*a_isVisible*/) {
  NotBuilt("TownHUDUI::SetButtonVisibility");
}
void TownHUDUI::SetTownButtonsActive(bool /*a_showShop*/, bool /*a_showPvP*/, bool /*a_showLog*/, bool /*a_showMap*/,
                                     bool /*a_showBattle*/, bool /*a_showOptions*/, bool /*a_showSocial*/,
                                     bool /*a_showLibrary*/, bool /*a_showChat*/, bool /*a_showMissions*/,
                                     bool /*a_showMove*/, bool /*a_showNewspaper*/) {
  NotBuilt("TownHUDUI::SetTownButtonsActive");
}
void TownHUDUI::SetTownButtonsActive(bool /*a_show*/) {
  NotBuilt("TownHUDUI::SetTownButtonsActive");
}
void TownHUDUI::UpdateHUDMapButtons() {
  NotBuilt("TownHUDUI::UpdateHUDMapButtons");
}
void TownHUDUI::TurnOnHomeButton(bool /*a_turnOn*/) {
  NotBuilt("TownHUDUI::TurnOnHomeButton");
}
Routine TownHUDUI::BeginPvP() {
  NotBuilt("TownHUDUI::BeginPvP");
}
void TownHUDUI::OpenPvPBrochureOnLoadComplete() {
  NotBuilt("TownHUDUI::OpenPvPBrochureOnLoadComplete");
}
bool TownHUDUI::HasMeteors() const {
  NotBuilt("TownHUDUI::HasMeteors");
}
bool TownHUDUI::ReadyForEvents() const {
  NotBuilt("TownHUDUI::ReadyForEvents");
}
bool TownHUDUI::CanAccessMoveMode() const {
  NotBuilt("TownHUDUI::CanAccessMoveMode");
}
void TownHUDUI::OnOpenShop() {
  NotBuilt("TownHUDUI::OnOpenShop");
}
void TownHUDUI::OpenShop(QorvShopCategory::CategoryType /*a_startCategory*/, const std::string& /*a_accessPoint*/) {
  NotBuilt("TownHUDUI::OpenShop");
}
void TownHUDUI::MeteorButtonClicked() {
  NotBuilt("TownHUDUI::MeteorButtonClicked");
}
void TownHUDUI::OpenDailyMissionsPanel() {
  NotBuilt("TownHUDUI::OpenDailyMissionsPanel");
}
void TownHUDUI::OpenDefenseRewards() {
  NotBuilt("TownHUDUI::OpenDefenseRewards");
}
void TownHUDUI::OpenDefenseScreen(bool /*a_openDefenseRewards*/) {
  NotBuilt("TownHUDUI::OpenDefenseScreen");
}
void TownHUDUI::OpenOptions() {
  NotBuilt("TownHUDUI::OpenOptions");
}
void TownHUDUI::OpenEvents() {
  NotBuilt("TownHUDUI::OpenEvents");
}
void TownHUDUI::OpenCitizenManagement() {
  NotBuilt("TownHUDUI::OpenCitizenManagement");
}
void TownHUDUI::OpenNewspaper(bool /*a_openedFromButton*/) {
  NotBuilt("TownHUDUI::OpenNewspaper");
}
void TownHUDUI::OpenGuilds(bool /*a_playRevealAnim*/) {
  NotBuilt("TownHUDUI::OpenGuilds");
}
void TownHUDUI::OpenSocial(bool /*a_playRevealAnim*/) {
  NotBuilt("TownHUDUI::OpenSocial");
}
void TownHUDUI::OpenSocial(SocialTab /*a_initialTab*/, bool /*a_playRevealAnim*/) {
  NotBuilt("TownHUDUI::OpenSocial");
}
void TownHUDUI::OpenGuildChatView(bool /*a_playRevealAnim*/) {
  NotBuilt("TownHUDUI::OpenGuildChatView");
}
void TownHUDUI::OpenGuildSearchView(bool /*a_playRevealAnim*/) {
  NotBuilt("TownHUDUI::OpenGuildSearchView");
}
void TownHUDUI::OnGuildInfoRetrievedForSocialAnimateIn() {
  NotBuilt("TownHUDUI::OnGuildInfoRetrievedForSocialAnimateIn");
}
void TownHUDUI::OnGuildInfoRetrievedForSocial() {
  NotBuilt("TownHUDUI::OnGuildInfoRetrievedForSocial");
}
void TownHUDUI::OnMoveModeButtonClicked() {
  NotBuilt("TownHUDUI::OnMoveModeButtonClicked");
}
void TownHUDUI::RefreshLocksmith() {
  NotBuilt("TownHUDUI::RefreshLocksmith");
}
void TownHUDUI::ShowLocksmith(bool /*a_show*/) {
  NotBuilt("TownHUDUI::ShowLocksmith");
}
void TownHUDUI::ForceOpenNextSafe() {
  NotBuilt("TownHUDUI::ForceOpenNextSafe");
}
void TownHUDUI::ShowMeteorButton(bool /*a_show*/) {
  NotBuilt("TownHUDUI::ShowMeteorButton");
}
void TownHUDUI::EnableMeteorRevealAnimator(bool /*a_enable*/) {
  NotBuilt("TownHUDUI::EnableMeteorRevealAnimator");
}
void TownHUDUI::RefreshEventButton() {
  NotBuilt("TownHUDUI::RefreshEventButton");
}
void TownHUDUI::UpdateEventButtonActiveState() {
  NotBuilt("TownHUDUI::UpdateEventButtonActiveState");
}
void TownHUDUI::UpdateXPAndLevel(Experience* /*a_sender*/, const Experience::ChangedEventArgs& /*a_args*/) {
  NotBuilt("TownHUDUI::UpdateXPAndLevel");
}
void TownHUDUI::SetBattleButtonGlowActive(bool /*a_active*/) {
  NotBuilt("TownHUDUI::SetBattleButtonGlowActive");
}
void TownHUDUI::SetArsenalButtonGlowActive(bool /*a_active*/) {
  NotBuilt("TownHUDUI::SetArsenalButtonGlowActive");
}
void TownHUDUI::PulseBattleButton() {
  NotBuilt("TownHUDUI::PulseBattleButton");
}
void TownHUDUI::PulseLibraryButtonAnimator() {
  NotBuilt("TownHUDUI::PulseLibraryButtonAnimator");
}
void TownHUDUI::ShowBattleButtonAsPopup() {
  NotBuilt("TownHUDUI::ShowBattleButtonAsPopup");
}
void TownHUDUI::HideBattleButtonAsPopup() {
  NotBuilt("TownHUDUI::HideBattleButtonAsPopup");
}
void TownHUDUI::SetTownButtonPlaceholderActive(bool /*a_showShop*/, bool /*a_showPvP*/, bool /*a_showLog*/,
                                               bool /*a_showMapVault*/, bool /*a_showOptions*/, bool /*a_showSocial*/,
                                               bool /*a_showLibrary*/, bool /*a_showChat*/, bool /*a_showMissions*/,
                                               bool /*a_showMove*/) {
  NotBuilt("TownHUDUI::SetTownButtonPlaceholderActive");
}
void TownHUDUI::PlayButtonRevealAnimation(bool /*a_showShop*/, bool /*a_showPvP*/, bool /*a_showLog*/,
                                          bool /*a_showMap*/, bool /*a_showVault*/, bool /*a_showOptions*/,
                                          bool /*a_showSocial*/, bool /*a_showLibrary*/, bool /*a_showChat*/,
                                          bool /*a_showMissions*/, bool /*a_showMove*/, bool /*a_showEvents*/,
                                          bool /*a_showNewspaper*/) {
  NotBuilt("TownHUDUI::PlayButtonRevealAnimation");
}
void TownHUDUI::GenerateCitizenTokenShower(int32_t /*a_templateID*/, Vector3 /*a_startPosition*/, int32_t /*a_amount*/,
                                           ResourceShowerSettings* /*a_showerSettings*/,
                                           std::function<void()> /*a_onComplete*/) {
  NotBuilt("TownHUDUI::GenerateCitizenTokenShower");
}
void TownHUDUI::GenerateTowerTokenShower(int32_t /*a_templateID*/, Vector3 /*a_startPosition*/, int32_t /*a_amount*/,
                                         ResourceShowerSettings* /*a_showerSettings*/,
                                         std::function<void()> /*a_onComplete*/) {
  NotBuilt("TownHUDUI::GenerateTowerTokenShower");
}
void TownHUDUI::GenerateGameObjectShower(Vector3 /*a_startPosition*/, SceneObject* /*a_target*/,
                                         SceneObject* /*a_gameObject*/, int32_t /*a_amount*/,
                                         ResourceShowerSettings* /*a_showerSettings*/,
                                         std::function<void()> /*a_onComplete*/,
                                         std::function<void()> /*a_onParticleComplete*/,
                                         std::function<void()> /*a_onFinalParticleComplete*/) {
  NotBuilt("TownHUDUI::GenerateGameObjectShower");
}
void TownHUDUI::InitIndicators(bool /*a_showTransition*/) {
  NotBuilt("TownHUDUI::InitIndicators");
}
void TownHUDUI::RefreshNotifications() {
  NotBuilt("TownHUDUI::RefreshNotifications");
}
void TownHUDUI::CheckForAndShowLogNotification() {
  NotBuilt("TownHUDUI::CheckForAndShowLogNotification");
}
void TownHUDUI::UpdatePvPButtons() {
  NotBuilt("TownHUDUI::UpdatePvPButtons");
}
void TownHUDUI::ShowMoveModeNotification() {
  NotBuilt("TownHUDUI::ShowMoveModeNotification");
}
void TownHUDUI::SetMoveModeNotifactionActive(bool /*a_active*/) {
  NotBuilt("TownHUDUI::SetMoveModeNotifactionActive");
}
void TownHUDUI::ShowArsenalNotification() {
  NotBuilt("TownHUDUI::ShowArsenalNotification");
}
void TownHUDUI::ForceArsenalNotifactionActive(bool /*a_active*/) {
  NotBuilt("TownHUDUI::ForceArsenalNotifactionActive");
}
void TownHUDUI::ShowSocialNotification() {
  NotBuilt("TownHUDUI::ShowSocialNotification");
}
void TownHUDUI::ShowDefenseNotification() {
  NotBuilt("TownHUDUI::ShowDefenseNotification");
}
void TownHUDUI::CheckSurvivalSafes() {
  NotBuilt("TownHUDUI::CheckSurvivalSafes");
}
void TownHUDUI::RefreshMapNotification(int32_t /*a_level*/) {
  NotBuilt("TownHUDUI::RefreshMapNotification");
}
void TownHUDUI::ShowMapNotifcation(bool /*a_active*/) {
  NotBuilt("TownHUDUI::ShowMapNotifcation");
}
void TownHUDUI::ShowHomeNotification(bool /*a_active*/) {
  NotBuilt("TownHUDUI::ShowHomeNotification");
}
void TownHUDUI::DisplayAchievementNotificationsWithDelay() {
  NotBuilt("TownHUDUI::DisplayAchievementNotificationsWithDelay");
}
void TownHUDUI::DisplayAchievementNotifications(float /*a_delayInSecs*/) {
  NotBuilt("TownHUDUI::DisplayAchievementNotifications");
}
void TownHUDUI::OnInitialTutorialComplete(int32_t /*a_tutorialID*/) {
  NotBuilt("TownHUDUI::OnInitialTutorialComplete");
}
bool TownHUDUI::NotificationSeen(int32_t /*a_id*/) const {
  NotBuilt("TownHUDUI::NotificationSeen");
}
void TownHUDUI::OnMissionRewardCollected(MissionInstance* /*a_mission*/) {
  NotBuilt("TownHUDUI::OnMissionRewardCollected");
}
void TownHUDUI::CheckForLeaderboardEventEnd() {
  NotBuilt("TownHUDUI::CheckForLeaderboardEventEnd");
}
void TownHUDUI::SetDMOfferNotif() {
  NotBuilt("TownHUDUI::SetDMOfferNotif");
}

}  // namespace qorv
