// Conditions that are chained from the first to the last, each joined to the next by its own operator: "A and B or C"
// is
// "(A and B) or C", and what cannot change the result any more is not asked. A list is a condition itself.
#pragma once

#include <vector>

#include "serialization/formats/SerializedListBridge.h"
#include "simulation/economy/rules/Requirement.h"

namespace qorv::ServerShared {

class RequirementList : public Requirement {
  QORV_TYPE(RequirementList, Requirement)
 public:
  RequirementList();
  // With copies of the conditions, but without the list's own NOT and operator.
  RequirementList(const RequirementList& a_copy);

  Ref<Requirement> Clone() const override { return New<RequirementList>(*this); }
  bool ValidateRequirement(EventParticipant& a_participant) override;  // all of them
  bool TestRequirement(EventParticipant& a_participant) override;
  virtual void Initialize();
  virtual void OnPostLoad();

  void AddRequirement(Ref<Requirement> a_newReq) { m_requirements.Add(Value(a_newReq)); }
  SerializedListBridge& GetRequirements() { return m_requirements; }
  bool AuditRequirements();  // removes missing ones; true when there was none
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

 private:
  SerializedListBridge m_requirements;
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
