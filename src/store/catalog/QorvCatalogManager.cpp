#include "store/catalog/QorvCatalogManager.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvCatalogManager) {}

}  // namespace qorv
