#include "store/shop/IItemDisplayProvider.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IItemDisplayProvider) {}

}  // namespace qorv
