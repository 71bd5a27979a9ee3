#include "engine/routines/Operation.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Operation) {}

}  // namespace qorv
