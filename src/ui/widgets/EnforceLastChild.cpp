/*
 * Moves the chosen object last whenever the children change, but only while it is a direct child.
 */
#include "ui/widgets/EnforceLastChild.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(EnforceLastChild) {
  QORV_FIELDS(m_lastChildTransform);
}

void EnforceLastChild::OnChildrenChanged() {
  if (m_lastChildTransform && m_lastChildTransform->Parent() == &Owner()) m_lastChildTransform->MoveLast();
}

}  // namespace qorv
