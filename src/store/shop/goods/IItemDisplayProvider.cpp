/*
 * Registers the type descriptions of the three display interfaces, without listing any fields.
 */
#include "store/shop/goods/IItemDisplayProvider.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_INTERFACE(IItemDisplayProvider) {}
QORV_DESCRIBE_INTERFACE(ITokenDisplayProvider) {}
QORV_DESCRIBE_INTERFACE(IItemPackDisplayProvider) {}

}  // namespace qorv
