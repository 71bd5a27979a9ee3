#include "ui/shop/ShopAlertUI.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(ShopAlertUI) {}

}  // namespace qorv
