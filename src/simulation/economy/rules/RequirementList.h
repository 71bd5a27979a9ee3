// Conditions that are chained from the first to the last, each joined to the next by its own operator: "A and B or C"
// is "(A and B) or C". A list is a condition itself.
#pragma once

#include <vector>

#include "serialization/formats/SerializedListBridge.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv::ServerShared {

class RequirementList : public RuleChain::Requirements<Requirement, EventParticipant, SerializedListBridge> {
  QORV_TYPE(RequirementList, Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<RequirementList>(*this); }
  // Of exactly that class.
  template <class T>
  T* GetRequirementOfType() {
    const std::vector<Ref<T>> all = GetAllRequirementsOfType<T>();
    return all.empty() ? nullptr : all.front().Get();
  }
  template <class T>
  std::vector<Ref<T>> GetAllRequirementsOfType() {
    std::vector<Ref<T>> result;
    for (const Value& item : m_requirements) {
      T* requirement = item.GetObject<T>();
      if (requirement && &requirement->Type() == &T::StaticType()) result.emplace_back(requirement);
    }
    return result;
  }
};

// Records of an evaluation. The client neither fills nor reads them.
class RequirementState : public Object {
  QORV_TYPE(RequirementState, Object)
 public:
  Ref<Requirement> m_requirement;
  int32_t m_result = 0;
};
class RequirementListState : public RequirementState {
  QORV_TYPE(RequirementListState, RequirementState)
 public:
  bool m_finished = false;
};

}  // namespace qorv::ServerShared
