#include "ui/offers/OfferProducts.h"

#include <algorithm>

#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferDisplayData.h"

namespace qorv {

std::vector<Product> OfferProducts::Without(std::vector<Product> a_products, const std::vector<Product>& a_base) {
  std::erase_if(a_products, [&](const Product& a_product) {
    return std::ranges::any_of(a_base, [&](const Product& a_other) {
      return a_other.itemId == a_product.itemId && a_other.quantity == a_product.quantity;
    });
  });
  return a_products;
}

void OfferProducts::AddTokens(const DMOfferDisplayData& a_product, LootEntries& a_tokens) {
  LootEntries held;
  a_product.GetGenericUnitsAndTowers(held);
  for (const Ref<SafeTemplate::LootEntry>& entry : held) AddTokens(*entry, a_tokens);
}

void OfferProducts::AddTokens(const SafeTemplate::LootEntry& a_entry, LootEntries& a_tokens) {
  const auto known = std::ranges::find_if(a_tokens, [&](const Ref<SafeTemplate::LootEntry>& a_known) {
    return a_known->m_lootTableID == a_entry.m_lootTableID && a_known->m_freeInDMOffer == a_entry.m_freeInDMOffer;
  });
  if (known != a_tokens.end()) {
    (*known)->m_overrideAmount += a_entry.m_overrideAmount;
    return;
  }
  const auto copy = New<SafeTemplate::LootEntry>();
  copy->m_lootTableID = a_entry.m_lootTableID;
  copy->m_freeInDMOffer = a_entry.m_freeInDMOffer;
  copy->m_overrideAmount = a_entry.m_overrideAmount;
  a_tokens.push_back(copy);
}

std::string OfferProducts::PriceOf(const Item& a_item) {
  if (!a_item.costStr().empty()) return a_item.costStr();
  MadlibBlock price;
  price.AddArg("NUM", a_item.sale.ToText());
  return New<LocalizationText>("Offers", "PriceInGems")->GetStringWithFormat(price);
}

}  // namespace qorv
