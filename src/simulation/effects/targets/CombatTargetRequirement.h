// Conditions of the rule engine for the target or the source of a combat result.
#pragma once

#include "foundation/types/Enums.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class TargetableInstance;

// Tests the one instance that m_targetSelector picks from the combat result. Subclasses supply
// only the condition, in EvaluateTarget.
class CombatTargetRequirement : public ServerShared::Requirement {
  QORV_TYPE(CombatTargetRequirement, ServerShared::Requirement)
 public:
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
  // Called by TestRequirement after an instance has been found, so implementations need no check
  // for a missing one.
  virtual bool EvaluateTarget(TargetableInstance& a_target) = 0;

 protected:
  CombatTargetRequirement() = default;
  explicit CombatTargetRequirement(CombatResultTargetSelector a_targetSelector) : m_targetSelector(a_targetSelector) {}

  CombatResultTargetSelector m_targetSelector = CombatResultTargetSelector::Primary;
};

// Passes for a building that has at least one of the types in m_type.
class ReqTargetIsBuildingType : public CombatTargetRequirement {
  QORV_TYPE(ReqTargetIsBuildingType, CombatTargetRequirement)
 public:
  ReqTargetIsBuildingType() = default;
  ReqTargetIsBuildingType(Enums::BuildingType a_type, CombatResultTargetSelector a_targetSelector)
      : CombatTargetRequirement(a_targetSelector), m_type(a_type) {}

  // Uses the copy constructor, so a new field is cloned without a change here.
  Ref<ServerShared::Requirement> Clone() const override { return New<ReqTargetIsBuildingType>(*this); }
  bool EvaluateTarget(TargetableInstance& a_target) override;

 private:
  // Can combine several types, as IsOfBuildingType compares bits; ALL accepts any building.
  Enums::BuildingType m_type = Enums::BuildingType::None;
};

// Tests whether the target could attack the source.
class ReqTargetCanAttackSource : public ServerShared::Requirement {
  QORV_TYPE(ReqTargetCanAttackSource, ServerShared::Requirement)
 public:
  Ref<ServerShared::Requirement> Clone() const override { return New<ReqTargetCanAttackSource>(*this); }
  // Requires both instances. There is no selector here because the test concerns the pair.
  bool ValidateRequirement(ServerShared::EventParticipant& a_participant) override;
  bool TestRequirement(ServerShared::EventParticipant& a_participant) override;
};

}  // namespace qorv
