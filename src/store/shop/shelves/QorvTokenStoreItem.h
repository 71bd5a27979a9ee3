// Tokens of one unit or tower in the shop, at a price that grows with each purchase of the day.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"
#include "store/shop/shelves/DailyStoreItem.h"

namespace qorv {

class Currency;
class ITokenResourceObject;
class TokenPurchaseData;

class QorvTokenStoreItem final : public DailyStoreItem {
  QORV_TYPE(QorvTokenStoreItem, DailyStoreItem)
 public:
  // a_slot: among the player's slots of the day. a_tokens: the unit or tower, which outlives the shop.
  QorvTokenStoreItem(int32_t a_slot, Ref<qorv::Currency> a_currency, ITokenResourceObject* a_tokens,
                     const DateTime& a_resetTime);
  ~QorvTokenStoreItem() override;

  ITokenResourceObject* ResourceObject() const { return m_resourceObject; }  // may be none
  bool AtMaxCapacity() const { return m_atMax; }                             // the player can use no more

  bool Buy(Callback a_callback, int32_t a_quantity);  // false while one is being bought
  void RefreshDisplayCost() override;                 // of the next one, after all that are tapped
  void UpdateHudWithPendingResourceChange() const;    // what was tapped counts as spent

  std::string Sku() const override;
  std::string Title() const override;
  std::string Description() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::Token; }
  int32_t Count() const override { return m_resourceObject ? 1 : 0; }
  std::string CurrencyName() const override;
  Item::Availability Availability() const override;

  int32_t PendingPurchaseCount = 0;  // tapped, and not yet confirmed by the server
  mutable bool m_atMax = false;      // once true it stays

 private:
  TokenPurchaseData* Slot() const;  // of today; none when it is not on sale
  int32_t PriceOfNext(int32_t a_quantity) const;
  bool CanUseNoMore() const;
  Ref<LootTableRewards> Take(const Reply& a_reply, int32_t a_quantity, PurchaseInfo& a_info);

  int32_t m_tokenPurchaseIndex;
  Ref<qorv::Currency> m_tokenCurrency;
  ITokenResourceObject* m_resourceObject;
};

}  // namespace qorv
