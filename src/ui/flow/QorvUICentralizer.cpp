#include "ui/flow/QorvUICentralizer.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "assets/AssetCacher.h"
#include "client/camera/QorvSimCamera.h"
#include "client/start/QorvSimClient.h"
#include "client/start/UpdateStep.h"
#include "client/town/TownClientManager.h"
#include "engine/routines/Routine.h"
#include "engine/view/Material.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "net/Account.h"
#include "net/QVWWW.h"
#include "platform/tasks/Runnable.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/game/Current.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingProgressUI.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/flow/BattleScreens.h"
#include "ui/flow/GameScreens.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {

QORV_DESCRIBE(QorvUICentralizer) {
  type.Namespace("QorvSim.Client.UI");
  QORV_FIELDS(m_combatHUD, m_grayMaterial, m_recommendedMaterial, m_resourceBars, m_TownButtonsParentGO, m_csrButton,
              m_notificationParent, m_loadingProgressUI);
}

LogSubSystem& QorvUICentralizer::SubSys = LogSubSystem::Create("QorvUICentralizer", LogLevel::All);
Event<int32_t> QorvUICentralizer::OnPowerActivated;
Event<> QorvUICentralizer::OnWonLostDisplaysClosed;
Event<> QorvUICentralizer::OnStartupBegin;
Event<> QorvUICentralizer::OnStartupComplete;
Event<> QorvUICentralizer::del_ReceivedTokenRequestUpdate;

QorvUICentralizer::QorvUICentralizer() = default;
QorvUICentralizer::~QorvUICentralizer() = default;

// --- Its life ---

static std::optional<CombatHudPort::Installation> s_battleScreens;
static std::optional<ScreensPort::Installation> s_gameScreens;

void QorvUICentralizer::OnCreated() {
  MonoSingleton::OnCreated();
  SafeOpenUI::OnFadeOutBegin.AddWhileRunning(this, &QorvUICentralizer::HandleSafeOpenUIFade);
  QorvGuildManager::OnGuildInfoRetrieved.AddWhileRunning(this, &QorvUICentralizer::OnGuildInfoRetrieved);
  s_battleScreens.emplace(BattleScreens::Instance());
  s_gameScreens.emplace(GameScreens::Instance());
  UIUtils::SetActive(m_csrButton, false);
}

void QorvUICentralizer::OnStarted() {
  if (TownClientManager* town = TownClientManager::Instance()) {
    town->OnPlayerReloadedEvent.Add(this, &QorvUICentralizer::ResetUI);
  }
  Account::OnGoes.Add(this, &QorvUICentralizer::ForgetGuild);
  // What waits for news of the guild is not meant for the next one.
  for (Event<>* lost : {&QorvGuildManager::RemovedFromGuildEvent, &QorvGuildManager::LeaveGuildEvent}) {
    lost->Add(this, [this] { m_awaitingUpdatedGuildInfo.clear(); });
  }
  QorvSimClient::CallWhenStartupComplete([self = Ref(this)] {
    if (self) self->ShowHUD();
  });
  QVWWW::DeviceBannedEvent.Add(this, &QorvUICentralizer::OnDeviceBanned);

  if (const QorvUISettings* screens = Screens::Settings()) {
    const auto cache = [](int32_t a_tid, FlushMethod a_flush) {
      if (a_tid != 0) AssetCacher::Instance()->CacheAsset(a_tid, 1, a_flush);
    };
    cache(screens->CombatSummaryUITID(), FlushMethod::NeverFlush);
    for (const int32_t tid :
         {screens->BuildingSelectedUITID(), screens->BuildingMoveUITID(), screens->TownEditHUDUITID(),
          screens->BuildingNameplateTID(), screens->TutorialDialogPopupUITID()}) {
      cache(tid, FlushMethod::Remove);
    }
  }

  UIUtils::SetActive(m_loadingProgressUI, true);
  if (m_loadingProgressUI) {
    m_loadingProgressUI->ShowHintText();
    m_loadingProgressUI->SetVersionTextActive(false);
    m_loadingProgressUI->SetBarFill(m_percentComplete / 100);  // a stage may have begun already
    m_loadingProgressUI->SetSoundBannerActive(true);
  }
  OnStartupBegin.Raise();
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
  MonoSingleton::OnDestroyed();
}

// --- The screens it holds ---

CombatHUDUI* QorvUICentralizer::CombatHUD() const {
  return m_combatHUD.Get();
}
CinematicHUDUI* QorvUICentralizer::CinematicHUD() const {
  return m_cinematicHUD.Get();
}
CombatSummaryUI* QorvUICentralizer::CombatSummary() const {
  return m_combatSummary.Get();
}
TownEditHUDUI* QorvUICentralizer::TownEditHUD() const {
  return m_townEditHUDInstance.Get();
}
BuildingMoveUI* QorvUICentralizer::MoveConfirmPanel() const {
  return m_buildingMoveViewInstance.Get();
}
OpenMeteorUI* QorvUICentralizer::OpenMeteor() const {
  return m_openMeteorUI.Get();
}
UnitDetailsUI* QorvUICentralizer::UnitDetails() const {
  return m_unitDetailsUI.Get();
}
ResourceHUD* QorvUICentralizer::ResourceBars() const {
  return m_resourceBars.Get();
}
Material* QorvUICentralizer::GrayMaterial() const {
  return m_grayMaterial.Get();
}
Material* QorvUICentralizer::RecommendedMaterial() const {
  return m_recommendedMaterial.Get();
}
CombatHUDAbilityButton* QorvUICentralizer::SelectedPowerElement() const {
  return m_selectedPowerElement.Get();
}

