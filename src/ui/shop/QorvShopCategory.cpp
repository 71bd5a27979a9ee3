#include "ui/shop/QorvShopCategory.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvShopCategory::CategoryType) {
  QORV_MEMBERS(QorvShopCategory::CategoryType, None, Token, Safes, DustMeteor, DustCrystal, Featured, Dust, Gold,
               ToiletPaper);
}

QORV_DESCRIBE(QorvShopCategory) {}

}  // namespace qorv
