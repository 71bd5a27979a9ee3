#include "ui/offers/OfferProducts.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "engine/screen/Picture.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/currency/Currency.h"
#include "store/catalog/Item.h"
#include "store/offers/DMOfferDisplayData.h"
#include "store/shop/shelves/QorvCatalogStoreItem.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/shop/ShopItemEntry.h"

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

void OfferProducts::ShowPrice(const QorvCatalogStoreItem& a_item, const Ref<LocalizedText>& a_label,
                              const Ref<SceneObject>& a_currencyIcon) {
  constexpr Color c_tooDear(1, 0.451f, 0.392f);
  const Item& item = *a_item.CatalogItem();
  if (a_label) {
    a_label->SetText(item.costStr().empty() ? item.sale.ToText() : item.costStr());
    a_label->SetColor(ShopItemEntry::CanAffordItem(a_item) ? Color::White : c_tooDear);
  }
  UIUtils::SetActive(a_currencyIcon, item.currency != TenderType::Real);
  const Currency* currency = Exchange::GetCurrency(item.currencyType);
  if (a_currencyIcon && currency) {
    SpriteDisplayData::UpdateImage(Ref<Picture>(a_currencyIcon->Get<Picture>()),
                                   GameSettings::Resources().GetResourceIcon(*currency, true));
  }
}

}  // namespace qorv
