#include "store/catalog/Catalog.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Catalog) {}

std::vector<Ref<Item>> Catalog::GetAllItems(const std::string& /*a_category*/, const std::string& /*a_sku*/) const {
  return {};
}

Item* Catalog::GetItem(const std::string& /*a_sku*/) const {
  return nullptr;
}

std::vector<Ref<ItemCategory>> Catalog::GetCategories() const {
  return {};
}

}  // namespace qorv
