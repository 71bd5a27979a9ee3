#include "store/shop/shelves/DustStoreSlotItem.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/safes/DustStorePriceTableTemplate.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"

namespace qorv {

QORV_DESCRIBE(DustStoreSlotItem) {}

static Ref<Currency> CurrencyOf(Enums::RTYPE a_type) {
  const CurrencyInstance* currency = QorvCurrencyManager::Instance()->GetCurrencyForResource(a_type);
  return Ref<Currency>(currency ? currency->ExchangeCurrency() : nullptr);
}

DustStoreSlotItem::DustStoreSlotItem() = default;
DustStoreSlotItem::DustStoreSlotItem(const Terms& a_terms)
    : m_resourceType(a_terms.resourceType),
      IsValidTID(true),
      m_terms(a_terms),
      m_slotCurrency(CurrencyOf(a_terms.resourceType)) {
  m_expiration = a_terms.resetTime;
  IsInstabuy = true;
}
DustStoreSlotItem::~DustStoreSlotItem() = default;

TenderType DustStoreSlotItem::Currency() const {
  return m_slotCurrency ? m_slotCurrency->Tender() : TenderType::Unknown;
}
std::string DustStoreSlotItem::CurrencyName() const {
  return m_slotCurrency ? m_slotCurrency->ID() : "";
}

int32_t DustStoreSlotItem::Count() const {
  const int32_t* bought = PurchaseCount();
  if (!bought) return 0;
  return m_terms.dailyPurchaseLimit < 0 ? 1 : std::max(m_terms.dailyPurchaseLimit - *bought, 0);
}

Item::Availability DustStoreSlotItem::Availability() const {
  if (m_waitingForResponse) return Item::Availability::Pending;
  return Count() > 0 ? Item::Availability::Available : Item::Availability::NotAvailable;
}

void DustStoreSlotItem::Pay(int32_t a_cost, PurchaseInfo& a_info) {
  PlayerData::Current()->Info->DecrementResource(m_resourceType, a_cost, &a_info);
  if (int32_t* bought = CurrentPurchaseCount()) ++*bought;
  RefreshDisplayCost();
}

}  // namespace qorv
