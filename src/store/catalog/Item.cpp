#include "store/catalog/Item.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Product) {
  QORV_FIELDS(quantity, itemId, price);
}

QORV_DESCRIBE_ENUM(Item::Availability) {
  QORV_MEMBERS(Item::Availability, Available, NotAvailable, Pending);
}

QORV_DESCRIBE(Item) {
  QORV_FIELDS(title, description, imagePath, position, banner, sku, cost, sale, currency, currencyType, products, tags,
              type, expireTime, offer, publicRelId, purchasable, availability);
}

QORV_DESCRIBE(ItemCategory) {
  QORV_FIELDS(name, displayName, imagePath, position, skus, tags);
}

}  // namespace qorv
