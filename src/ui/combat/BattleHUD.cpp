#include "ui/combat/BattleHUD.h"

#include <algorithm>
#include <utility>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/town/TownClientManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "engine/view/Particles.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/PreCombatTimer.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatTimerUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BattleHUD::HUDMode) {
  QORV_MEMBERS(BattleHUD::HUDMode, DEFAULT, SCOUTING, DEPLOY_AND_COMBAT, COMBAT_END);
}
QORV_DESCRIBE(BattleHUD) {
  QORV_FIELDS(m_baseCanvasGroup, m_animator, m_attackBtnImage, m_replayControls, m_battleSquadPanel,
              m_cantAffordCleanseLT, m_confirmRetreatText, m_confirmEarlyWinText);
  QORV_METHODS(ClickedOnAttackButton, ClickedOnConcedeCombatButton, ClickedOnSkipButton, ClickedOnCloseAllBlocker,
               ClickedOnSwapButton, CleanseAllEquippedUnitsClicked, EmitCantAffordCleansePrompt, PlayNormalSpeed,
               PlayX2, PlayX4, PlayPaused, HideTooManyRadiatedPrompt, TriggerPOISpecificMusic);
  type.Method("Animator_CountdownComplete", &Self::Animator_CountdownComplete).With(New<AwaitedCall>());
}

static constexpr int32_t c_replayEnergy = 8;  // for all replays, regardless of the location

BattleHUD::BattleHUD()
    : m_cantAffordCleanseLT(New<LocalizationText>("Combat", "CantAffordCleanse")),
      m_confirmRetreatText(New<LocalizationText>("Combat", "ConfirmQuit_LostTrophies")),
      m_confirmEarlyWinText(New<LocalizationText>("Combat", "ConfirmQuit_Win")) {}
BattleHUD::~BattleHUD() = default;

int32_t BattleHUD::Balance(Enums::RTYPE a_type) {
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->GetResourceBalance(a_type) : 0;
}

static void Close(Ref<QorvPlatformMessageBox>& a_box) {
  if (const Ref<QorvPlatformMessageBox> box = std::exchange(a_box, nullptr)) box->ForceCloseUI();
}

// --- Lifecycle ---

void BattleHUD::OnCreated() {
  if (m_baseCanvasGroup) m_baseCanvasGroup->SetOpacity(0);
  if (CombatManager* combat = Current::Combat()) {
    combat->OnDamageChange.Add(this, &BattleHUD::UpdatePvPvEDamageAmount);
    combat->OnStartCombatComplete.Add(this, &BattleHUD::OnStartCombatComplete);
  }
  ChangeHUDMode(HUDMode::SCOUTING);
}

void BattleHUD::OnEnabled() {
  if (m_animator && !m_animator->Enabled()) {
    m_animator->SetEnabled(true);
    UIUtils::SetTrigger(m_animator, "Scouting");
    UIUtils::ResetTrigger(m_animator, "Scouting");
  }
  if (InputManager::HasInstance()) InputManager::Instance()->GiveFocus(this);
  if (m_baseCanvasGroup) m_baseCanvasGroup->SetOpacity(1);
  if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->HideNotifications();
  for (const Ref<SceneObject>& text : m_starTextAnimationObjects) UIUtils::SetActive(text, false);
  UIUtils::SetActive(m_replayControls, false);
}

void BattleHUD::OnDisabled() {
  if (InputManager::HasInstance()) {
    InputManager::Instance()->UIClosed(this);
    InputManager::Instance()->DeselectPower();  // otherwise a tap on the map would use it
  }
  CloseArsenalWindow();
  CloseCombatTimer();
  Close(m_waitDialog);  // both boxes are obsolete now
  Close(m_concedeDialog);
  for (const Ref<SceneObject>& label : m_gainedTime) Destroy(label);
  m_gainedTime.clear();
}

// --- Mode and location ---

void BattleHUD::ChangeHUDMode(HUDMode a_mode) {
  if (a_mode == m_hudMode) return;
  m_hudMode = a_mode;
  UpdateMode();
}

void BattleHUD::SetArmyListScoutingMode(bool a_scouting) {
  if (m_battleSquadPanel) m_battleSquadPanel->SetInScoutingMode(a_scouting);
}

std::vector<int32_t> BattleHUD::GetLocationTowerList() const {
  std::vector<int32_t> towers;
  for (const Ref<DefenseTowerUnitData>& tower : m_locationInfo.Towers) {
    const int32_t id = tower->TowerDataTemplateID;
    if (std::find(towers.begin(), towers.end(), id) == towers.end()) towers.push_back(id);
  }
  return towers;
}

TownArmyList* BattleHUD::GetLocationArmyList() const {
  if (m_locationInfo.TownArmyOverride) return m_locationInfo.TownArmyOverride.Get();
  const PlayerData* player = PlayerData::Current();
  return player && player->Info ? player->Info->Army.Get() : nullptr;
}

