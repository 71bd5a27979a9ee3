#include "ui/combat/CinematicHUDUI.h"

#include "analytics/events/QorvAnalytics.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/routines/Routine.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicDialogWindow.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"

namespace qorv {

QORV_DESCRIBE(CinematicHUDUI) {
  QORV_FIELDS(m_tapToContinueObject, m_bars, m_blockWorldInteractionBehavior, m_gainedTimeTID, m_gainedStarTID);
  QORV_METHODS(Animator_StartCombatComplete, ClickedOnContinue);
}

Event<int32_t, bool> CinematicHUDUI::OnDeployEnergyChange;
bool CinematicHUDUI::CSREnergyAlwaysFull = false;
Ref<BattleRecordPvP> CinematicHUDUI::PvPReplayRecord;

CinematicHUDUI::CinematicHUDUI() = default;
CinematicHUDUI::~CinematicHUDUI() = default;

// --- Cinematics and tutorials ---

void CinematicHUDUI::ShowTapToContinue(bool a_show) {
  UIUtils::SetActive(m_tapToContinueObject, a_show);
  if (m_tapToContinueObject) {
    UIUtils::SetTrigger(Ref<Animator>(m_tapToContinueObject->GetInChildren<Animator>()), "Start");
  }
}

void CinematicHUDUI::ShowBars() {
  UIUtils::SetActive(m_bars, true);
}

// Continues with the next text of the cinematic. If no text is displayed, does the same as the skip button.
void CinematicHUDUI::ClickedOnContinue() {
  if (CinematicDialogWindow* dialog = CinematicDialogWindow::Current()) {
    dialog->OnContinueButton();
  } else {
    ClickedOnSkipButton();
  }
}

void CinematicHUDUI::EnableWorldInteractionBlocker(bool a_enabled) {
  UIUtils::SetEnabled(m_blockWorldInteractionBehavior, a_enabled);
}

void CinematicHUDUI::CloseUI(bool /*a_force*/) {
  if (m_tapToContinueObject && m_tapToContinueObject->Active()) {
    ClickedOnSkipButton();
  } else if (!IsStartAnimationPlaying()) {
    ConcedeCombat(true);
  }
}

// --- Mode and location ---

void CinematicHUDUI::UpdateMode() {
  if (Mode() == HUDMode::SCOUTING) SetArmyListScoutingMode(true);
  if (Mode() == HUDMode::DEPLOY_AND_COMBAT) ShowCombatHUD();
}

void CinematicHUDUI::ShowCombatHUD() {
  SetArmyListScoutingMode(false);
  if (m_battleSquadPanel) m_battleSquadPanel->RemoveEmptiesAndShowPower();
}

void CinematicHUDUI::SetLocationInfo(const Location& a_location) {
  CopyLocation(a_location);
  if (a_location.Type != Location::LOCATIONTYPE::PVPTOWNS) return;
  SetupOpponentPanelInfo(a_location);
  CreateCombatTimer();
  StartPreCombatTimer();
}

void CinematicHUDUI::SetupOpponentPanelInfo(const Location& a_location) {
  if (a_location.Type != Location::LOCATIONTYPE::REPLAY) return;
  PlayNormalSpeed();
  Start(AttackAfterASecondCR());
}

// --- Fight ---

void CinematicHUDUI::ClickedOnAttackButton() {
  const TownArmyList* army = Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr;
  if (!army || army->IsListValid()) Attack();
}

void CinematicHUDUI::CanAffordItSoStartCombat() {
  if (FightScreens* fight = Screens::Fight()) fight->CombatStarting();
  if (CombatManager* combat = Current::Combat()) {
    combat->SetLocation(m_locationInfo);
    combat->DeclareAttack();
  }
  ChangeHUDMode(HUDMode::DEPLOY_AND_COMBAT);
  SetRemainingDeployEnergy(FixedValue(StartingEnergy()), true, true);
  UIUtils::SetTrigger(m_animator, "StartCombat");
  if (FightScreens* fight = Screens::Fight()) fight->AllowUnitSelections();
}

void CinematicHUDUI::SetRemainingDeployEnergy(FixedValue a_energy, bool a_energyChange, bool a_startingCombat) {
  UpdateArmyEnergy(a_energy.ToFloat());
  if (a_energyChange) OnDeployEnergyChange.Raise(a_energy.ToInt(), a_startingCombat);
}

void CinematicHUDUI::Animator_StartCombatComplete() {
  UIUtils::SetEnabled(m_animator, false);
}

void CinematicHUDUI::ShowStarText(int32_t a_index) {
  const auto index = static_cast<size_t>(a_index);
  if (index < m_starTextAnimationObjects.size()) UIUtils::SetActive(m_starTextAnimationObjects[index], true);
}

void CinematicHUDUI::PlayGooBarReveal() {
  UIUtils::Play(m_animator, "CinematicHUDUI_tutorial_01");
}

void CinematicHUDUI::HandleCombatEnding() {
  if (m_battleSquadPanel) m_battleSquadPanel->HandleCombatEnding();
  ChangeHUDMode(HUDMode::COMBAT_END);
}

void CinematicHUDUI::SetReplayControlVisibility(bool a_visible) {
  UIUtils::SetActive(m_replayControls, a_visible);
}

void CinematicHUDUI::PlayPaused() {
  GameInstance* game = Current::Game();
  if (!game || !game->Logic) return;
  game->Logic->FrameRateMultiplier = game->Logic->FrameRateMultiplier == 0 ? 1 : 0;
  ResetAnimators();
}

Ref<LocalizationText> CinematicHUDUI::EndConfirmationText() const {
  return New<LocalizationText>();  // the box opens without a message
}

// --- Army ---

// Clears the selection in the army bar of CombatHUDUI, not in the one of this class.
void CinematicHUDUI::ClearSelectedUnit() {
  BattleSquadPanel* bar = Screens::Fight() ? Screens::Fight()->ArmyBar() : nullptr;
  if (bar) bar->ClearSelection();
}

// Applies a cleansing that the server has accepted to the player's data.
static void ApplyCleansing(const ExhaustionClearResponse& a_response, const std::vector<int32_t>& a_units) {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Info || !player->Town) return;
  const TownData& town = *player->Town;
  const int32_t id = a_response.ExhaustionID;
  const int32_t tp = player->Info->TP();

