// What the shop can show and sell: an item of the catalog, a token, or a slot of the dust store.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Object.h"
#include "foundation/text/Decimal.h"
#include "store/catalog/Item.h"

namespace qorv {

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

  virtual std::string Title() const = 0;
  virtual Decimal Cost() const = 0;
  virtual Decimal SaleCost() const = 0;
  virtual bool IsOnSale() const = 0;
  Decimal ActualCost() const { return IsOnSale() ? SaleCost() : Cost(); }
  virtual TenderType Currency() const { return TenderType::Basic; }
  virtual std::string CurrencyName() const { return ""; }
  virtual std::string CostStr() const { return ""; }  // as the device's store writes it
  virtual Item::Availability Availability() const { return Item::Availability::Available; }
};
QORV_ENUM(QorvStoreItem::ShopViewCategory)

}  // namespace qorv
