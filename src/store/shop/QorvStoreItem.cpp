#include "store/shop/QorvStoreItem.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvStoreItem) {}

}  // namespace qorv
