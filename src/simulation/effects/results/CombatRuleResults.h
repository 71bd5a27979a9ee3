// Short rule-engine results for battles: a refund of energy, a reduction of the combat time, and a shield for a
// building.
#pragma once

#include "foundation/math/FixedValue.h"
#include "simulation/effects/results/CombatResult.h"

namespace qorv {

// Kills the target unit and refunds its deployment cost.
class ResRefundGoo : public CombatResult, public ITargetingResultDataPreview {
  QORV_TYPE(ResRefundGoo, CombatResult)
 public:
  ResRefundGoo() = default;
  bool ValidateTargetData(const CombatResultTargetData* a_targetData) const override;
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PreviewResultData(const std::vector<Ref<TargetableInstance>>&) override {}
};

class ResRemoveCombatTime : public CombatResult {
  QORV_TYPE(ResRemoveCombatTime, CombatResult)
 public:
  ResRemoveCombatTime() = default;
  explicit ResRemoveCombatTime(float a_secondsToRemove) : m_secondsToRemove(a_secondsToRemove) {}
  bool ValidateTargetData(const CombatResultTargetData*) const override { return true; }
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;

 private:
  float m_secondsToRemove = 0;  // fractions of a second are ignored
};

class ResSpawnShield : public CombatResult {
  QORV_TYPE(ResSpawnShield, CombatResult)
 public:
  ResSpawnShield() = default;
  ResSpawnShield(FixedValue a_healthPercent, int32_t a_respawnTime)
      : m_healthPercent(a_healthPercent), m_respawnTime(a_respawnTime) {}
  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;

 private:
  FixedValue m_healthPercent;  // share of the building's maximum HP; 1.0 is 100 %
  int32_t m_respawnTime = 0;   // ticks
};

}  // namespace qorv
