/*
 * Registers the base class of shop items and its view category enum with the type descriptions.
 */
#include "store/shop/QorvStoreItem.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvStoreItem::ShopViewCategory) {
  type.In<QorvStoreItem>();
  // Repeats the enumerators of the header by name, so a category added or renamed there has to be
  // changed here too.
  QORV_MEMBERS(QorvStoreItem::ShopViewCategory, None, Resource, Safe, Token, Bundle, DustStoreMeteor, DustStoreCrystal,
               Loading, Booster);
}
QORV_DESCRIBE(QorvStoreItem) {}

}  // namespace qorv
