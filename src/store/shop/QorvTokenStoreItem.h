// Tokens of one unit or tower in the shop, at a price that grows with each purchase of the day.
#pragma once

#include <cstdint>

#include "store/shop/QorvStoreItem.h"

namespace qorv {

class ITokenResourceObject;

class QorvTokenStoreItem final : public QorvStoreItem {
  QORV_TYPE(QorvTokenStoreItem, QorvStoreItem)
 public:
  QorvTokenStoreItem() = default;
  // a_tokens: the unit or tower, which outlives the shop.
  QorvTokenStoreItem(ITokenResourceObject* a_tokens, Decimal a_cost) : m_resourceObject(a_tokens), m_cost(a_cost) {}

  ITokenResourceObject* ResourceObject() const { return m_resourceObject; }  // may be none
  bool AtMaxCapacity() const { return m_atMax; }                             // the player can use no more

  void RefreshDisplayCost() {}                  // after a tap or a purchase
  void UpdateHudWithPendingResourceChange() {}  // what was tapped counts as spent

  std::string Title() const override;
  ShopViewCategory GetViewCategory() const override { return ShopViewCategory::Token; }
  Decimal Cost() const override { return m_cost; }
  Decimal SaleCost() const override { return m_cost; }
  bool IsOnSale() const override { return false; }
  std::string CurrencyName() const override;
  Item::Availability Availability() const override;

  int32_t PendingPurchaseCount = 0;  // tapped, and not yet confirmed by the server
  bool m_atMax = false;

 private:
  ITokenResourceObject* m_resourceObject = nullptr;
  Decimal m_cost;
};

}  // namespace qorv
