// One condition of the rule engine: a yes-or-no question about an event. Content chains conditions in lists
// (RequirementList); each kind of condition is a class of its own.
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
  // Whether the event tells what the condition asks about. One that does not is not met, also with NOT.
  virtual bool ValidateRequirement(EventParticipant& /*a_participant*/) { return true; }
  // The condition itself, without NOT.
  virtual bool TestRequirement(EventParticipant& /*a_participant*/) { return true; }

  void SetApplyNOT(bool a_val) { m_applyNOT = a_val; }
  bool GetApplyNOT() const { return m_applyNOT; }
  void SetOperator(Operator a_op) { m_operator = a_op; }
  Operator GetOperator() const { return m_operator; }

  bool m_applyNOT = false;
  Operator m_operator = Operator::ROP_AND;  // joins the next condition of the list
};

}  // namespace ServerShared
QORV_ENUM(ServerShared::Requirement::Operator)

}  // namespace qorv

// In the body of a kind of condition, in place of QORV_TYPE.
#define QORV_REQUIREMENT(Name, Base)                              \
  QORV_TYPE(Name, Base)                                           \
 public:                                                          \
  Ref<::qorv::ServerShared::Requirement> Clone() const override { \
    return New<Name>(*this);                                      \
  }
