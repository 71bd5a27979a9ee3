#include "store/offers/DMOfferDisplayData.h"

#include "localisation/LocalizationText.h"
#include "store/purchases/Factory.h"
#include "store/shop/IItemDisplayProvider.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"

namespace qorv {

DMOfferDisplayData::DMOfferDisplayData(Product a_product)
    : m_product(std::move(a_product)),
      m_displayProvider(Factory::ItemFactory().GetCreator<IItemDisplayProvider>(m_product.itemId)) {}

std::string DMOfferDisplayData::GetItemName() const {
  const std::optional<ItemDisplayData> data =
      m_displayProvider ? m_displayProvider->GetItemDisplayData() : std::nullopt;
  if (!data || data->ItemCategory == ItemDisplayData::Category::RESOURCE) return "";
  LocalizationText* rarity = GameSettings::Tokens().GetTextForRarity(DisplayRarity());
  return !data->Title.empty() || !rarity ? data->Title : rarity->Text();
}
Enums::RARITY DMOfferDisplayData::DisplayRarity() const {
  return m_displayProvider ? m_displayProvider->DisplayRarity() : Enums::RARITY::COMMON;
}
SafeTemplate* DMOfferDisplayData::GetSafe() const {
  const bool isSafe =
      m_displayProvider && m_displayProvider->ShopViewCategory() == QorvStoreItem::ShopViewCategory::Safe;
  return isSafe ? SafeManager::Find(m_displayProvider->GetItemTemplateID()) : nullptr;
}
bool DMOfferDisplayData::IsFreeItem() const {
  return m_displayProvider && m_displayProvider->FreeInDMOffers();
}

bool DMOfferDisplayData::ContainsUnitsOrTowers(const SafeTemplate::LootEntry& a_entry) {
  const int32_t id = a_entry.m_lootTableID;
  const auto isFrom = [id](int32_t a_first, int32_t a_last) { return id >= a_first && id <= a_last; };
  return isFrom(11, 14) || isFrom(21, 24) || isFrom(50, 53) || isFrom(8001, 8004);
}

}  // namespace qorv
