#include "simulation/effects/results/UnitLogicSteps.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/results/CombatResult.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/ControlEffects.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/effects/timing/CombatNoTargetResultEffect.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatResultPauseLogic::DisplayModifications) {
  type.In<CombatResultPauseLogic>();
  QORV_MEMBERS(CombatResultPauseLogic::DisplayModifications, None, FaceTargetLocation, Hide);
}
QORV_DESCRIBE_ENUM(CombatResultResumeLogic::ResumeActions) {
  type.In<CombatResultResumeLogic>();
  QORV_MEMBERS(CombatResultResumeLogic::ResumeActions, None, ShowUnit, ResetAttack);
}

QORV_DESCRIBE(CombatResultPauseLogic) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetToPause, m_displayModification, m_priority);
}
QORV_DESCRIBE(CombatResultResumeLogic) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_targetToResume, m_resumeActions, m_priority);
}
QORV_DESCRIBE(CombatResultChangeUnitPosition) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_teleportTarget, m_destination, m_frameDelay, m_resumePriority, m_resumeActions);
}

using Priority = Enums::CombatResultPriority;

// --- Pause ---

void CombatResultPauseLogic::PauseLogic(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  auto* unit = record ? As<UnitInstance>(record->GetTarget(m_targetToPause)) : nullptr;
  if (!unit || !unit->IsAlive() || !record->m_source || unit->CurrentResultPriority() >= m_priority) return;

  unit->SetCurrentResultPriority(m_priority);
  unit->SetResultPrioritySourceID(record->m_source->InstanceID());
  unit->Stop();
  if (m_displayModification == DisplayModifications::Hide) {
    unit->View().ShowUnit(false);
  } else if (m_displayModification == DisplayModifications::FaceTargetLocation) {
    const auto* aim = a_participant.GetDataByType<TargetPositionData>();
    if (aim && aim->Position() != unit->Position()) unit->TurnToFaceTargetInstantly(aim->Position());
  }
}

// --- Resume ---

void CombatResultResumeLogic::ResumeLogic(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  auto* unit = record ? As<UnitInstance>(record->GetTarget(m_targetToResume)) : nullptr;
  if (unit && unit->IsAlive()) ResumeUnitLogic(*unit, record->m_source.Get(), m_priority, m_resumeActions);
}

void CombatResultResumeLogic::ResumeUnitLogic(UnitInstance& a_unit, const TargetableInstance* a_source,
                                              Priority a_priority, ResumeActions a_actions) {
  if (!a_source || a_unit.ResultPrioritySourceID() != a_source->InstanceID() ||
      a_unit.CurrentResultPriority() != a_priority) {
    return;
  }
  a_unit.RestartAI();
  if (ContainsAction(a_actions, ResumeActions::ShowUnit)) {
    a_unit.RecordSpawnTime();
    a_unit.View().ShowUnit(true);
    a_unit.View().SetSpawnAnimatorTrigger();
  }
  if (ContainsAction(a_actions, ResumeActions::ResetAttack)) a_unit.ResetAttackCooldown();
  a_unit.SetResultPrioritySourceID(TargetableInstance::NoSourceResultPriorityID);
  a_unit.SetCurrentResultPriority(Priority::None);
}

// --- Move ---

void CombatResultChangeUnitPosition::ExecuteResult(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  if (!record || !record->m_source) return;
  const Ref<TargetableInstance> source = record->m_source;
  const bool isTargetMoved = m_teleportTarget == Enums::CombatEffectTarget::Primary;
  const auto unit = As<UnitInstance>(isTargetMoved ? record->m_target : source);
  if (!unit || !unit->IsAlive() || unit->ResultPrioritySourceID() != source->InstanceID()) return;

  const FixedVector3 position = GetPosition(a_participant, *unit, *record);
  if (m_frameDelay < 1) {
    MoveUnit(position, *unit, *source);
    CombatResult::RegisterEffectTarget(unit.Get(), a_participant);
  } else {
    // Keep a reference to this step, because its content may be unloaded before the delay is over.
    const Ref<ChangePositionDelay> delay =
        New<ChangePositionDelay>(unit, m_frameDelay,
                                 [self = Ref<CombatResultChangeUnitPosition>(this), position, unit, source,
                                  participant = Ref<CombatEffectParticipant>(&a_participant)] {
                                   if (unit->ResultPrioritySourceID() != source->InstanceID()) return;
                                   self->MoveUnit(position, *unit, *source);
                                   CombatResult::RegisterEffectTarget(unit.Get(), *participant);
                                 });
    delay->SetSource(source);
    unit->StatusEffects()->Add(delay);
  }
  if (unit != source) source->InvalidateTarget(unit.Get());
}

void CombatResultChangeUnitPosition::MoveUnit(FixedVector3 a_position, UnitInstance& a_unit,
                                              TargetableInstance& a_source) const {
  a_unit.SetPosition(a_position);
  a_unit.View().SyncPositionAndRotation();
  a_unit.InvalidateSuggestedTarget();
  a_unit.ClearAllDamageReservations();
  a_unit.InvalidateCurrentTarget();
  if (m_resumePriority != Priority::None) {
    CombatResultResumeLogic::ResumeUnitLogic(a_unit, &a_source, m_resumePriority, m_resumeActions);
  }
}

FixedVector3 CombatResultChangeUnitPosition::GetPosition(CombatEffectParticipant& a_participant, UnitInstance& a_unit,
                                                         const CombatResultTargetData& a_data) const {
  auto* building = As<BuildingInstance>(a_data.GetTarget(m_destination));
  const auto tower = building ? As<BuildingDataPairedDefenseTower>(building->Data) : nullptr;
  const BuildingTileOccupant* occupant = tower ? GridOf(a_participant).FindBuilding(tower->SupportBuildingID) : nullptr;
  if (!occupant) return GetPositionFromData(a_participant, a_unit);

  const BuildingInstance& support = *occupant->BuildingInstance();
  std::vector<FixedVector3> nodes;
  support.PopulateClearBorderNodes(nodes, a_unit.PassageRules());
  if (nodes.empty()) return support.Position();
  return nodes[static_cast<size_t>(RandomOf(a_participant).NextInt(0, static_cast<int32_t>(nodes.size())))];
}

FixedVector3 CombatResultChangeUnitPosition::GetPositionFromData(CombatEffectParticipant& a_participant,
                                                                 UnitInstance& a_unit) const {
  FixedVector3 point;
  if (m_destination == Enums::CombatEffectTarget::Primary) {
    if (const auto* aim = a_participant.GetDataByType<TargetPositionData>()) point = aim->Position();
  } else if (const auto* origin = a_participant.GetDataByType<OriginPositionData>()) {
    point = origin->Position();
  }
  return CombatUnitGroupPlacementResultEffect::PlaceUnit(a_participant, &a_unit, point, TILE_SIZE,
                                                         CombatUnitGroupPlacementResultEffect::MAX_UNIT_COUNT_PER_TILE);
}

}  // namespace qorv
