// Base class for items in a slot of the dust store. They are offered for one day and can be bought a limited number of
// times.
#pragma once

#include "foundation/time/DateTime.h"
#include "foundation/types/Enums.h"
#include "store/shop/shelves/DailyStoreItem.h"

namespace qorv {

class Currency;
class DustStorePriceTableTemplate;

class DustStoreSlotItem : public DailyStoreItem {
  QORV_TYPE(DustStoreSlotItem, DailyStoreItem)
 public:
  // Slot index of placeholders, which are shown to players without access to the dust store.
  static constexpr int32_t INVALID_SLOT = -1;

  // Properties of meteor slots and crystal slots.
  struct Terms {
    int32_t slotIndex = INVALID_SLOT;
    int32_t dailyPurchaseLimit = 0;  // negative: no limit
    int32_t optionIndex = 0;
    Enums::RTYPE resourceType = Enums::RTYPE::NONE;
    Ref<DustStorePriceTableTemplate> priceTable;
    DateTime resetTime;
  };

  ~DustStoreSlotItem() override;

  int32_t SlotIndex() const { return m_terms.slotIndex; }
  std::string Sku() const override { return CurrencyName(); }
  int32_t Count() const override;  // number of purchases that are still possible today
  TenderType Currency() const override;
  std::string CurrencyName() const override;
  Item::Availability Availability() const override;
  bool IsFake() const override { return SlotIndex() == INVALID_SLOT; }

  virtual bool Buy(Callback a_callback) = 0;  // returns false if a purchase of the item is already running

  const Enums::RTYPE m_resourceType = Enums::RTYPE::NONE;
  bool IsValidTID = false;

 protected:
  DustStoreSlotItem();  // creates a placeholder
  explicit DustStoreSlotItem(const Terms& a_terms);

  const Terms& Conditions() const { return m_terms; }
  // Number of purchases on the day of the offer; null for placeholders.
  virtual const int32_t* PurchaseCount() const = 0;
  virtual int32_t* CurrentPurchaseCount() const = 0;  // the same number in the current player data
  void Pay(int32_t a_cost, PurchaseInfo& a_info);     // also increments the number of purchases

 private:
  const Terms m_terms;
  Ref<qorv::Currency> m_slotCurrency;
};

}  // namespace qorv
