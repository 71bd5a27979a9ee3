// Compares a number of the event with a number of the content. Subclasses override GetNumericArgument to provide the
// former.
#pragma once

#include "simulation/economy/rules/Requirement.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv {

namespace ServerShared {

enum class OPERATOR_TYPE : int32_t {
  OPERATOR_UNKNOWN = -1,
  OPERATOR_EQUALS,
  OPERATOR_GREATER_THAN,
  OPERATOR_LESS_THAN,
  OPERATOR_GREATER_THAN_EQ,
  OPERATOR_LESS_THAN_EQ,
};

template <class T>
class ReqNumericT : public Requirement {
  QORV_GENERIC(ReqNumericT, Requirement, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Namespace("ServerShared");
    QORV_FIELDS(m_numericValue, m_operatorType);
  }

 public:
  ReqNumericT() = default;
  ReqNumericT(OPERATOR_TYPE a_eOperator, T a_Value) : m_numericValue(a_Value), m_operatorType(a_eOperator) {}

  Ref<Requirement> Clone() const override { return New<ReqNumericT>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override { return TestNumeric(a_participant); }

  virtual bool TestNumeric(EventParticipant& a_participant) {
    if (m_operatorType == OPERATOR_TYPE::OPERATOR_UNKNOWN) return false;
    bool valid = true;
    const T left = GetNumericArgument(a_participant, valid);
    if (!valid) return false;
    return RuleChain::Compare(m_operatorType, left, GetRightValue(a_participant));
  }
  // Sets a_valid to false if the event does not contain the number.
  virtual T GetNumericArgument(EventParticipant& /*a_participant*/, bool& /*a_valid*/) { return T(); }
  virtual T GetRightValue(EventParticipant& /*a_participant*/) { return m_numericValue; }
  void DetermineOperator() {}

  T m_numericValue = T();
  OPERATOR_TYPE m_operatorType = OPERATOR_TYPE::OPERATOR_UNKNOWN;
};

class ReqNumeric : public ReqNumericT<float> {
  QORV_TYPE(ReqNumeric, ReqNumericT<float>)
 public:
  using ReqNumericT<float>::ReqNumericT;
  Ref<Requirement> Clone() const override { return New<ReqNumeric>(*this); }
};

}  // namespace ServerShared
QORV_ENUM(ServerShared::OPERATOR_TYPE)

}  // namespace qorv
