// Helpers for the products of an offer: comparing and summing them up, and displaying the price.
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class DMOfferDisplayData;
class LocalizedText;
class QorvCatalogStoreItem;
class SceneObject;
struct Product;

struct OfferProducts {
  using LootEntries = std::vector<Ref<SafeTemplate::LootEntry>>;

  // Removes the products that a_base contains in the same quantity.
  static std::vector<Product> Without(std::vector<Product> a_products, const std::vector<Product>& a_base);
  // Adds the product's tokens of any unit or tower of a rarity to a_tokens. Sums up tokens of the same loot table, but
  // keeps free tokens separate.
  static void AddTokens(const DMOfferDisplayData& a_product, LootEntries& a_tokens);
  static void AddTokens(const SafeTemplate::LootEntry& a_entry, LootEntries& a_tokens);
  // Shows the price as formatted by the platform's store, or in a game currency with a_currencyIcon; red if the player
  // has too little of it. a_label and a_currencyIcon may be null.
  static void ShowPrice(const QorvCatalogStoreItem& a_item, const Ref<LocalizedText>& a_label,
                        const Ref<SceneObject>& a_currencyIcon);
};

}  // namespace qorv
