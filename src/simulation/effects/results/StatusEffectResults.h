// The results that add and remove status effects.
#pragma once

#include "simulation/effects/results/CombatResult.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class StatusEffect;

class ResApplyStatusEffect : public CombatResult, public IScalablePower {
  QORV_TYPE(ResApplyStatusEffect, CombatResult)
 public:
  ResApplyStatusEffect();
  ResApplyStatusEffect(Ref<StatusEffect> a_statusEffect, CombatResultTargetSelector a_targetToAdd, int32_t a_iconTID);
  ~ResApplyStatusEffect() override;

  StatusEffect* Prototype() const;

  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool ValidateTargetData(const CombatResultTargetData* a_targetData) const override;
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_container) const override;
  int32_t GetScalableAmount() const override;

 private:
  Ref<StatusEffect> m_statusEffect;  // cloned for each application
  // With Source, the effect is added to the source, and the target becomes the source of the effect.
  CombatResultTargetSelector m_targetToAdd = CombatResultTargetSelector::Primary;
  int32_t m_iconTID = 0;  // shown if the effect has no icon of its own; 0: none
};

class ResRemoveStatusEffect : public CombatResult {
  QORV_TYPE(ResRemoveStatusEffect, CombatResult)
 public:
  ResRemoveStatusEffect() = default;
  ResRemoveStatusEffect(const TypeInfo& a_typeToRemove, CombatResultTargetSelector a_targetSelector);

  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool ValidateTargetData(const CombatResultTargetData* a_targetData) const override;
  bool ExecuteResult(TargetableInstance* a_target, TargetableInstance* a_source,
                     CombatEffectParticipant& a_participant) override;

 private:
  const TypeInfo* TypeToRemove();

  std::string m_typeToRemove;  // class name of a status effect
  const TypeInfo* m_foundType = nullptr;
  CombatResultTargetSelector m_targetSelector = CombatResultTargetSelector::Primary;
};

}  // namespace qorv
