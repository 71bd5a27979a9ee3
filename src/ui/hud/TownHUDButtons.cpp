// Part of TownHUDUI: the screens that the buttons open, and which buttons are available.
#include <utility>

#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "net/TimeUtility.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/events/QorvEventData.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/TokenView.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/events/LiveEvents.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/flow/OpenScreen.h"
#include "ui/friends/FriendsUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/MissionsUI.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/offers/DMOfferUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/MeteorResetPopup.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/widgets/MoveToPopup.h"

namespace qorv {

namespace {

const NameHash REVEAL_TRIGGER("ButtonReveal");
constexpr int32_t c_placeholderTutorial = 1041;  // from this tutorial on, placeholders for locked buttons are visible

bool IsTutorialComplete(int32_t a_id) {
  return TutorialManager::HasInstance() && TutorialManager::Instance()->IsTutorialComplete(a_id);
}
bool CanJoinGuild() {
  const PlayerData* player = PlayerData::Current();
  return player && player->Town->XP->Level() >= QorvSimClient::Get().GuildConfig->JoinGuildMinPlayerLevel();
}

bool HasGuilds() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  return guilds && guilds->GuildServiceEnabled();
}
bool IsInGuild() {
  return HasGuilds() && QorvGuildManager::Instance()->LocalGuildInfo();
}

// Displays a message in response to a tap on a button that opens no screen.
void ShowMessage(const char* a_section, const char* a_key) {
  HUDFloatyTxt::EmitCenteredFloatyText(New<LocalizationText>(a_section, a_key), 2,
                                       HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

}  // namespace

// --- Available buttons ---

bool TownHUDUI::HasMeteors() const {
  return IsTutorialComplete(ARTIFACT_SLOT_TUTORIAL_ID);
}
bool TownHUDUI::ReadyForEvents() const {
  const PlayerData* player = PlayerData::Current();
  const QorvEventData* events = player ? player->QorvEventData.Get() : nullptr;
  return LiveEvents::AreEnabled() && events && events->m_hasAccess && !events->m_events.empty() &&
         TutorialManager::IsTrained();
}
bool TownHUDUI::CanAccessMoveMode() const {
  const PlayerInstance* player = Current::Player();
  return player && player->Data->Town->XP->Level() > 1;
}
void TownHUDUI::RefreshEventButton() {
  UIUtils::SetActive(m_eventsButton, ReadyForEvents());
}
// The first events of a player may begin while the town is displayed.
void TownHUDUI::OnEventsSynced() {
  if (m_OptionsButton && m_OptionsButton->Owner().Active()) RefreshEventButton();  // otherwise, all buttons are hidden
}
void TownHUDUI::UpdateEventButtonActiveState() {
  RefreshEventButton();
}
void TownHUDUI::ShowMeteorButton(bool a_show) {
  UIUtils::SetActive(m_MeteorButton, a_show);
  EnableMeteorRevealAnimator(true);
}
void TownHUDUI::EnableMeteorRevealAnimator(bool a_enable) {
  UIUtils::SetEnabled(m_meteorRevealAnimator, a_enable);
}
void TownHUDUI::UpdateXPAndLevel(Experience* /*a_sender*/, const Experience::ChangedEventArgs& a_args) {
  const int32_t level = a_args.XP.Level();
  if (level <= a_args.OldXP.Level()) return;
  RefreshMapNotification(level);
  if (level > 1) UIUtils::SetActive(m_moveModeButton, true);
}

// --- Screens of the buttons ---

void TownHUDUI::OnOpenShop() {
  OpenShop(QorvShopCategory::CategoryType::Featured, "StoreButton");
}
void TownHUDUI::OpenShop(QorvShopCategory::CategoryType a_startCategory, const std::string& a_accessPoint) {
  using Category = QorvShopCategory::CategoryType;
  if (PreventShopOpening || DMOfferUI::IsPurchasing()) return;
  if (TutorialManager::HasInstance() && !TutorialManager::IsTrained()) return TellLater();
  if (m_hiddenForCombat) {
    const bool isCurrency = a_startCategory == Category::Dust || a_startCategory == Category::Gold ||
                            a_startCategory == Category::ToiletPaper;
    if (isCurrency) ShowMessage("Tooltips", "CannotAfford");
    return;
  }
  if (!m_shopUI) m_shopUI = OpenScreen<QorvShopUI>(&QorvUISettings::ShopTID);
  if (!m_shopUI) return;
  m_shopUI->Owner().MoveLast();  // above the screen that has opened it
  m_shopUI->Init(a_startCategory, a_accessPoint);
}
void TownHUDUI::MeteorButtonClicked() {
  if (auto* meteors = OpenScreen<MeteorResetPopup>(&QorvUISettings::ResetMeteorPanelTID)) meteors->Init();
}
void TownHUDUI::OpenDailyMissionsPanel() {
  UIManager* manager = UIManager::HasInstance() ? UIManager::Instance() : nullptr;
  auto* missions = manager ? manager->OpenUI<MissionsUI>(GameSettings::Screens().MissionsUITID()) : nullptr;
  if (missions) missions->Init(true);
}
void TownHUDUI::OpenDefenseRewards() {
  OpenDefenseScreen(true);
}
void TownHUDUI::OpenDefenseScreen(bool a_openDefenseRewards) {
  auto* defense = OpenScreen<DefenseRewardsUI>(&QorvUISettings::DefenseRewardsTID);
  if (defense) defense->Init(a_openDefenseRewards);
}
void TownHUDUI::OpenOptions() {
  OpenScreen(&QorvUISettings::OptionsViewTID);
}
void TownHUDUI::OpenEvents() {
  OpenScreen(&QorvUISettings::EventsUITID);
}
void TownHUDUI::OpenCitizenManagement() {
  ArsenalUI::OpenArsenalUI(true);
}
void TownHUDUI::TellLater() {
  ShowMessage("Tooltips", "Later");
}
void TownHUDUI::OpenNewspaper(bool a_openedFromButton) {
  NewspaperUI::CloseOpen();  // it may be open from before a reload of the player
  auto* newspaper = OpenScreen<NewspaperUI>(&QorvUISettings::NewspaperUITID);
  if (newspaper) newspaper->SetOpenedFromButton(a_openedFromButton);
  if (const PlayerData* player = PlayerData::Current()) player->Info->SetNewspaperLastSeen(TimeUtility::Server());
}

// --- Friends and guild ---

void TownHUDUI::OpenGuilds(bool a_playRevealAnim) {
  if (IsInGuild()) {
    OpenGuildChatView(a_playRevealAnim);
  } else if (CanJoinGuild()) {
    OpenSocial(SocialTab::Friends, a_playRevealAnim);
  }
}
void TownHUDUI::OpenSocial(bool a_playRevealAnim) {
  OpenSocial(SocialTab::Friends, a_playRevealAnim);
}
void TownHUDUI::OpenSocial(SocialTab a_initialTab, bool a_playRevealAnim) {
  const bool isMember = IsInGuild();
  if (a_initialTab == SocialTab::Guild && !isMember) return;
  if (a_initialTab == SocialTab::Mailbox) {
    if (auto* friends = OpenScreen<FriendsUI>(&QorvUISettings::FriendsUITID)) friends->MailboxTabClicked();
  } else if (!isMember && HasGuilds() && CanJoinGuild()) {
    OpenGuildSearchView(a_playRevealAnim);
  } else if (!isMember || !OpenGuildChatView(a_playRevealAnim)) {
    if (auto* friends = OpenScreen<FriendsUI>(&QorvUISettings::FriendsUITID)) friends->PlayRevealAnim(a_playRevealAnim);
  }
  if (const Ref<SceneObject> loading = std::exchange(m_loadingGuildGO, nullptr)) Destroy(loading.Get());
}
bool TownHUDUI::OpenGuildChatView(bool a_playRevealAnim) {
  auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID);
  if (guild) guild->PlayRevealAnim(a_playRevealAnim);
  return guild != nullptr;
}
void TownHUDUI::OpenGuildSearchView(bool a_playRevealAnim) {
  auto* search = OpenScreen<GuildSearchUI>(&QorvUISettings::GuildSearchUITID);
  if (search) search->PlayRevealAnim(a_playRevealAnim);
}
void TownHUDUI::OnGuildInfoRetrievedForSocialAnimateIn() {
  QorvGuildManager::OnGuildInfoRetrieved.Remove(this, &TownHUDUI::OnGuildInfoRetrievedForSocialAnimateIn);
  OpenGuildChatView(true);
}
void TownHUDUI::OnGuildInfoRetrievedForSocial() {
  QorvGuildManager::OnGuildInfoRetrieved.Remove(this, &TownHUDUI::OnGuildInfoRetrievedForSocial);
  OpenGuildChatView(false);
}

// --- Town editor ---

void TownHUDUI::OnMoveModeButtonClicked() {
  if (!Screens::IsMapOpen()) {
    if (BuildingPanels* panels = Screens::Buildings()) panels->OpenBuildingMovePanel(false);
    return;
  }
  const Ref<LocalizationText>& question = GameSettings::Screens().ReturnToTownPopupLT();
  QorvPlatformMessageBox::QorvYesNo(nullptr, question, [self = Ref<TownHUDUI>(this)] {
    if (!self) return;
    LoadingScreen::Show();
    self->Start(self->EditAtHomeCR());
  });
}
Routine TownHUDUI::EditAtHomeCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->BackToTown();
  if (BuildingPanels* panels = Screens::Buildings()) panels->OpenBuildingMovePanel(false);
}

