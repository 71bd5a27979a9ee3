// What the shop can show and sell: an item of the catalog, a token, or a slot of the dust store.
#pragma once

#include <string>

#include "foundation/Object.h"
#include "foundation/text/Decimal.h"

namespace qorv {

class QorvStoreItem : public Object {
  QORV_TYPE(QorvStoreItem, Object)
 public:
  virtual std::string Title() const = 0;
  virtual Decimal Cost() const = 0;
  virtual Decimal SaleCost() const = 0;
  virtual bool IsOnSale() const = 0;
  Decimal ActualCost() const { return IsOnSale() ? SaleCost() : Cost(); }
};

}  // namespace qorv
