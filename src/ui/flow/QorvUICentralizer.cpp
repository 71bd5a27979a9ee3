#include "ui/flow/QorvUICentralizer.h"

#include <optional>

#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "net/Account.h"
#include "net/QVWWW.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingProgressUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/flow/BattleScreens.h"
#include "ui/flow/GameScreens.h"
#include "ui/flow/TownScreens.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {

QORV_DESCRIBE(QorvUICentralizer) {
  type.Namespace("QorvSim.Client.UI");
  QORV_FIELDS(m_combatHUD, m_grayMaterial, m_recommendedMaterial, m_resourceBars, m_TownButtonsParentGO, m_csrButton,
              m_notificationParent, m_loadingProgressUI);
}

LogSubSystem& QorvUICentralizer::SubSys = LogSubSystem::Create("QorvUICentralizer", LogLevel::All);

QorvUICentralizer::QorvUICentralizer()
    : StartProgress(this),
      ScoutingPhase(this),
      BuildingPanels(this),
      FightSummary(this),
      WonCrates(this),
      GuildGifts(this) {}
QorvUICentralizer::~QorvUICentralizer() = default;

static std::optional<CombatHudPort::Installation> s_battleScreens;
static std::optional<ScreensPort::Installation> s_gameScreens;
static std::optional<TownScreensPort::Installation> s_townScreens;

void QorvUICentralizer::OnCreated() {
  MonoSingleton::OnCreated();
  SafeOpenUI::OnFadeOutBegin.AddWhileRunning(this, &QorvUICentralizer::HandleSafeOpenUIFade);
  QorvGuildManager::OnGuildInfoRetrieved.AddWhileRunning(this, &QorvUICentralizer::OnGuildInfoRetrieved);
  s_battleScreens.emplace(BattleScreens::Instance());
  s_gameScreens.emplace(GameScreens::Instance());
  s_townScreens.emplace(TownScreens::Instance());
  UIUtils::SetActive(m_csrButton, false);
}

void QorvUICentralizer::OnStarted() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &QorvUICentralizer::ResetUI);
  }
  Account::OnChanging.Add(this, &QorvUICentralizer::ForgetGuild);
  // Callbacks that wait for guild info must not receive the info of the next guild.
  for (Event<>* lost : {&QorvGuildManager::RemovedFromGuildEvent, &QorvGuildManager::LeaveGuildEvent}) {
    lost->Add(this, [this] { StopWaiting(); });
  }
  QorvSimClient::CallWhenStartupComplete([self = Ref(this)] {
    if (self) self->ShowHUD();
  });
  QVWWW::DeviceBannedEvent.Add(this, &QorvUICentralizer::OnDeviceBanned);

  const QorvUISettings& screens = GameSettings::Screens();
  AssetCacher& cacher = AssetCacher::Get();
  cacher.CacheAsset(screens.CombatSummaryUITID(), 1, FlushMethod::NeverFlush);
  for (const int32_t tid : {screens.BuildingSelectedUITID(), screens.BuildingMoveUITID(), screens.TownEditHUDUITID(),
                            screens.BuildingNameplateTID(), screens.TutorialDialogPopupUITID()}) {
    cacher.CacheAsset(tid, 1, FlushMethod::Remove);
  }
  BeginStartup();
}

void QorvUICentralizer::OnFrame() {
  const QorvSimClient* client = QorvSimClient::Instance();
  if (!client || !client->GameInitialized) return;
  const PlayerInstance* player = Current::Player();
  if (IsScouting() && player && player->Data && player->Data->Analytics) {
    player->Data->Analytics->m_scoutingTime += Clock::Step();
  }
  const CombatManager* combat = Current::Combat();
  if (combat && combat->CurrentStage != CombatManager::Stage::OutOfCombat && combat->Updating()) {
    UpdateCombatAttackHUD(combat->RemainingTownHealthPercent());
  }
  UIUtils::SetActive(m_csrButton, QorvSimClient::CSREnabled());
}

void QorvUICentralizer::OnDestroyed() {
  s_battleScreens.reset();
  s_gameScreens.reset();
  s_townScreens.reset();
  MonoSingleton::OnDestroyed();
}

ResourceHUD* QorvUICentralizer::ResourceBars() const {
  return m_resourceBars.Get();
}

void QorvUICentralizer::ShowHUD() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->SetForceEntireHUDHidden(false);
}
// Closes screens that would go on changing the player data from before the reload.
void QorvUICentralizer::ResetUI() {
  ForgetArmy();
  DefenseLogPanel::ReplayStartLocation = WORLDMAP_STATE::CLOSED;  // an interrupted replay no longer leads to the map
  if (!UIManager::HasInstance()) return;
  const QorvUISettings& screens = GameSettings::Screens();
  for (const int32_t screen :
       {screens.ConfirmUITID(), screens.CrystalInspectionTID(), screens.UnitDetailsUITID(),
        screens.UnitDetailsNoCharUITID(), screens.ArsenalUITID(), screens.TokenRequestPickerTID()}) {
    UIManager::Instance()->CloseUI(screen, true);
  }
}
void QorvUICentralizer::OnDeviceBanned() {
  LoadingScreen::Show();
}

// --- Access through Screens ---

CheckedPointer<QorvUICentralizer> Screens::Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}
CheckedPointer<StartProgress> Screens::Startup() {
  return {Flow()};
}
CheckedPointer<FightScreens> Screens::Fight() {
  return {Flow()};
}
CheckedPointer<PowerButtons> Screens::Powers() {
  return {Flow()};
}
CheckedPointer<ScoutingPhase> Screens::Scouting() {
  return {Flow()};
}
CheckedPointer<BuildingPanels> Screens::Buildings() {
  return {Flow()};
}
CheckedPointer<InspectionScreens> Screens::Inspection() {
  return {Flow()};
}
CheckedPointer<FightSummary> Screens::Summary() {
  return {Flow()};
}
CheckedPointer<WonCrates> Screens::Crates() {
  return {Flow()};
}
CheckedPointer<GuildGifts> Screens::Gifts() {
  return {Flow()};
}
CheckedPointer<CommonLooks> Screens::Looks() {
  return {Flow()};
}

}  // namespace qorv
