#include "console/CSRManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CSRManager) {}

void CSRManager::ToggleCSRMenu() {}

}  // namespace qorv
