// How a list of conditions is decided. The game's rules (RequirementList, ResultList) and those of the client's screens
// (ClientRules.h) are separate classes that follow the same steps.
#pragma once

#include "engine/content/SerializedItems.h"

namespace qorv::RuleChain {

// All of them tell something about the event.
template <class Requirement, class Participant>
bool Validate(SerializedItems& a_list, Participant& a_participant) {
  for (const Value& item : a_list) {
    const auto requirement = item.GetObject<Requirement>();
    if (!requirement || !requirement->ValidateRequirement(a_participant)) return false;
  }
  return true;
}

// From the first to the last, each joined to the next by its own operator; what cannot change the result is not asked.
template <class Requirement, class Participant>
bool Test(SerializedItems& a_list, Participant& a_participant) {
  using Operator = typename Requirement::Operator;
  bool result = true;
  Operator joining = Operator::ROP_AND;
  for (const Value& item : a_list) {
    const auto requirement = item.GetObject<Requirement>();
    if (joining == (result ? Operator::ROP_AND : Operator::ROP_OR)) {
      result = requirement && requirement->ValidateRequirement(a_participant) &&
               requirement->TestRequirement(a_participant) != requirement->m_applyNOT;
    }
    if (requirement) joining = requirement->m_operator;
  }
  return result;
}

// Removes the items that are missing; true when there was none.
template <class Item>
bool Audit(SerializedItems& a_list) {
  bool isWhole = true;
  for (size_t i = a_list.Count(); i-- > 0;) {
    if (a_list.At(i).GetObject<Item>()) continue;
    a_list.RemoveAt(i);
    isWhole = false;
  }
  return isWhole;
}

// An unknown operator is never met. What is no number stands below every number and equals itself.
template <class Operator, class T>
bool Compare(Operator a_operator, T a_left, T a_right) {
  const bool isNumber = a_left == a_left && a_right == a_right;
  const int order = isNumber ? (a_left > a_right) - (a_left < a_right) : (a_left == a_left) - (a_right == a_right);
  switch (a_operator) {
    case Operator::OPERATOR_EQUALS:
      return order == 0;
    case Operator::OPERATOR_GREATER_THAN:
      return order > 0;
    case Operator::OPERATOR_LESS_THAN:
      return order < 0;
    case Operator::OPERATOR_GREATER_THAN_EQ:
      return order >= 0;
    case Operator::OPERATOR_LESS_THAN_EQ:
      return order <= 0;
    default:
      return false;
  }
}

}  // namespace qorv::RuleChain
