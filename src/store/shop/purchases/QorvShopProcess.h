// A purchase in the shop, or the display of what it brought. They wait in one queue and run one after another.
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
  // Takes in the process that waits right behind this one, which then never runs. False: it runs by itself.
  virtual bool CombineWith(QorvShopProcess& a_next) = 0;
  // Calls a_displayFinished once, whatever happens, and maybe before it returns.
  virtual void StartProcess(QorvShopProcessQueue& a_queue, std::function<void()> a_displayFinished) = 0;
  // Of a process that waits: true when it has undone what it had prepared, false when it must run all the same.
  virtual bool TryCancel() = 0;

 protected:
  struct ErrorMessage {
    Ref<LocalizationText> text;
    Ref<MadlibBlock> args;
  };
  virtual ErrorMessage GetErrorMessage(const Purchasing::Response& a_response,
                                       QorvStoreItem::ShopViewCategory a_shopCategory, bool a_isPending) const;
  // Tells the player why a purchase failed; a_onClosed is called once he has read it.
  void DisplayPurchaseError(const Purchasing::Response& a_response, std::function<void()> a_onClosed,
                            QorvStoreItem::ShopViewCategory a_shopCategory, bool a_isPending);
  static void ShowError(const ErrorMessage& a_message, const std::function<void()>& a_onClosed);
};

}  // namespace qorv
