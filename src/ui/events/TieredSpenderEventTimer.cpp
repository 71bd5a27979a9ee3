#include "ui/events/TieredSpenderEventTimer.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TieredSpenderEventTimer) {}

}  // namespace qorv
