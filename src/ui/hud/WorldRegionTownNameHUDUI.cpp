#include "ui/hud/WorldRegionTownNameHUDUI.h"

#include "client/NotBuilt.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "simulation/town/TownData.h"
#include "simulation/world/POITemplate.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(WorldRegionTownNameHUDUI::PrefillData) {
  type.In<WorldRegionTownNameHUDUI>();
  type.Add("m_tid", &Self::m_tid);
  type.Add("m_amount", &Self::m_amount);
}
QORV_DESCRIBE(WorldRegionTownNameHUDUI) {
  type.Add("m_canvasGroup", &Self::m_canvasGroup);
  type.Add("m_precacheUIPrefabs", &Self::m_precacheUIPrefabs);
  type.Add("m_prefillData", &Self::m_prefillData);
  type.Add("m_TownNameplate", &Self::m_TownNameplate);
  type.Add("m_worldNameplate", &Self::m_worldNameplate);
  type.Add("m_regionNameplate", &Self::m_regionNameplate);
  type.Add("m_rankAndEloRect", &Self::m_rankAndEloRect);
  type.Add("m_rankAndEloButton", &Self::m_rankAndEloButton);
  type.Add("m_townLevelButton", &Self::m_townLevelButton);
  type.Add("m_hudRankIcon", &Self::m_hudRankIcon);
}

Event<bool> WorldRegionTownNameHUDUI::OnShowTownButtons;
Event<> WorldRegionTownNameHUDUI::del_SAFEChanged;

