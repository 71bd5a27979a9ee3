#include "store/catalog/Item.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Product) {
  type.Add("quantity", &Self::quantity);
  type.Add("itemId", &Self::itemId);
  type.Add("price", &Self::price);
}

QORV_DESCRIBE_ENUM(Item::Availability) {
  QORV_MEMBERS(Item::Availability, Available, NotAvailable, Pending);
}

QORV_DESCRIBE(Item) {
  type.Add("title", &Self::title);
  type.Add("description", &Self::description);
  type.Add("imagePath", &Self::imagePath);
  type.Add("position", &Self::position);
  type.Add("banner", &Self::banner);
  type.Add("sku", &Self::sku);
  type.Add("cost", &Self::cost);
  type.Add("sale", &Self::sale);
  type.Add("currency", &Self::currency);
  type.Add("currencyType", &Self::currencyType);
  type.Add("products", &Self::products);
  type.Add("tags", &Self::tags);
  type.Add("type", &Self::type);
  type.Add("expireTime", &Self::expireTime);
  type.Add("offer", &Self::offer);
  type.Add("publicRelId", &Self::publicRelId);
  type.Add("purchasable", &Self::purchasable);
  type.Add("availability", &Self::availability);
}

QORV_DESCRIBE(ItemCategory) {
  type.Add("name", &Self::name);
  type.Add("displayName", &Self::displayName);
  type.Add("imagePath", &Self::imagePath);
  type.Add("position", &Self::position);
  type.Add("skus", &Self::skus);
  type.Add("tags", &Self::tags);
}

}  // namespace qorv