void BattleHUD::PlayArmyReveal() {
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    if (entry) entry->PlayReveal();
  }
}

void BattleHUD::ClickedOnCloseAllBlocker() {
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    if (entry) entry->HideQuickDetails();
  }
}

void BattleHUD::UpdateArmyEnergy(float a_energy) {
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    if (entry) entry->SetAvailableGooLevel(a_energy);
  }
}

bool BattleHUD::IsStartAnimationPlaying() const {
  return m_hudMode == HUDMode::DEPLOY_AND_COMBAT && m_animator && m_animator->Enabled();
}

// --- Countdown ---

void BattleHUD::CreateCombatTimer() {
  m_combatTimerUI = UIManager::Get().OpenUI<CombatTimerUI>(GameSettings::Screens().ScoutingTimerTID());
  if (m_combatTimerUI) m_combatTimerUI->Owner().MoveLast();
}

void BattleHUD::StartPreCombatTimer() {
  StopPreCombatTimer();
  GameInstance* game = Current::Game();
  const GameDataContainer* data = GameDataContainer::Instance();
  if (!game || !game->Logic || !data) return;
  const TownClientManager* town = TownClientManager::Instance();
  m_preCombatTimer =
      New<PreCombatTimer>(data->m_pvpCombatStartTimer, town ? town->m_preCombatRetreatTimeoutSeconds : 0.0f);
  game->Logic->AddProcess(m_preCombatTimer);
}

void BattleHUD::StopPreCombatTimer() {
  if (!m_preCombatTimer) return;
  GameInstance* game = Current::Game();
  if (game && game->Logic) game->Logic->RemoveProcess(m_preCombatTimer);
  m_preCombatTimer = nullptr;
}

void BattleHUD::CloseCombatTimer() {
  if (m_combatTimerUI) m_combatTimerUI->Close();
  m_combatTimerUI = nullptr;
}

void BattleHUD::WatchCountdown() {
  CombatManager* combat = Current::Combat();
  if (!combat) return;
  if (combat->CurrentStage == CombatManager::Stage::PostCombat) Close(m_concedeDialog);

  const bool isCounting = m_locationInfo.Type == Location::LOCATIONTYPE::PVPTOWNS &&
                          combat->CurrentStage == CombatManager::Stage::PreCombat && m_preCombatTimer;
  if (!isCounting) return;
  if (m_combatTimerUI) m_combatTimerUI->SetTimer(m_preCombatTimer->GetSecondsLeft());
  if (!m_preCombatTimer->IsComplete()) return;
  Close(m_concedeDialog);
  if (m_preCombatTimer->AutoRetreat()) {
    combat->RetreatWhileScouting = true;
    Conceded();
  } else {
    // If the army is not valid, the attack is refused and tried again in each frame, until the player has to retreat.
    ClickedOnAttackButton();
  }
}

// --- Attack ---

Routine BattleHUD::AttackAfterASecondCR() {
  co_await Seconds(1);
  ClickedOnAttackButton();
}

static void AnimateLevelsAway(const GameInstance& a_game) {
  if (!a_game.CurrentTown) return;
  for (const Ref<BuildingTileOccupant>& occupant : a_game.CurrentTown->Data->Grid->GetBuildings(false)) {
    const BuildingInstance* building = occupant->BuildingInstance();
    if (!building || !building->Template() || !building->Template()->IsDefenseBuilding()) continue;
    if (BuildingRenderBehavior* view = BuildingRenderBehavior::Of(building)) view->AnimateAwayLevel();
  }
}

void BattleHUD::Attack() {
  StopPreCombatTimer();
  CloseCombatTimer();
  CloseShop();
  CloseArsenalWindow();
  if (InputManager::HasInstance()) InputManager::Instance()->DeselectCurrentObject();
  if (const GameInstance* game = Current::Game()) AnimateLevelsAway(*game);
  CanAffordItSoStartCombat();
  if (m_locationInfo.Type == Location::LOCATIONTYPE::REPLAY) HandleReplay();
  if (m_locationInfo.Type == Location::LOCATIONTYPE::OWNTOWN) HandleTestDefenses();
}

int32_t BattleHUD::StartingEnergy() const {
  return m_locationInfo.Type == Location::LOCATIONTYPE::REPLAY ? c_replayEnergy : m_locationInfo.InitialGoo;
}

void BattleHUD::HandleTestDefenses() {
  ServerActionManager::SendAction(New<TestDefensesAction>());
  TellMissions({New<MissionTestDefensesData>()}, ToldTo::Missions);
}

void BattleHUD::HandleReplay() {
  ServerActionManager::SendAction(New<WatchReplayAction>());
  TellMissions({New<MissionWatchReplayData>()}, ToldTo::Both);
}

