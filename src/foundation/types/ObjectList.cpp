#include "foundation/types/ObjectList.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(ObjectList) {}

}  // namespace qorv