// --- Locksmith ---

void TownHUDUI::RefreshLocksmith() {
  if (m_locksmithPanel) m_locksmithPanel->Refresh(false);
}
void TownHUDUI::ShowLocksmith(bool a_show) {
  UIUtils::SetActive(m_locksmithPanel, a_show);
}
void TownHUDUI::ForceOpenNextSafe() {
  if (m_locksmithPanel) m_locksmithPanel->OpenNextSafe();
}

// --- Highlighting buttons ---

void TownHUDUI::SetBattleButtonGlowActive(bool a_active) {
  UIUtils::SetActive(m_battleBtnGlowObj, a_active);
}
void TownHUDUI::SetArsenalButtonGlowActive(bool a_active) {
  UIUtils::SetActive(m_arsenalBtnGlowObj, a_active);
}
void TownHUDUI::PulseBattleButton() {
  UIUtils::SetTrigger(m_battleButtonAnimator, "Pulse");
}
void TownHUDUI::PulseLibraryButtonAnimator() {
  UIUtils::SetTrigger(LibraryButtonAnimator(), "Pulse");
}
void TownHUDUI::ShowBattleButtonAsPopup() {
  MoveToPopup::Popup(m_battleButtonCanvasGroup.Get(), 2, true, false);
}
void TownHUDUI::HideBattleButtonAsPopup() {
  MoveToPopup::Remove(m_battleButtonCanvasGroup.Get(), true);
}

