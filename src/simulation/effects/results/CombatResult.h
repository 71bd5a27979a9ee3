// Base of the rule engine's results that work on a battle. They run before the fixed steps of their result block, in
// the order of its list, each when its own conditions hold. Content names them by class.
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
  // Either instance may be none.
  virtual bool ExecuteResult(TargetableInstance* /*a_target*/, TargetableInstance* /*a_source*/,
                             CombatEffectParticipant& /*a_participant*/) {
    return true;
  }
  void PopulateDisplayData(CombatDisplayDataContainer& /*a_container*/) const override {}

  // Remembers whom the effect has reached.
  static void RegisterEffectTarget(TargetableInstance* a_instance, CombatEffectParticipant& a_participant);
};

}  // namespace qorv
