// A purchase as the device's store reports it.
#pragma once

#include <string>

#include "foundation/Ref.h"
#include "foundation/text/Decimal.h"

namespace qorv {

class WebForm;

class IReceipt : public Object {
  QORV_TYPE(IReceipt, Object)
 public:
  virtual std::string Sku() const = 0;
  // By which the device's store and the journal know the purchase.
  virtual std::string ReceiptToken() const = 0;
  virtual bool IsCanceled() const = 0;
  // Somebody else has bought it on this device: the player is asked before he gets it.
  virtual bool PromptToAcceptPending() const = 0;
  // What the order service has to know of it, which differs from store to store.
  virtual void PopulateFormData(WebForm& a_form) const = 0;

  // Set from the catalog.
  Decimal Price;
  std::string CurrencyCode;
};

}  // namespace qorv
