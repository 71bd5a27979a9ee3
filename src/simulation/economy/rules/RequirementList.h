// A list of requirements, evaluated from the first to the last. The operator of each combines the result so far with
// the next one: "A and B or C" means "(A and B) or C". A list is a requirement itself.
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
  // Both find requirements of exactly this class.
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

// The state of an evaluation. The client does not use it.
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
