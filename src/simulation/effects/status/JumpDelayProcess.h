// Plays a hit that jumps from target to target every few ticks. Targets that are dead or out of reach when it is their
// turn are skipped.
#pragma once

#include <functional>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

class CombatEffectParticipant;
class TargetableInstance;

class JumpDelayProcess : public Object, public GameLogicProcessManager::IProcess {
 public:
  using Action = std::function<void(CombatEffectParticipant&)>;

  // The first hit happens in the first update.
  JumpDelayProcess(int32_t a_frameDelay, FixedValue a_jumpDistance, std::vector<Ref<TargetableInstance>> a_targetList,
                   Ref<TargetableInstance> a_source, Ref<CombatEffectParticipant> a_participant, Action a_resultAction);
  ~JumpDelayProcess() override;

  void LogicUpdate() override;

 private:
  void End();
  void TriggerNextValidTarget();
  bool IsValidTarget(size_t a_index, size_t a_reference) const;

  Action m_resultAction;
  int32_t m_frameDelay;
  FixedValue m_jumpDistance;
  std::vector<Ref<TargetableInstance>> m_targetList;
  Ref<TargetableInstance> m_source;
  Ref<CombatEffectParticipant> m_combatEffectParticipant;
  int32_t m_tickCount;
  size_t m_currentTargetIndex = 0;
  bool m_isOfBattle;
  bool m_isActive = true;
};

}  // namespace qorv
