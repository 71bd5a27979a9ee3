// Steps of a tutorial that run side by side, and what their results mean together. No step itself: one that holds
// several lists is StepSequenceAction.
#pragma once

#include "serialization/formats/SerializedList.h"
#include "tutorial/StatefulAction.h"

namespace qorv {

class StatefulActionList : public Object {
  QORV_TYPE(StatefulActionList, Object)
 public:
  enum class Operator : int32_t {
    AND,    // all of them succeed; the first that fails ends it
    OR,     // one of them succeeds
    FIRST,  // the first that ends decides
  };

  // Items that are missing, or are no steps, are passed over.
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
