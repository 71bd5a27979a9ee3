// Base class of rule-engine results that affect a battle. They run before the fixed steps of their result block, in the
// order of the list, each if its own conditions are met. Content refers to them by class name.
#pragma once

#include "simulation/economy/rules/Result.h"
#include "simulation/effects/results/CombatResultInterfaces.h"

namespace qorv {

class CombatResultTargetData;

class CombatResult : public ServerShared::Result, public IResultDisplayDataProvider {
  QORV_TYPE(CombatResult, ServerShared::Result)
 public:
  CombatResult() = default;

  bool TestConditions(ServerShared::EventParticipant& a_participant) override;
  bool RunResult(ServerShared::EventParticipant& a_participant) override;

  virtual bool ValidateTargetData(const CombatResultTargetData* a_targetData) const { return a_targetData != nullptr; }
  // Both instances may be null.
  virtual bool ExecuteResult(TargetableInstance* /*a_target*/, TargetableInstance* /*a_source*/,
                             CombatEffectParticipant& /*a_participant*/) {
    return true;
  }
  void PopulateDisplayData(CombatDisplayDataContainer& /*a_container*/) const override {}

  // Adds the instance to the targets that the effect has hit.
  static void RegisterEffectTarget(TargetableInstance* a_instance, CombatEffectParticipant& a_participant);
};

}  // namespace qorv
