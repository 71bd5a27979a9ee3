/*
 * Registers the common base of the shop's purchase processes and defines the error methods that
 * its subclasses inherit. Both methods take the purchase response, the view category of the item
 * and a pending flag, and the one for display also takes a callback for closing.
 */
#include "store/shop/QorvShopProcess.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

QORV_DESCRIBE(QorvShopProcess) {}

QorvShopProcess::ErrorMessage QorvShopProcess::GetErrorMessage(const Purchasing::Response& /*a_response*/,
                                                               QorvStoreItem::ShopViewCategory /*a_shopCategory*/,
                                                               bool /*a_isPending*/) const {
  NotBuilt("QorvShopProcess::GetErrorMessage");
}

void QorvShopProcess::DisplayPurchaseError(const Purchasing::Response& /*a_response*/,
                                           std::function<void()> /*a_onClosed*/,
                                           QorvStoreItem::ShopViewCategory /*a_shopCategory*/, bool /*a_isPending*/) {
  NotBuilt("QorvShopProcess::DisplayPurchaseError");
}

}  // namespace qorv
