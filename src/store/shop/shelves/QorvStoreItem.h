// An item that the shop can display and sell: a catalog item, a token, or a slot of the dust store.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Object.h"
#include "foundation/text/Decimal.h"
#include "foundation/time/DateTime.h"
#include "store/catalog/Item.h"

namespace qorv {

class IItemDisplayProvider;

class QorvStoreItem : public Object {
  QORV_TYPE(QorvStoreItem, Object)
 public:
  // How the item is displayed.
  enum class ShopViewCategory : int32_t {
    None,
    Resource,
    Safe,
    Token,
    Bundle,
    DustStoreMeteor,
    DustStoreCrystal,
    Loading,
    Booster
  };

  std::string ToString() const override;
  virtual std::string Sku() const { return ""; }
  virtual std::string Title() const = 0;
  virtual std::string Description() const { return ""; }
  virtual Decimal Cost() const = 0;
  virtual Decimal SaleCost() const = 0;
  virtual bool IsOnSale() const = 0;
  Decimal ActualCost() const { return IsOnSale() ? SaleCost() : Cost(); }
  virtual int32_t Count() const { return 0; }  // number of products
  virtual TenderType Currency() const { return TenderType::Basic; }
  virtual std::string CurrencyName() const { return ""; }
  virtual Item::Availability Availability() const { return Item::Availability::Available; }
  virtual std::string Banner() const { return ""; }
  virtual ShopViewCategory GetViewCategory() const { return ShopViewCategory::None; }
  bool IsExpired() const;  // always false without an expiration
  virtual void RefreshItem() {}
  // Returns true if a card for a_other can also be used for this item. The shop creates new items at each update.
  virtual bool LooksLike(const QorvStoreItem& a_other) const { return this == &a_other; }
  virtual bool IsFake() const { return false; }       // shown as locked and without a price
  virtual std::string CostStr() const { return ""; }  // formatted by the device's store

  // Returns null if there is no creator for the product, or if it has no display data.
  static IItemDisplayProvider* GetProductItemDisplayProvider(const Product& a_product);

  bool IsInstabuy = false;  // needs no screen with details; not used by the shop
  bool IsBundle = false;
  std::optional<DateTime> m_expiration;  // UTC
};
QORV_ENUM(QorvStoreItem::ShopViewCategory)

}  // namespace qorv