  const auto purchase = PurchaseInfo::Booked(LedgerReason::Purchase);
  purchase->itemType = QorvCurrencyManager::ClearSingleExhaustionType();
  purchase->templateId = static_cast<uint32_t>(id);
  purchase->quantity = static_cast<int32_t>(a_units.size());
  purchase->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  purchase->gameDetails = "RecommenderClearExhaustion ExhaustionID:" + std::to_string(id);
  player->Info->DecrementResource(Enums::RTYPE::TP, a_response.CurrencySpent, purchase.Get());

  PlayerExhaustionData* exhaustion = player->PlayerExhaustionData.Get();
  const ExhaustionData* record = exhaustion ? exhaustion->TryGetExhaustionData(id) : nullptr;
  if (!record) return;
  const auto citizens = static_cast<int32_t>(town.AllCitizens.size());
  for (const int32_t unit : a_units) {
    // Must be reported before the unit is cleansed, so that the counts change from one report to the next.
    const CitizenData* citizen = town.GetCitizenDataByID(unit);
    const int32_t tired = record->InstancesExhausted();
    const int32_t secondsLeft =
        record->HasResetTime()
            ? static_cast<int32_t>((record->GetUTCResetTime() - TimeUtility::Server()).TotalSeconds())
            : -1;
    QorvAnalytics::IrradiationRemoval(id, town.XP->Level(), unit, citizen ? citizen->Level() : 0, citizens - tired,
                                      tired, tp, secondsLeft);
    exhaustion->ClearUnitExhaustion(unit, id);
  }
}

void CinematicHUDUI::RequestCleansing(const Cleansing& a_cleansing) {
  const auto message = New<ExhaustionClearGroupMessage>();
  message->CurrencySpent = a_cleansing.cost;
  message->ExhaustionID = a_cleansing.exhaustion;
  message->InstanceIDs = a_cleansing.units;
  message->HandleID = QorvUserManager::LocalPlayerHandleID();
  const auto onDone = [self = Ref<CinematicHUDUI>(this), units = a_cleansing.units,
                       sign = LoadingPopupUI::ShowWhileHeld()](const ServerActionManager::Response* a_response) {
    LoadingPopupUI::HideLoadingPopup();
    const bool isDone = a_response && a_response->StatusCode == 0;
    const Ref<ExhaustionClearResponse> answer = isDone ? a_response->Get<Ref<ExhaustionClearResponse>>() : nullptr;
    if (!answer) return;
    ApplyCleansing(*answer, units);
    if (self) self->ShowAllCleansed();
  };
  ServerActionManager::SendVTSRequest("PlayerDataStore/ClearGroupExhaustion", {{"a_message", message}}, onDone);
}

void CinematicHUDUI::ShowAllCleansed() {
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    if (entry) entry->SetRadiated(false);
  }
}

}  // namespace qorv