// --- Where the player is ---

bool QorvUICentralizer::HUDActive() const {
  return (m_combatHUD && m_combatHUD->Running()) || (m_cinematicHUD && m_cinematicHUD->Running());
}

BattleSquadPanel* QorvUICentralizer::ArmyBar() const {
  return m_combatHUD ? m_combatHUD->GetBattleSquadPanel().Get() : nullptr;
}
bool QorvUICentralizer::IsScouting() const {
  const BattleSquadPanel* bar = ArmyBar();
  return bar && bar->InScoutingMode();
}

TownArmyList* QorvUICentralizer::ArmyList() {
  if (m_combatLocation.TownArmyOverride) return m_combatLocation.TownArmyOverride.Get();
  const PlayerInstance* player = Current::Player();
  if (!m_townArmy && player) m_townArmy = player->Army();
  return m_townArmy.Get();
}

bool QorvUICentralizer::DisplayUnitCounts() const {
  return m_combatHUD && m_combatHUD->UnitCountText() && m_combatHUD->UnitCountText()->Running();
}
void QorvUICentralizer::SetDisplayUnitCounts(bool a_display) {
  if (m_combatHUD) UIUtils::SetActive(m_combatHUD->UnitCountText(), a_display);
}

// --- The start of the game ---

void QorvUICentralizer::OnStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps) {
  if (HasInstance()) Instance()->InternalStageStepComplete(a_updateStep, a_progress, a_steps);
}

void QorvUICentralizer::InternalStageStepComplete(UpdateStep a_updateStep, int32_t a_progress, int32_t a_steps) {
  constexpr float c_share = 100.0f / c_expectedStages;
  float& part = m_stageCompletion[a_updateStep];
  m_percentComplete -= part;
  part = a_steps > 0 ? static_cast<float>(std::min(a_progress, a_steps)) / static_cast<float>(a_steps) * c_share : 0;
  m_percentComplete += part;
  OnLoadingStatusUpdate();
}

void QorvUICentralizer::OnLoadingStatusUpdate() {
  if (!m_loadingProgressUI) return;
  m_loadingProgressUI->SetBarFill(m_percentComplete / 100);
  m_loadingProgressUI->SetLoadingText(fmt::format("{}%", static_cast<int32_t>(std::min(m_percentComplete, 100.0f))));
}

static Routine HideTitleScreenCR() {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  if (QorvUICentralizer::HasInstance()) QorvUICentralizer::Instance()->HideTitleScreen();
}

void QorvUICentralizer::Clear(bool a_showTransition) {
  if (!HasInstance()) return;
  if (a_showTransition) {
    LoadingScreen::Show();
    Runnable::Run(HideTitleScreenCR(), "HideTitleScreen");
  } else {
    Instance()->EndStartup();
    Instance()->Hide();
  }
}

void QorvUICentralizer::HideTitleScreen() {
  EndStartup();
  LoadingScreen::Hide();
  Hide();
}

void QorvUICentralizer::EndStartup() {
  if (QorvSimClient* client = QorvSimClient::Instance()) client->ReadyToShow = true;
  m_stageCompletion.clear();
}

void QorvUICentralizer::Hide() {
  if (m_loadingProgressUI) m_loadingProgressUI->Hide();
  OnStartupComplete.Raise();
  if (QorvSimCamera* camera = QorvSimCamera::Instance()) camera->ZoomInToCurrentLocation();
}

RoutineHandle QorvUICentralizer::HideLoadingScreenAfterTownLoads() {
  return Start(HideLoadingScreenAfterTownLoadsCR());
}
Routine QorvUICentralizer::HideLoadingScreenAfterTownLoadsCR() {
  co_await While([] { return TownClientManager::HasInstance() && TownClientManager::Instance()->IsLoadingTown(); });
  LoadingScreen::Hide();
  co_await While([] { return !LoadingScreen::IsHidden(); });
}

void QorvUICentralizer::ShowHUD() {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->SetForceEntireHUDHidden(false);
}
// What these screens change is the player as he was.
void QorvUICentralizer::ResetUI() {
  m_townArmy = nullptr;
  const QorvUISettings* screens = Screens::Settings();
  if (!screens || !UIManager::HasInstance()) return;
  for (const int32_t screen : {screens->CrystalInspectionTID(), screens->UnitDetailsUITID(), screens->ArsenalUITID()}) {
    UIManager::Instance()->CloseUI(screen, true);
  }
}
void QorvUICentralizer::OnDeviceBanned() {
  LoadingScreen::Show();
}

QorvUICentralizer* Screens::Flow() {
  return QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance() : nullptr;
}

}  // namespace qorv
