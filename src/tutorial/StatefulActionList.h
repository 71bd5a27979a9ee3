// Steps of a tutorial that run in parallel, with an operator that combines their results. To run several lists one
// after the other, use StepSequenceAction.
#pragma once

#include "serialization/formats/SerializedList.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class StatefulActionList : public Object {
  QORV_TYPE(StatefulActionList, Object)
 public:
  enum class Operator : int32_t {
    AND,    // succeeds when all steps have succeeded; fails as soon as one fails
    OR,     // succeeds as soon as one step succeeds; fails when all have failed
    FIRST,  // returns the result of the first step that ends
  };

  // Items that are null or not a StatefulAction are ignored.
  SerializedList& Actions() { return m_actions; }
  bool IsStarted() const { return m_bIsStarted; }

  bool CanStart();
  void Start();
  StatefulAction::ActionResult CheckResult();
  void CleanUp();

  void OnPostLoad() { m_actions.SetListType(&StatefulAction::StaticType()); }

 private:
  Operator m_operator = Operator::AND;
  SerializedList m_actions{StatefulAction::StaticType()};
  bool m_bIsStarted = false;
};
QORV_ENUM(StatefulActionList::Operator)

}  // namespace qorv
