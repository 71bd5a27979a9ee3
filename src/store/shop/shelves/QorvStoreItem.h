// What the shop can show and sell: an item of the catalog, a token, or a slot of the dust store.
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
  // How its entry is presented.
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
  virtual int32_t Count() const { return 0; }  // of products
  virtual TenderType Currency() const { return TenderType::Basic; }
  virtual std::string CurrencyName() const { return ""; }
  virtual Item::Availability Availability() const { return Item::Availability::Available; }
  virtual std::string Banner() const { return ""; }
  virtual ShopViewCategory GetViewCategory() const { return ShopViewCategory::None; }
  virtual void RefreshItem() {}
  // Shelves are filled with new items again and again: whether a card that shows this one would show the same.
  virtual bool LooksLike(const QorvStoreItem& a_other) const { return this == &a_other; }
  virtual bool IsFake() const { return false; }       // shown behind a lock, without a price
  virtual std::string CostStr() const { return ""; }  // as the device's store writes it

  // How the goods of a product are shown; none when nobody makes them, or shows them.
  static IItemDisplayProvider* GetProductItemDisplayProvider(const Product& a_product);

  bool IsInstabuy = false;  // with one tap, without a look at its details
  bool IsBundle = false;
  std::optional<DateTime> m_expiration;  // in UTC
};
QORV_ENUM(QorvStoreItem::ShopViewCategory)

}  // namespace qorv
