// A slot of the dust store: on sale for a day, a few times at most.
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
  static constexpr int32_t INVALID_SLOT = -1;  // of a placeholder, for players who may not buy here yet

  // What both kinds of slots have.
  struct Terms {
    int32_t slotIndex = INVALID_SLOT;
    int32_t dailyPurchaseLimit = 0;  // below 0: none
    int32_t optionIndex = 0;
    Enums::RTYPE resourceType = Enums::RTYPE::NONE;
    Ref<DustStorePriceTableTemplate> priceTable;
    DateTime resetTime;
  };

  ~DustStoreSlotItem() override;

  int32_t SlotIndex() const { return m_terms.slotIndex; }
  std::string Sku() const override { return CurrencyName(); }
  int32_t Count() const override;  // that can still be bought today
  TenderType Currency() const override;
  std::string CurrencyName() const override;
  Item::Availability Availability() const override;
  bool IsFake() const override { return SlotIndex() == INVALID_SLOT; }

  virtual bool Buy(Callback a_callback) = 0;  // false while it is being bought

  const Enums::RTYPE m_resourceType = Enums::RTYPE::NONE;
  bool IsValidTID = false;

 protected:
  DustStoreSlotItem();  // a placeholder
  explicit DustStoreSlotItem(const Terms& a_terms);

  const Terms& Conditions() const { return m_terms; }
  virtual const int32_t* PurchaseCount() const = 0;   // of the day that the item is of; none for a placeholder
  virtual int32_t* CurrentPurchaseCount() const = 0;  // in what the player has now
  void Pay(int32_t a_cost, PurchaseInfo& a_info);     // and count it

 private:
  const Terms m_terms;
  Ref<qorv::Currency> m_slotCurrency;
};

}  // namespace qorv
