// A condition of the rule engine that an event either meets or not. Each kind of condition is a subclass. The content
// combines them in a RequirementList.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class LogSubSystem;

namespace ServerShared {

class EventParticipant;

class Requirement : public Object {
  QORV_TYPE(Requirement, Object)
 public:
  enum class Operator : int32_t { ROP_AND, ROP_OR };
  static LogSubSystem& SubSys;

  virtual Ref<Requirement> Clone() const { return New<Requirement>(*this); }
  // Returns false if the event lacks the data for this requirement. Such an event never meets it, not even with NOT.
  virtual bool ValidateRequirement(EventParticipant& /*a_participant*/) { return true; }
  // Tests the requirement without applying NOT.
  virtual bool TestRequirement(EventParticipant& /*a_participant*/) { return true; }

  void SetApplyNOT(bool a_val) { m_applyNOT = a_val; }
  bool GetApplyNOT() const { return m_applyNOT; }
  void SetOperator(Operator a_op) { m_operator = a_op; }
  Operator GetOperator() const { return m_operator; }

  bool m_applyNOT = false;
  Operator m_operator = Operator::ROP_AND;  // combines this requirement with the next one in the list
};

}  // namespace ServerShared
QORV_ENUM(ServerShared::Requirement::Operator)

}  // namespace qorv

// Replaces QORV_TYPE in subclasses of Requirement and implements Clone.
#define QORV_REQUIREMENT(Name, Base)                              \
  QORV_TYPE(Name, Base)                                           \
 public:                                                          \
  Ref<::qorv::ServerShared::Requirement> Clone() const override { \
    return New<Name>(*this);                                      \
  }
