/*
 * Works through a fixed list of targets, with at most one hit per update and a delay between hits.
 * LogicUpdate counts the delay, TriggerNextValidTarget finds the next target and runs the action
 * on it, and End removes the process once the list is used up or the battle is over.
 */
#include "simulation/effects/status/JumpDelayProcess.h"

#include "simulation/combat/CombatManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

JumpDelayProcess::JumpDelayProcess(int32_t a_frameDelay, FixedValue a_jumpDistance,
                                   std::vector<Ref<TargetableInstance>> a_targetList, Ref<TargetableInstance> a_source,
                                   Ref<CombatEffectParticipant> a_participant, Action a_resultAction)
    : m_resultAction(std::move(a_resultAction)),
      m_frameDelay(a_frameDelay),
      m_jumpDistance(a_jumpDistance),
      m_targetList(std::move(a_targetList)),
      m_source(std::move(a_source)),
      m_combatEffectParticipant(std::move(a_participant)),
      m_tickCount(a_frameDelay),
      m_isOfBattle(CombatOf(*m_combatEffectParticipant).InCombat()) {}
JumpDelayProcess::~JumpDelayProcess() = default;

void JumpDelayProcess::LogicUpdate() {
  if (!m_isActive) return;
  // Stop when the battle is over. Units are reused, so the targets may be different units by then.
  if (m_isOfBattle && !CombatOf(*m_combatEffectParticipant).InCombat()) return End();
  // The count starts at the full delay, so the first update passes at once. With a delay of 5,
  // hits fall on updates 1, 6 and 11.
  if (++m_tickCount < m_frameDelay) return;
  TriggerNextValidTarget();
  m_tickCount = 0;
  if (m_currentTargetIndex >= m_targetList.size()) End();
}

void JumpDelayProcess::End() {
  m_isActive = false;
  m_combatEffectParticipant->Game->Logic->RemoveProcess(this);
}

void JumpDelayProcess::TriggerNextValidTarget() {
  // This is the last target hit, since the loop below stops right after a hit. If target 1 is
  // skipped, target 2 is still measured from target 0, in the same update. At index 0 the
  // subtraction wraps around, but IsValidTarget returns before it reads the value.
  const size_t reference = m_currentTargetIndex - 1;
  while (m_currentTargetIndex < m_targetList.size()) {
    const size_t index = m_currentTargetIndex++;
    if (!IsValidTarget(index, reference)) continue;
    const Ref<CombatEffectParticipant> branch = m_combatEffectParticipant->CreateBranchParticipant();
    branch->AddCombatEffectData(New<CombatResultTargetData>(m_targetList[index], m_source));
    m_resultAction(*branch);
    return;
  }
}

bool JumpDelayProcess::IsValidTarget(size_t a_index, size_t a_reference) const {
  if (a_index == 0) return true;
  const Ref<TargetableInstance>& target = m_targetList[a_index];
  return target && target->ValidTarget() &&
         target->DistanceFromPoint(m_targetList[a_reference]->Position()) <= m_jumpDistance;
}

}  // namespace qorv
