// A purchase as reported by the device's store.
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
  // Identifies the purchase in the device's store and in the transaction journal.
  virtual std::string ReceiptToken() const = 0;
  virtual bool IsCanceled() const = 0;
  // True if the purchase was made by another account on this device. The player is then asked before it is accepted.
  virtual bool PromptToAcceptPending() const = 0;
  // Adds the data that the order service needs. It depends on the store.
  virtual void PopulateFormData(WebForm& a_form) const = 0;

  // Copied from the catalog.
  Decimal Price;
  std::string CurrencyCode;
};

}  // namespace qorv
