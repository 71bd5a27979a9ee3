// Tokens of a unit or tower in the shop. The price increases with each purchase on the same day.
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
  // a_slot: index in the player's list of daily offers. a_tokens: the unit or tower; must outlive this object.
  QorvTokenStoreItem(int32_t a_slot, Ref<qorv::Currency> a_currency, ITokenResourceObject* a_tokens,
                     const DateTime& a_resetTime);
  ~QorvTokenStoreItem() override;

  ITokenResourceObject* ResourceObject() const { return m_resourceObject; }  // may be null
  bool AtMaxCapacity() const;  // true if the player cannot use more tokens than he has and is buying

  bool Buy(Callback a_callback, int32_t a_quantity);  // returns false if a purchase of the item is already running
  void RefreshDisplayCost() override;                 // shows the price after all pending purchases
  void UpdateHudWithPendingResourceChange() const;    // shows the balance after all pending purchases

  std::string Sku() const override;
  std::string Title() const override;
  std::string Description() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::Token; }
  int32_t Count() const override { return m_resourceObject ? 1 : 0; }
  std::string CurrencyName() const override;
  Item::Availability Availability() const override;

  int32_t PendingPurchaseCount = 0;  // taps that the server has not confirmed yet
  mutable bool m_atMax = false;      // without the pending purchases; never reset to false

 private:
  TokenPurchaseData* Slot() const;  // the player's data for this slot; null if the tokens are not offered today
  int32_t PriceOfNext(int32_t a_quantity) const;
  bool HasMaxTokens(int32_t a_ordered) const;
  Ref<LootTableRewards> Take(const Reply& a_reply, int32_t a_quantity, PurchaseInfo& a_info);

  int32_t m_tokenPurchaseIndex;
  Ref<qorv::Currency> m_tokenCurrency;
  ITokenResourceObject* m_resourceObject;
};

}  // namespace qorv
