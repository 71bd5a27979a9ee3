/*
 * Connects tutorial steps to the events of a fight. The base class calls Listen when a step starts
 * and StopListening when it is cleaned up; in between, a handler calls Happen, and the next
 * CheckResult sees it. The steps for deployed units, dropped units and the summary keep a Ref to
 * what they subscribed to, so that they unsubscribe from the same object. The three power steps
 * share one Listen, which turns the unit into the id of its power before the subclass subscribes.
 */
#include "tutorial/waiting/BattleListeners.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/combat/DraggableBattleSquadEntry.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/PowerButtons.h"

namespace qorv {

QORV_DESCRIBE(UnitDeployedAction) {}
QORV_DESCRIBE(UnitDraggedAndDroppedAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(PowerListenerAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(PowerSelectedAction) {}
QORV_DESCRIBE(PowerIconDraggedAction) {}
QORV_DESCRIBE(WaitForPowerActivatedAction) {}
QORV_DESCRIBE(CombatResultListenAction) {}
QORV_DESCRIBE(WaitForCombatSummaryGooAction) {}

// --- Units ---

UnitDeployedAction::UnitDeployedAction() = default;
UnitDeployedAction::~UnitDeployedAction() = default;

bool UnitDeployedAction::CanStart() {
  return TutorialTargets::IsInCombat();
}
void UnitDeployedAction::Listen() {
  m_combat = Current::Combat();
  if (m_combat) m_combat->OnUnitDeployed.Add(this, &UnitDeployedAction::UnitDeployed);
}
void UnitDeployedAction::StopListening() {
  // Uses the stored fight, because Current::Combat() may return another one or null by now.
  if (m_combat) m_combat->OnUnitDeployed.Remove(this, &UnitDeployedAction::UnitDeployed);
  m_combat = nullptr;
}

UnitDraggedAndDroppedAction::UnitDraggedAndDroppedAction() = default;
UnitDraggedAndDroppedAction::~UnitDraggedAndDroppedAction() = default;

bool UnitDraggedAndDroppedAction::CanStart() {
  return TutorialTargets::IsInCombat() && Screens::Flow();
}
void UnitDraggedAndDroppedAction::Listen() {
  const BattleSquadPanel* army = TutorialTargets::ArmyBar();
  if (!army) return;
  for (const Ref<BattleSquadEntry>& entry : army->Entries()) {
    const Ref<DraggableBattleSquadEntry> unit = As<DraggableBattleSquadEntry>(entry);
    if (!unit) continue;
    const Ref<CitizenData>& citizen = unit->GetCitizenData();
    // With m_unitID 7, only entries whose citizen has template id 7 pass. With the default of -1
    // the first test is false, so a draggable entry counts even without a citizen.
    if (m_unitID >= 1 && !(citizen && citizen->TemplateID() == m_unitID)) continue;
    unit->del_unitDropped.Add(this, &UnitDraggedAndDroppedAction::UnitDropped);
    m_units.push_back(unit);
  }
}
void UnitDraggedAndDroppedAction::StopListening() {
  // The exchange empties m_units before the loop, so a second call finds nothing to remove.
  for (const Ref<DraggableBattleSquadEntry>& unit : std::exchange(m_units, {})) {
    if (unit) unit->del_unitDropped.Remove(this, &UnitDraggedAndDroppedAction::UnitDropped);
  }
}

// --- Powers ---

void PowerListenerAction::Listen() {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(m_unitID);
  // An unknown unit gets -1 and is thus treated like a unit without a power.
  m_powerID = unit ? unit->ActivePowerTID : -1;
  // With an id of 0 or below the step happens at once and the subclass never subscribes.
  // StopListening still runs in the clean-up, so it must cope with a handler that was not added.
  m_powerID > 0 ? ListenToPowers() : Happen();
}
void PowerListenerAction::OnPower(int32_t a_powerID) {
  if (a_powerID == m_powerID) Happen();
}

void PowerSelectedAction::ListenToPowers() {
  if (!Screens::Powers()) return;
  Screens::Powers()->del_powerSelected.Add(this, &PowerSelectedAction::PowerSelected);
}
void PowerSelectedAction::StopListening() {
  if (!Screens::Powers()) return;
  Screens::Powers()->del_powerSelected.Remove(this, &PowerSelectedAction::PowerSelected);
}

// The event belongs to the class and not to one button, so a single subscription covers the
// buttons, whichever of them exist. OnPower then picks out the right power by its id.
void PowerIconDraggedAction::ListenToPowers() {
  CombatHUDAbilityButton::del_isBeingDragged.Add(this, &PowerIconDraggedAction::PowerDragged);
}
void PowerIconDraggedAction::StopListening() {
  CombatHUDAbilityButton::del_isBeingDragged.Remove(this, &PowerIconDraggedAction::PowerDragged);
}

void WaitForPowerActivatedAction::ListenToPowers() {
  PowerButtons::OnPowerActivated.Add(this, &WaitForPowerActivatedAction::PowerActivated);
}
void WaitForPowerActivatedAction::StopListening() {
  PowerButtons::OnPowerActivated.Remove(this, &WaitForPowerActivatedAction::PowerActivated);
}

// --- End of the fight ---

void CombatResultListenAction::Listen() {
  CombatManager::OnCombatComplete.Add(this, &CombatResultListenAction::OnCombatComplete);
}
void CombatResultListenAction::StopListening() {
  CombatManager::OnCombatComplete.Remove(this, &CombatResultListenAction::OnCombatComplete);
}
void CombatResultListenAction::OnCombatComplete(const CombatCompletionState& a_state) {
  // Must be set before the step counts as happened, because CheckResult then reads it.
  m_victory = a_state.Win;
  Happen();
}
StatefulAction::ActionResult CombatResultListenAction::CheckResult(GameInstance* /*a_game*/) {
  // m_victory may still hold the result of an earlier run, so it has no meaning until Happened is
  // true.
  if (!Happened()) return InProgress;
  return m_victory ? Succeeded : Failed;
}

WaitForCombatSummaryGooAction::WaitForCombatSummaryGooAction() = default;
WaitForCombatSummaryGooAction::~WaitForCombatSummaryGooAction() = default;

static CombatSummaryUI* Summary() {
  return Screens::Summary() ? Screens::Summary()->CombatSummary() : nullptr;
}
bool WaitForCombatSummaryGooAction::CanStart() {
  return Summary() != nullptr;
}
void WaitForCombatSummaryGooAction::Listen() {
  m_summary = Summary();
  if (m_summary) m_summary->GooApplied.Add(this, &WaitForCombatSummaryGooAction::GooApplied);
}
void WaitForCombatSummaryGooAction::StopListening() {
  if (m_summary) m_summary->GooApplied.Remove(this, &WaitForCombatSummaryGooAction::GooApplied);
  m_summary = nullptr;
}
StatefulAction::ActionResult WaitForCombatSummaryGooAction::CheckResult(GameInstance* /*a_game*/) {
  // The whole || expression is the condition. A null m_summary also succeeds, since no GooApplied
  // event could then reach the step.
  return Happened() || !m_summary ? Succeeded : InProgress;
}

}  // namespace qorv