void TownHUDUI::SetTownButtonPlaceholderActive(bool a_showShop, bool /*a_showPvP*/, bool a_showLog, bool a_showMapVault,
                                               bool /*a_showOptions*/, bool a_showSocial, bool a_showLibrary,
                                               bool /*a_showChat*/, bool a_showMissions, bool a_showMove) {
  if (!m_PlaceholderButtonsGO) return;
  const TutorialManager* tutorials = TutorialManager::HasInstance() ? TutorialManager::Instance() : nullptr;
  const bool isDue = tutorials && (tutorials->IsTutorialActive(c_placeholderTutorial) ||
                                   tutorials->IsTutorialComplete(c_placeholderTutorial));
  if (TutorialManager::IsTrained() || !m_canShowPlaceholderButtons || !isDue) {
    m_PlaceholderButtonsGO->SetActive(false);
    return;
  }
  if (!m_PlaceholderButtonsGO->Active()) Start(PlayButtonReveal(m_PlaceholderButtonsGO));
  UIUtils::SetActive(m_ShopButtonPlaceholder, a_showShop);
  UIUtils::SetActive(m_MapButtonPlaceholder, a_showMapVault);
  UIUtils::SetActive(m_LibraryButtonPlaceholder, a_showLibrary);
  UIUtils::SetActive(m_socialButtonPlaceholder, a_showSocial);
  UIUtils::SetActive(m_MissionSafesButtonPlaceholder, a_showMissions);
  UIUtils::SetActive(m_FreeSafesButtonPlaceholder, a_showLog);
  UIUtils::SetActive(m_moveModeButtonPlaceholder, a_showMove);
  UIUtils::SetActive(m_AchievementButtonPlaceholder, a_showSocial);
}

