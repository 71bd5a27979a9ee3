/*
 * Lets tutorial steps wait for something in a fight in one of two ways: a handler sets a flag when
 * an event is raised, or CheckResult polls an object or the clock. The steps for a spawn, an
 * animation and a dragged power look up their object in CanStart and use it afterwards, so
 * CanStart must have succeeded before the other methods are called. CleanUp removes the
 * subscriptions and releases the stored objects, also when a step ends early.
 */
#include "tutorial/waiting/BattleWaits.h"

#include "client/combat/UnitRenderBehavior.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/game/Current.h"
#include "simulation/ports/CinematicPort.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/base/Screens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FightSummary.h"

namespace qorv {

QORV_DESCRIBE(StarBuildingDestroyedAction) {}
QORV_DESCRIBE(CombatCinematicCompleteAction) {}
QORV_DESCRIBE(WaitForUnitSpawnAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(WaitForUnitAnimationToCompleteAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(WaitForUnitPowerOffCooldownAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(AbilityIconStopDragAction) {
  QORV_FIELDS(m_unitID);
}
QORV_DESCRIBE(ListenForWonLostDisplaysClosedAction) {}

// --- Buildings and cinematics ---

StarBuildingDestroyedAction::StarBuildingDestroyedAction() = default;
StarBuildingDestroyedAction::~StarBuildingDestroyedAction() = default;

bool StarBuildingDestroyedAction::CanStart() {
  const CombatManager* combat = Current::Combat();
  return combat && combat->InCombat();
}
void StarBuildingDestroyedAction::Start() {
  m_starBuildingDestroyed = false;
  m_combat = Current::Combat();
  if (m_combat) m_combat->OnBuildingDestroyed.Add(this, &StarBuildingDestroyedAction::OnBuildingDestroyed);
}
void StarBuildingDestroyedAction::OnBuildingDestroyed(CombatEffectParticipant& a_participant) {
  // The cast yields null for a target that is not a building, so units and other participants are
  // ignored.
  const auto* building =
      dynamic_cast<BuildingInstance*>(CombatResultTargetData::GetTargetFromParticipant(a_participant));
  // The flag is only ever set here. A plain building that is destroyed later does not undo it.
  if (building && building->Data->StarBuilding()) m_starBuildingDestroyed = true;
}
void StarBuildingDestroyedAction::CleanUp() {
  if (m_combat) m_combat->OnBuildingDestroyed.Remove(this, &StarBuildingDestroyedAction::OnBuildingDestroyed);
  m_combat = nullptr;
  m_starBuildingDestroyed = false;
}

// The event is not tied to one cinematic: the first that completes after this call ends the wait.
void CombatCinematicCompleteAction::Start() {
  m_cinematicComplete = false;
  CinematicStage::CinematicCompleteEvent.Add(this, &CombatCinematicCompleteAction::OnCinematicComplete);
}
void CombatCinematicCompleteAction::OnCinematicComplete(CinematicResponse) {
  // One cinematic is enough, so the handler removes itself. CleanUp removes it as well, for the
  // case that the step ends before a cinematic has completed.
  CinematicStage::CinematicCompleteEvent.Remove(this, &CombatCinematicCompleteAction::OnCinematicComplete);
  m_cinematicComplete = true;
}
void CombatCinematicCompleteAction::CleanUp() {
  CinematicStage::CinematicCompleteEvent.Remove(this, &CombatCinematicCompleteAction::OnCinematicComplete);
  m_cinematicComplete = false;
}

// --- Units ---

WaitForUnitSpawnAction::WaitForUnitSpawnAction() = default;
WaitForUnitSpawnAction::~WaitForUnitSpawnAction() = default;

bool WaitForUnitSpawnAction::CanStart() {
  // The lookup is also the preparation of the step: CheckResult watches the unit that is stored
  // here.
  m_unitInstance = TutorialTargets::Fighter(m_unitID);
  return m_unitInstance != nullptr;
}
StatefulAction::ActionResult WaitForUnitSpawnAction::CheckResult(GameInstance*) {
  // Do not wait for a unit that has left the fight.
  const bool isExpected = m_unitInstance && m_unitInstance->AddedToWorld && !m_unitInstance->HasSpawned();
  // All three conditions are needed to keep waiting. A unit in the world that has not spawned
  // gives InProgress; once it has spawned, has been taken out of the world or is null, the step
  // succeeds.
  return isExpected ? InProgress : Succeeded;
}
void WaitForUnitSpawnAction::CleanUp() {
  m_unitInstance = nullptr;
}

WaitForUnitAnimationToCompleteAction::WaitForUnitAnimationToCompleteAction() = default;
WaitForUnitAnimationToCompleteAction::~WaitForUnitAnimationToCompleteAction() = default;

bool WaitForUnitAnimationToCompleteAction::CanStart() {
  m_unitInstance = TutorialTargets::Fighter(m_unitID);
  return m_unitInstance != nullptr;
}
void WaitForUnitAnimationToCompleteAction::Start() {
  m_startTime = Clock::Game();
  // Stays 0 if there is no view, animator or clip, and the first CheckResult then succeeds.
  m_duration = 0;
  const UnitRenderBehavior* view = UnitRenderBehavior::Of(m_unitInstance.Get());
  if (!view || !view->Animator()) return;
  const auto clips = view->Animator()->Clips();
  // Only the length of the first clip is used, and it is read once. If the unit changes its
  // animation later, the wait stays the same.
  if (!clips.empty()) m_duration = clips.front().length;
}
StatefulAction::ActionResult WaitForUnitAnimationToCompleteAction::CheckResult(GameInstance*) {
  // With a start time of 10 and a duration of 1.5, the step is in progress at 11.4 (1.5 > 1.4) and
  // succeeds from 11.5 on.
  return m_duration <= Clock::Game() - m_startTime ? Succeeded : InProgress;
}
void WaitForUnitAnimationToCompleteAction::CleanUp() {
  m_unitInstance = nullptr;
  m_startTime = m_duration = 0;
}

// --- Powers ---

static int32_t PowerOf(int32_t a_unitID) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_unitID);
  return unit ? unit->ActivePowerTID : 0;
}

WaitForUnitPowerOffCooldownAction::WaitForUnitPowerOffCooldownAction() = default;
WaitForUnitPowerOffCooldownAction::~WaitForUnitPowerOffCooldownAction() = default;

void WaitForUnitPowerOffCooldownAction::Start() {
  const CombatManager* combat = Current::Combat();
  // Looked up once, so CheckResult keeps polling this power even if the current fight changes.
  m_power = combat ? combat->FindCombatPower(PowerOf(m_unitID)) : nullptr;
}
StatefulAction::ActionResult WaitForUnitPowerOffCooldownAction::CheckResult(GameInstance*) {
  // Without a power there is no cooldown to wait for, so null counts as ready.
  return !m_power || m_power->IsReady() ? Succeeded : InProgress;
}
void WaitForUnitPowerOffCooldownAction::CleanUp() {
  m_power = nullptr;
}

AbilityIconStopDragAction::AbilityIconStopDragAction() = default;
AbilityIconStopDragAction::~AbilityIconStopDragAction() = default;

bool AbilityIconStopDragAction::CanStart() {
  const BattleSquadPanel* bar = Screens::Fight() ? Screens::Fight()->ArmyBar() : nullptr;
  m_powerID = PowerOf(m_unitID);
  // The power id is checked before the search because it is what identifies the button.
  if (!bar || m_powerID == 0) return false;
  for (const Ref<BattleSquadEntry>& entry : bar->Entries()) {
    const Ref<CombatHUDAbilityButton> button = entry ? entry->AbilityBtnScript() : nullptr;
    // An entry is matched by the template of its active power, not by its unit. Entries without a
    // button or active power are skipped, and the first match is taken.
    if (!button || !button->ActivePower() || button->ActivePower()->Template->TemplateID() != m_powerID) continue;
    m_abilityButton = button;
    return true;
  }
  return false;
}
void AbilityIconStopDragAction::Start() {
  // Has to be reset here, since CleanUp leaves the flag as it is.
  m_bPowerSelected = false;
  CombatHUDAbilityButton::del_selected.Add(this, &AbilityIconStopDragAction::PowerSelected);
}
void AbilityIconStopDragAction::PowerSelected(bool a_selected, int32_t a_powerID) {
  // Deselecting is what counts. Selecting the power again does not clear the flag, and events of
  // other powers are ignored.
  if (!a_selected && a_powerID == m_powerID) m_bPowerSelected = true;
}
StatefulAction::ActionResult AbilityIconStopDragAction::CheckResult(GameInstance*) {
  // Both halves are required: if the power is deselected while its icon is still being dragged,
  // the step waits until the drag ends as well. A button that no longer exists ends the wait,
  // because its drag state cannot be asked any more.
  return !m_abilityButton || (m_bPowerSelected && !m_abilityButton->IsDragged()) ? Succeeded : InProgress;
}
void AbilityIconStopDragAction::CleanUp() {
  m_abilityButton = nullptr;
  CombatHUDAbilityButton::del_selected.Remove(this, &AbilityIconStopDragAction::PowerSelected);
}

// --- After the fight ---

bool ListenForWonLostDisplaysClosedAction::CanStart() {
  return Screens::Flow();
}
// Does not reset m_bClosed, which stays set until CleanUp.
void ListenForWonLostDisplaysClosedAction::Start() {
  FightSummary::OnWonLostDisplaysClosed.Add(this, &ListenForWonLostDisplaysClosedAction::Closed);
}
void ListenForWonLostDisplaysClosedAction::Closed() {
  // The first event is enough, so the handler removes itself and leaves the result in m_bClosed
  // for CheckResult.
  FightSummary::OnWonLostDisplaysClosed.Remove(this, &ListenForWonLostDisplaysClosedAction::Closed);
  m_bClosed = true;
}
void ListenForWonLostDisplaysClosedAction::CleanUp() {
  m_bClosed = false;
  FightSummary::OnWonLostDisplaysClosed.Remove(this, &ListenForWonLostDisplaysClosedAction::Closed);
}

}  // namespace qorv
