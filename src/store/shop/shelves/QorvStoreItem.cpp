/*
 * Gives shop items a readable text form, an expiry test against server time, and a lookup of
 * display data through the item factory.
 */
#include "store/shop/shelves/QorvStoreItem.h"

#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "store/purchases/Factory.h"
#include "store/shop/goods/IItemDisplayProvider.h"

namespace qorv {

QORV_DESCRIBE_ENUM(QorvStoreItem::ShopViewCategory) {
  type.In<QorvStoreItem>();
  QORV_MEMBERS(QorvStoreItem::ShopViewCategory, None, Resource, Safe, Token, Bundle, DustStoreMeteor, DustStoreCrystal,
               Loading, Booster);
}
QORV_DESCRIBE(QorvStoreItem) {}

std::string QorvStoreItem::ToString() const {
  return Fill("Title:{0} Cost:{1},{2}, Sku:{3}", Title(), Cost().ToText(), Value(Currency()).ToText(), Sku());
}

// The comparison is strict: an item that expires at 12:00:00 is still valid at exactly that time
// and expired just after it.
bool QorvStoreItem::IsExpired() const {
  return m_expiration && *m_expiration < TimeUtility::Server();
}

IItemDisplayProvider* QorvStoreItem::GetProductItemDisplayProvider(const Product& a_product) {
  return Factory::ItemFactory().GetCreator<IItemDisplayProvider>(a_product.itemId);
}

}  // namespace qorv
