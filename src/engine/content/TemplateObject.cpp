/*
 * Describes the template interface and its two implementations to the type system, each of the two
 * with its id m_tid as a field.
 */
#include "engine/content/TemplateObject.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ITemplate) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TemplateObject) {
  type.Namespace("QorvSim.Common");
  type.Implements<ITemplate>();
  QORV_FIELDS(m_tid);
}
QORV_DESCRIBE(TemplateID) {
  type.Namespace("QorvSim.Common");
  type.Implements<ITemplate>();
  QORV_FIELDS(m_tid);
}

}  // namespace qorv
