// A purchase in the shop, or the display of purchased goods. QorvShopProcessQueue runs one process at a time.
#pragma once

#include <functional>

#include "foundation/Ref.h"
#include "store/purchases/Purchasing.h"
#include "store/shop/shelves/QorvStoreItem.h"

namespace qorv {

class LocalizationText;
class MadlibBlock;
class QorvShopProcessQueue;

class QorvShopProcess : public Object {
  QORV_TYPE(QorvShopProcess, Object)
 public:
  // Merges the next process in the queue into this one, so that it does not run separately. Returns false if this is
  // not possible.
  virtual bool CombineWith(QorvShopProcess& a_next) = 0;
  // Must call a_displayFinished exactly once, even after an error. May call it before returning.
  virtual void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) = 0;
  // Called for waiting processes, and for the running one when the shop is closed. Returns true if the process was
  // canceled, and false if it must run anyway.
  virtual bool TryCancel() = 0;

 protected:
  struct ErrorMessage {
    Ref<LocalizationText> text;
    Ref<MadlibBlock> args;
  };
  virtual ErrorMessage GetErrorMessage(const Purchasing::Response& a_response,
                                       QorvStoreItem::ShopViewCategory a_shopCategory, bool a_isPending) const;
  // Shows why a purchase failed. a_onClosed is called when the player has closed the message.
  void DisplayPurchaseError(const Purchasing::Response& a_response, std::function<void()> a_onClosed,
                            QorvStoreItem::ShopViewCategory a_shopCategory, bool a_isPending);
  static void ShowError(const ErrorMessage& a_message, const std::function<void()>& a_onClosed);
};

}  // namespace qorv
