#include "ui/shop/ShopItemEntry.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreItem.h"
#include "ui/hud/ResourceShowerSettings.h"

namespace qorv {

QORV_DESCRIBE(ShopItemEntry) {}

Event<> ShopItemEntry::OnTokenPurchased;

ShopItemEntry::ShopItemEntry() = default;
ShopItemEntry::~ShopItemEntry() = default;

const QorvStoreItem* ShopItemEntry::StoreItem() const {
  return m_item.Get();
}
const SceneObject* ShopItemEntry::ResourceEmitPoint() const {
  return m_resourceEmitPoint.Get();
}
ResourceShowerSettings* ShopItemEntry::ShowerSettings() const {
  return m_resourceShowerSettings.Get();
}

bool ShopItemEntry::CanAffordItem(const QorvStoreItem& a_item) {
  const TenderType tender = a_item.Currency();
  if (tender != TenderType::Premium && tender != TenderType::Basic) return true;
  const Enums::RTYPE type = tender == TenderType::Premium
                                ? Enums::RTYPE::TP
                                : QorvCurrencyConverter::GetResourceTypeForCurrencyName(a_item.CurrencyName());
  const PlayerData* player = PlayerData::Current();
  return player && Decimal(player->Info->GetResourceBalance(type)) >= a_item.Cost();
}

}  // namespace qorv