// Called when the start animation has ended. The fight begins as soon as the server has accepted the attack.
void BattleHUD::Animator_CountdownComplete() {
  CombatManager* combat = Current::Combat();
  if (!combat) return;
  const bool mayStart = !RequiresAttackDeclaration(combat->LastCombatLocationType()) ||
                        combat->CombatDeclarationResponse == CombatManager::ValidationResponse::Valid;
  if (mayStart) {
    if (FightScreens* fight = Screens::Fight()) fight->InitiateCombat(true);
    StartClock();
  } else {
    m_waitDialog = QorvPlatformMessageBox::QorvWaitingForInternet();
    Start(WaitForAttackDelcarationResponse());
  }
}

Routine BattleHUD::WaitForAttackDelcarationResponse() {
  using Response = CombatManager::ValidationResponse;
  co_await While([] { return Current::Combat() && Current::Combat()->CombatDeclarationResponse == Response::Unknown; });
  Close(m_waitDialog);
  CombatManager* combat = Current::Combat();
  if (!combat) co_return;
  combat->ProcessDeclarationResponse = false;
  if (combat->CombatDeclarationResponse == Response::Valid) {
    if (FightScreens* fight = Screens::Fight()) fight->InitiateCombat(true);
    StartClock();
  } else {
    AttackRefused();
  }
}

void BattleHUD::OnStartCombatComplete() {
  if (m_locationInfo.Type == Location::LOCATIONTYPE::REPLAY) ResetAnimators();  // the fight's end has normal speed
  HideBuildingPanels();
  if (!InputManager::HasInstance()) return;
  BuildingRenderBehavior* selected = InputManager::Instance()->GetSelectedObjectBuildingClientData();
  if (selected) selected->OnDeselectBuilding();
}

void BattleHUD::TriggerPOISpecificMusic() {
  const GameInstance* game = Current::Game();
  if (!game || !game->CurrentTown || !AudioManager::HasInstance()) return;
  m_townHall = game->CurrentTown->GetBuildingByIdentifier(BuildingTemplate::TOWN_HALL_IDENTIFIER);
  AudioManager& audio = *AudioManager::Instance();
  audio.StartMusic("Combat_Battle", "PlaylistController_Combat", true);
  audio.StartMusic("Combat_Tension", "PlaylistController_Tension", true);  // silent until the fight gets tense
  game->CurrentTown->PlayMusic();                                          // the town's own music, if it has any
}

// --- Costs of an attack (currently unused) ---

bool BattleHUD::CanAffordToAttack(Enums::RTYPE a_type, int32_t a_cost) const {
  return Balance(a_type) >= a_cost;
}

bool BattleHUD::HaveEnoughResourcesToAttack(const Ref<ResourceCollection>& a_cost) {
  m_missingRes = GetMissingQuantities(a_cost);
  return m_missingRes->IsEmpty();
}

Ref<ResourceCollection> BattleHUD::GetMissingQuantities(const Ref<ResourceCollection>& a_cost) const {
  const PlayerData* player = PlayerData::Current();
  if (a_cost->IsEmpty() || !player || !player->Info) return a_cost;
  return ResourceCollection::Subtract(*a_cost, *player->Info->Resources);
}

static void ShowWarning(const char* a_key) {
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Combat", a_key));
}
void BattleHUD::GenerateWarningPopUpNoCitizens() {
  ShowWarning("Scouting_Warning_SupplyRun_NoCitizens");
}
void BattleHUD::GenerateWarningPopUpInsufficientResources() {
  ShowWarning("Scouting_Warning_SupplyRun_InsufficientRes");
}

// --- Replays and cinematics ---

void BattleHUD::ChooseSpeed(int32_t a_rate) {
  GameInstance* game = Current::Game();
  if (!game || !game->Logic) return;
  if (game->Logic->FrameRateMultiplier == 0) {
    PlayPaused();  // continues the replay
    return;
  }
  game->Logic->FrameRateMultiplier = a_rate;
  ShowSpeed(a_rate);
  ResetAnimators();
}

void BattleHUD::ResetAnimators() {
  const GameInstance* game = Current::Game();
  if (!game || !game->Logic) return;
  const auto rate = static_cast<float>(game->Logic->FrameRateMultiplier);
  for (const Ref<SceneObject>& container :
       {TownClientManager::BuildingContainer, TownClientManager::EffectContainer, TownClientManager::UnitContainer}) {
    if (!container) continue;
    for (Animator* animator : container->GetAllInChildren<Animator>()) animator->speed = rate;
    for (Particles* particles : container->GetAllInChildren<Particles>()) {
      if (!particles->looping) particles->speed = rate;
    }
  }
}

void BattleHUD::ClickedOnSkipButton() {
  if (CombatManager* combat = Current::Combat()) combat->SkipCurrentCinematic();
}

void BattleHUD::SkipBtnActive(bool a_active) {
  UIUtils::SetActive(m_attackBtnImage, a_active);
}

}  // namespace qorv
