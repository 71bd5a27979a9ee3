#include "ui/shop/ShopItemEntry.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "store/shop/QorvStoreItem.h"

namespace qorv {

QORV_DESCRIBE(ShopItemEntry) {}

Event<> ShopItemEntry::OnTokenPurchased;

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
