#include "ui/defense/DefenseLogPanel.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DefenseLogPanel) {}

}  // namespace qorv
