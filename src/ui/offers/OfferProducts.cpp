#include "ui/offers/OfferProducts.h"

#include <algorithm>

#include "localisation/LocalizedText.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferDisplayData.h"
#include "ui/base/UIUtils.h"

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

void OfferProducts::ShowPrice(const Item& a_item, const Ref<LocalizedText>& a_label,
                              const Ref<SceneObject>& a_gemIcon) {
  if (a_label) a_label->SetText(a_item.costStr().empty() ? a_item.sale.ToText() : a_item.costStr());
  UIUtils::SetActive(a_gemIcon, a_item.currency == TenderType::Premium);
}

}  // namespace qorv
