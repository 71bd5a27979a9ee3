#include "store/catalog/CatalogManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(CatalogManager) {}

}  // namespace qorv