void WorldRegionTownNameHUDUI::SetHiddenForCombat(bool /*a_hidden*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetHiddenForCombat");
}
void WorldRegionTownNameHUDUI::SetForceEntireHUDHidden(bool /*a_hidden*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetForceEntireHUDHidden");
}
void WorldRegionTownNameHUDUI::StartupHUD() {
  NotBuilt("WorldRegionTownNameHUDUI::StartupHUD");
}
void WorldRegionTownNameHUDUI::InitIndicators(bool /*a_showTransition*/) {
  NotBuilt("WorldRegionTownNameHUDUI::InitIndicators");
}
void WorldRegionTownNameHUDUI::EnterMap() {
  NotBuilt("WorldRegionTownNameHUDUI::EnterMap");
}
void WorldRegionTownNameHUDUI::EnteringMapHUD() {
  NotBuilt("WorldRegionTownNameHUDUI::EnteringMapHUD");
}
void WorldRegionTownNameHUDUI::HomeButtonClicked() {
  NotBuilt("WorldRegionTownNameHUDUI::HomeButtonClicked");
}
void WorldRegionTownNameHUDUI::BackToTown() {
  NotBuilt("WorldRegionTownNameHUDUI::BackToTown");
}
void WorldRegionTownNameHUDUI::VisitFriendTownClicked(IAuthUser* /*a_user*/, bool /*a_guildMate*/) {
  NotBuilt("WorldRegionTownNameHUDUI::VisitFriendTownClicked");
}
void WorldRegionTownNameHUDUI::PvPButtonClicked() {
  NotBuilt("WorldRegionTownNameHUDUI::PvPButtonClicked");
}
void WorldRegionTownNameHUDUI::PvPConfirmed() {
  NotBuilt("WorldRegionTownNameHUDUI::PvPConfirmed");
}
void WorldRegionTownNameHUDUI::AttackTutorialPOILoadingScreenShown(Ref<POITemplate> /*a_poiTemplate*/,
                                                                   Ref<TownData> /*a_supplyRunTown*/,
                                                                   Location /*a_loc*/) {
  NotBuilt("WorldRegionTownNameHUDUI::AttackTutorialPOILoadingScreenShown");
}
void WorldRegionTownNameHUDUI::OwnTownAttackButtonClicked() {
  NotBuilt("WorldRegionTownNameHUDUI::OwnTownAttackButtonClicked");
}
void WorldRegionTownNameHUDUI::HideForCombat(bool /*a_InCombat*/) {
  NotBuilt("WorldRegionTownNameHUDUI::HideForCombat");
}
void WorldRegionTownNameHUDUI::InPvECombat(bool /*a_OK*/) {
  NotBuilt("WorldRegionTownNameHUDUI::InPvECombat");
}
void WorldRegionTownNameHUDUI::SetButtonVisibility(bool /*a_isVisible*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetButtonVisibility");
}
void WorldRegionTownNameHUDUI::UpdateHUDMapButtons() {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateHUDMapButtons");
}
void WorldRegionTownNameHUDUI::HideForFollowCam(bool /*a_hide*/) {
  NotBuilt("WorldRegionTownNameHUDUI::HideForFollowCam");
}
void WorldRegionTownNameHUDUI::ResetUIAfterResync() {
  NotBuilt("WorldRegionTownNameHUDUI::ResetUIAfterResync");
}
void WorldRegionTownNameHUDUI::RefreshUIOnReload(bool /*a_isNewTown*/) {
  NotBuilt("WorldRegionTownNameHUDUI::RefreshUIOnReload");
}
void WorldRegionTownNameHUDUI::SetConnectivityStatus(Connectivity::ConnectionStrength /*a_status*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetConnectivityStatus");
}
void WorldRegionTownNameHUDUI::HideNotifications() {
  NotBuilt("WorldRegionTownNameHUDUI::HideNotifications");
}
void WorldRegionTownNameHUDUI::MakeLocksmithPanelLastSibling() {
  NotBuilt("WorldRegionTownNameHUDUI::MakeLocksmithPanelLastSibling");
}
void WorldRegionTownNameHUDUI::EvaluateNameplateState() {
  NotBuilt("WorldRegionTownNameHUDUI::EvaluateNameplateState");
}
void WorldRegionTownNameHUDUI::ShowTownName(bool /*a_show*/, bool /*a_updateRankAndElo*/) {
  NotBuilt("WorldRegionTownNameHUDUI::ShowTownName");
}
void WorldRegionTownNameHUDUI::ShowWorldMapNameplate(bool /*a_show*/) {
  NotBuilt("WorldRegionTownNameHUDUI::ShowWorldMapNameplate");
}
void WorldRegionTownNameHUDUI::ShowRegionMapNameplate(bool /*a_show*/, bool /*a_force*/) {
  NotBuilt("WorldRegionTownNameHUDUI::ShowRegionMapNameplate");
}
void WorldRegionTownNameHUDUI::UpdateRankAndEloPosition(bool /*a_forceShow*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateRankAndEloPosition");
}
void WorldRegionTownNameHUDUI::ShowRankAndElo(bool /*a_show*/) {
  NotBuilt("WorldRegionTownNameHUDUI::ShowRankAndElo");
}
void WorldRegionTownNameHUDUI::RefreshPvPELO() {
  NotBuilt("WorldRegionTownNameHUDUI::RefreshPvPELO");
}
void WorldRegionTownNameHUDUI::UpdateElo(PvPData* /*a_oldData*/, PvPData* /*a_newData*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateElo");
}
void WorldRegionTownNameHUDUI::UpdateRankIcon() {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateRankIcon");
}
Ref<Sprite> WorldRegionTownNameHUDUI::GetTrophiesIcon() const {
  return m_TownNameplate ? m_TownNameplate->GetEloIcon() : nullptr;
}
void WorldRegionTownNameHUDUI::DisplayTownName(const std::string& /*a_name*/) {
  NotBuilt("WorldRegionTownNameHUDUI::DisplayTownName");
}
void WorldRegionTownNameHUDUI::RefreshPlayerTownNameDisplay() {
  NotBuilt("WorldRegionTownNameHUDUI::RefreshPlayerTownNameDisplay");
}
void WorldRegionTownNameHUDUI::SetupTownNameplateForFriend(int32_t /*a_pvpRank*/, int32_t /*a_level*/,
                                                           int32_t /*a_elo*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetupTownNameplateForFriend");
}
void WorldRegionTownNameHUDUI::ResetTownNameplateForPlayer() {
  NotBuilt("WorldRegionTownNameHUDUI::ResetTownNameplateForPlayer");
}
void WorldRegionTownNameHUDUI::EnableRankAndTownButtons(bool /*a_enable*/) {
  NotBuilt("WorldRegionTownNameHUDUI::EnableRankAndTownButtons");
}
void WorldRegionTownNameHUDUI::UpdateXPAndLevel(Experience& /*a_sender*/,
                                                const Experience::ChangedEventArgs& /*a_args*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateXPAndLevel");
}
void WorldRegionTownNameHUDUI::UpdateLevelNumber(int32_t /*a_nLevel*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateLevelNumber");
}
void WorldRegionTownNameHUDUI::UpdateXPBar(const Experience& /*a_exp*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateXPBar");
}
void WorldRegionTownNameHUDUI::UpdateSAFEIndicators(bool /*a_maxStorageUpdate*/, bool /*a_lerpValues*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateSAFEIndicators");
}
bool WorldRegionTownNameHUDUI::NotificationSeen(int32_t /*a_id*/) const {
  NotBuilt("WorldRegionTownNameHUDUI::NotificationSeen");
}
void WorldRegionTownNameHUDUI::SetNotificationSeen(int32_t /*a_id*/) {
  NotBuilt("WorldRegionTownNameHUDUI::SetNotificationSeen");
}
void WorldRegionTownNameHUDUI::OnMissionRewardCollected(MissionInstance* /*a_mission*/) {
  NotBuilt("WorldRegionTownNameHUDUI::OnMissionRewardCollected");
}
void WorldRegionTownNameHUDUI::OpenDefenseLog() {
  NotBuilt("WorldRegionTownNameHUDUI::OpenDefenseLog");
}
void WorldRegionTownNameHUDUI::OpenLeaderboards() {
  NotBuilt("WorldRegionTownNameHUDUI::OpenLeaderboards");
}
void WorldRegionTownNameHUDUI::OpenRewards() {
  NotBuilt("WorldRegionTownNameHUDUI::OpenRewards");
}
void WorldRegionTownNameHUDUI::OpenMeteorRewards() {
  NotBuilt("WorldRegionTownNameHUDUI::OpenMeteorRewards");
}
QuestPanel* WorldRegionTownNameHUDUI::ShowQuestPanel() {
  NotBuilt("WorldRegionTownNameHUDUI::ShowQuestPanel");
}
void WorldRegionTownNameHUDUI::TutorialShowResources(bool /*a_show*/) {
  NotBuilt("WorldRegionTownNameHUDUI::TutorialShowResources");
}
void WorldRegionTownNameHUDUI::OverlayTownNameplate(bool /*a_show*/, bool /*a_fade*/, bool /*overrideTutorial*/,
                                                    std::function<void()> /*a_onOverlayComplete*/, float /*m_delay*/) {
  NotBuilt("WorldRegionTownNameHUDUI::OverlayTownNameplate");
}
void WorldRegionTownNameHUDUI::OverlayCanvas(Canvas* /*a_canvas*/, FadeGroup* /*a_canvasGroup*/, bool /*a_show*/,
                                             bool /*a_fade*/, std::function<void()> /*a_onComplete*/) {
  NotBuilt("WorldRegionTownNameHUDUI::OverlayCanvas");
}
void WorldRegionTownNameHUDUI::OnDMOfferOpened(bool /*a_opened*/, bool /*a_purchased*/) {
  NotBuilt("WorldRegionTownNameHUDUI::OnDMOfferOpened");
}
void WorldRegionTownNameHUDUI::GenerateResourceShower(Vector3 /*a_startPosition*/, Enums::RTYPE /*a_resourceType*/,
                                                      int32_t /*a_amount*/, int32_t /*a_finalAmount*/,
                                                      ResourceShowerSettings* /*a_showerSettings*/,
                                                      ResourceBarPanel* /*overrideResBar*/, bool /*a_isTownXP*/,
                                                      Enums::RARITY /*a_tokenRarity*/) {
  NotBuilt("WorldRegionTownNameHUDUI::GenerateResourceShower");
}
void WorldRegionTownNameHUDUI::GenerateResourceShowerForMissingResources(Vector3 /*a_startPosition*/,
                                                                         ResourceShowerSettings* /*a_showerSettings*/,
                                                                         ResourceBarPanel* /*overrideResBar*/) {
  NotBuilt("WorldRegionTownNameHUDUI::GenerateResourceShowerForMissingResources");
}
void WorldRegionTownNameHUDUI::GenerateEventResourceShower(Vector3 /*a_startPosition*/, int32_t /*a_tid*/,
                                                           int32_t /*a_amount*/,
                                                           ResourceShowerSettings* /*a_showerSettings*/,
                                                           std::function<void()> /*a_onComplete*/) {
  NotBuilt("WorldRegionTownNameHUDUI::GenerateEventResourceShower");
}
void WorldRegionTownNameHUDUI::CacheAndPrefillResourceShowerObject(Enums::RTYPE /*a_resourceType*/, bool /*a_isTownXP*/,
                                                                   Enums::RARITY /*a_tokenRarity*/) {
  NotBuilt("WorldRegionTownNameHUDUI::CacheAndPrefillResourceShowerObject");
}
void WorldRegionTownNameHUDUI::CancelAllShowers() {
  NotBuilt("WorldRegionTownNameHUDUI::CancelAllShowers");
}
void WorldRegionTownNameHUDUI::CancelAllShowersOfType(Enums::RTYPE /*a_resourceType*/,
                                                      ResourceShower* /*a_exception*/) {
  NotBuilt("WorldRegionTownNameHUDUI::CancelAllShowersOfType");
}
bool WorldRegionTownNameHUDUI::HasActiveResourceShowers() const {
  NotBuilt("WorldRegionTownNameHUDUI::HasActiveResourceShowers");
}
void WorldRegionTownNameHUDUI::UpdateResourceBarToBeCurrent(Enums::RTYPE /*a_resType*/, bool /*a_lerp*/) {
  NotBuilt("WorldRegionTownNameHUDUI::UpdateResourceBarToBeCurrent");
}
bool WorldRegionTownNameHUDUI::CanShowDustResourceBar() const {
  NotBuilt("WorldRegionTownNameHUDUI::CanShowDustResourceBar");
}

}  // namespace qorv
