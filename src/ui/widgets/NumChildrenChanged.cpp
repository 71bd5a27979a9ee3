/*
 * Registers the component without fields; the header holds its behaviour.
 */
#include "ui/widgets/NumChildrenChanged.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(NumChildrenChanged) {}

}  // namespace qorv
