#include "simulation/effects/status/PowerSourcesEventData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(PowerSourcesEventData) {}

}  // namespace qorv