void TownHUDUI::PlayButtonRevealAnimation(bool a_showShop, bool /*a_showPvP*/, bool a_showLog, bool a_showMap,
                                          bool /*a_showVault*/, bool a_showOptions, bool a_showSocial,
                                          bool a_showLibrary, bool a_showChat, bool a_showMissions, bool a_showMove,
                                          bool /*a_showEvents*/, bool a_showNewspaper) {
  const auto reveal = [this](bool a_show, const Ref<Button>& a_button) {
    if (a_show && a_button) Start(PlayButtonReveal(&a_button->Owner()));
  };
  reveal(a_showShop, m_ShopButton);
  if (a_showShop) Start(KillButtonPlaceholders());
  reveal(a_showLog, m_FreeSafesButton);
  reveal(a_showOptions, m_OptionsButton);
  reveal(a_showMap, m_MapButton);
  reveal(a_showSocial, m_socialButton);
  reveal(a_showMove, m_moveModeButton);
  reveal(a_showLibrary, m_LibraryButton);
  reveal(a_showChat, m_ChatButton);
  reveal(a_showMissions, m_MissionSafesButton);
  reveal(a_showNewspaper, m_NewspaperButton);
}

Routine TownHUDUI::PlayButtonReveal(Ref<SceneObject> a_object) {
  const Ref<FadeGroup> group = a_object->Get<FadeGroup>();
  if (group) group->SetOpacity(0);
  const Ref<Animator> animator = a_object->Get<Animator>();
  a_object->SetActive(true);
  if (animator) {
    co_await While([&] { return animator && animator->Clips().empty(); });
    UIUtils::SetTrigger(animator, REVEAL_TRIGGER);
  }
  co_await EndOfFrame();
  if (group) group->SetOpacity(1);
}

Routine TownHUDUI::KillButtonPlaceholders() {
  if (!m_PlaceholderButtonsGO) co_return;
  co_await Seconds(2);
  UIUtils::SetActive(m_PlaceholderButtonsGO, false);
}

// --- Showers of tokens ---

void TownHUDUI::GenerateCitizenTokenShower(int32_t a_templateID, Vector3 a_startPosition, int32_t a_amount,
                                           ResourceShowerSettings* /*a_showerSettings*/,
                                           std::function<void()> /*a_onComplete*/) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_templateID);
  if (unit) ShowerTokens(unit.Get(), a_startPosition, a_amount);
}
void TownHUDUI::GenerateTowerTokenShower(int32_t a_templateID, Vector3 a_startPosition, int32_t a_amount,
                                         ResourceShowerSettings* /*a_showerSettings*/,
                                         std::function<void()> /*a_onComplete*/) {
  const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(a_templateID);
  if (tower) ShowerTokens(tower.Get(), a_startPosition, a_amount);
}

template <class Template>
void TownHUDUI::ShowerTokens(Template* a_template, Vector3 a_startPosition, int32_t a_amount) {
  if (a_amount <= 0) return;
  const QorvUISettings& screens = GameSettings::Screens();
  auto* token = AssetCacher::Get().InstantiateComponent<TokenView>(screens.DMOfferTokenShowerObjectTID());
  if (!token) return;
  token->Init(a_template, true, true);
  token->Owner().SetActive(false);  // only the template of the flying copies
  const auto pulse = [self = Ref<TownHUDUI>(this)] {
    if (self) self->PulseLibraryButtonAnimator();
  };
  GenerateGameObjectShower(a_startPosition, LibraryButtonAttractionPoint(), &token->Owner(), a_amount,
                           screens.SpecialTokenShowerSettings().Get(), nullptr, pulse, pulse);
}

void TownHUDUI::GenerateGameObjectShower(Vector3 a_startPosition, SceneObject* a_target, SceneObject* a_gameObject,
                                         int32_t a_amount, ResourceShowerSettings* a_showerSettings,
                                         std::function<void()> a_onComplete, std::function<void()> a_onParticleComplete,
                                         std::function<void()> a_onFinalParticleComplete) {
  const int32_t tid = GameSettings::Screens().GameObjectShowerTID();
  AssetCacher* cacher = AssetCacher::Instance();
  if (a_amount <= 0 || !cacher || tid == 0) return;
  auto* shower = cacher->InstantiateComponent<ResourceShower>(tid, Owner().Parent());
  if (!shower) return;
  shower->Owner().SetPosition(a_startPosition);
  std::erase_if(m_showers, [](const Ref<ResourceShower>& a_shower) { return !a_shower; });
  m_showers.emplace_back(shower);
  shower->Init(a_target, a_gameObject, a_amount, a_showerSettings, std::move(a_onComplete),
               std::move(a_onParticleComplete), std::move(a_onFinalParticleComplete));
}

}  // namespace qorv
