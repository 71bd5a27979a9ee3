/*
 * Describes the base class of tutorial steps: its result values and the m_applyNOT field.
 */
#include "tutorial/StatefulAction.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(StatefulAction::ActionResult) {
  type.In<StatefulAction>();
  QORV_MEMBERS(StatefulAction::ActionResult, InProgress, Succeeded, Failed);
}

QORV_DESCRIBE(StatefulAction) {
  QORV_FIELDS(m_applyNOT);
}

}  // namespace qorv
