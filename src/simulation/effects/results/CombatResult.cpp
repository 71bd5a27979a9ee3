/*
 * Connects the rule engine to battle results. TestConditions and RunResult both need a
 * CombatResultTargetData record in the participant; RunResult takes the target and source from it
 * and hands them to the virtual ExecuteResult. RegisterEffectTarget collects the targets that were
 * hit in a second record.
 */
#include "simulation/effects/results/CombatResult.h"

#include "foundation/types/Describe.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(CombatResult) {
  type.Namespace("QorvSim.Common");
}

bool CombatResult::TestConditions(ServerShared::EventParticipant& a_participant) {
  return a_participant.GetDataByType<CombatResultTargetData>() && Result::TestConditions(a_participant);
}

bool CombatResult::RunResult(ServerShared::EventParticipant& a_participant) {
  auto* participant = As<CombatEffectParticipant>(&a_participant);
  const auto* record = participant ? participant->GetDataByType<CombatResultTargetData>() : nullptr;
  if (!record) return false;
  // Local references keep both instances usable during ExecuteResult, even if it changes the
  // records of the participant.
  const Ref<TargetableInstance> target = record->m_target;
  const Ref<TargetableInstance> source = record->m_source;
  return ExecuteResult(target.Get(), source.Get(), *participant);
}

void CombatResult::RegisterEffectTarget(TargetableInstance* a_instance, CombatEffectParticipant& a_participant) {
  // The first target creates the record and later ones are appended to it. Duplicates are not
  // filtered here.
  Ref<CombatEffectTargetData> reached(a_participant.GetDataByType<CombatEffectTargetData>());
  if (!reached) {
    reached = New<CombatEffectTargetData>();
    a_participant.AddCombatEffectData(reached);
  }
  reached->m_effectedTargets->emplace_back(a_instance);
}

}  // namespace qorv
