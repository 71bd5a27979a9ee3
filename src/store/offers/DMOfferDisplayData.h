// What the screens tell of a product of an offer.
#pragma once

#include <cstdint>
#include <string>

#include "simulation/economy/safes/SafeManager.h"
#include "store/catalog/Item.h"

namespace qorv {

class IItemDisplayProvider;

class DMOfferDisplayData {
 public:
  explicit DMOfferDisplayData(Product a_product);

  const Product& GetProduct() const { return m_product; }
  std::string GetItemName() const;  // resources have none
  Enums::RARITY DisplayRarity() const;
  SafeTemplate* GetSafe() const;  // none for other products
  bool IsFreeItem() const;

  // Whether the entry stands for any unit or tower of a rarity.
  static bool ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry);

 private:
  Product m_product;
  const IItemDisplayProvider* m_displayProvider;  // none for what nobody makes; the store keeps it
};

}  // namespace qorv
