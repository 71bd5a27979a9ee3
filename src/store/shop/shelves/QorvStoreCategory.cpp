/*
 * Supplies the type description for the abstract shop category, listing no fields.
 */
#include "store/shop/shelves/QorvStoreCategory.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvStoreCategory) {}

}  // namespace qorv
