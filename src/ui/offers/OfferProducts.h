// Sums over the products of an offer: what an extra brings beside the offer that it goes with, and how many tokens of a
// kind there are. Prices as offers show them.
#pragma once

#include <string>
#include <vector>

#include "simulation/economy/safes/SafeManager.h"

namespace qorv {

class DMOfferDisplayData;
class Item;
class LocalizedText;
class SceneObject;
struct Product;

struct OfferProducts {
  using LootEntries = std::vector<Ref<SafeTemplate::LootEntry>>;

  // Without those that the other list has in the same quantity.
  static std::vector<Product> Without(std::vector<Product> a_products, const std::vector<Product>& a_base);
  // Adds the tokens of any unit or tower of a rarity; equal ones add up.
  static void AddTokens(const DMOfferDisplayData& a_product, LootEntries& a_tokens);
  static void AddTokens(const SafeTemplate::LootEntry& a_entry, LootEntries& a_tokens);
  // As the device's store writes it, or in gems, of which the icon tells. Each may be none.
  static void ShowPrice(const Item& a_item, const Ref<LocalizedText>& a_label, const Ref<SceneObject>& a_gemIcon);
};

}  // namespace qorv
