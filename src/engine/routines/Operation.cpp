#include "engine/routines/Operation.h"

#include "engine/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Operation) {}

}  // namespace qorv
