#include "simulation/economy/rules/ServerSharedTutorialResultAttribute.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ServerSharedTutorialResultAttribute) {}

}  // namespace qorv
