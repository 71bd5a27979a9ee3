// What can be bought, as the order service tells it. Empty while the store is closed.
#pragma once

#include <string>
#include <vector>

#include "platform/instances/Singleton.h"

namespace qorv {

class Item;
class ItemCategory;

class Catalog final : public Singleton<Catalog> {
  QORV_TYPE(Catalog, Singleton<Catalog>)
 public:
  bool IsCatalogLoaded() const { return false; }
  // Of a category; of all without one.
  std::vector<Ref<Item>> GetAllItems(const std::string& a_category, const std::string& a_sku = {}) const;
  Item* GetItem(const std::string& a_sku) const;  // may be none
  std::vector<Ref<ItemCategory>> GetCategories() const;
};

}  // namespace qorv
