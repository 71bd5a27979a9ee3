#include "store/shop/purchases/QorvShopProcess.h"

#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "simulation/economy/currency/Currency.h"
#include "store/purchases/IReceipt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(QorvShopProcess) {}

static bool IsGameMoney(const Item* a_item) {
  const Currency* currency = a_item ? Exchange::GetCurrency(a_item->currencyType) : nullptr;
  return currency && currency->Tender() != TenderType::Real;
}

// Returns true if the player has paid and the order service will be asked about the receipt again. Purchases of another
// account that the player has declined do not count.
static bool IsBeingVerified(const Purchasing::Response& a_response) {
  const Ref<IReceipt> pending = a_response.Item ? a_response.Item->pendingReceipt : nullptr;
  const bool isDeclined = a_response.ResponseCode > 0 && pending && pending->PromptToAcceptPending();
  return a_response.State == Purchasing::State::ReceiptValidation && !isDeclined &&
         Purchasing::EvaluatePurchase(a_response) == Purchasing::Result::Pending;
}

// In the state Store, the response code comes from the device's store (see DesktopStore::Response) or from
// GameStoreState; in ReceiptValidation, from the order service.
QorvShopProcess::ErrorMessage QorvShopProcess::GetErrorMessage(const Purchasing::Response& a_response,
                                                               QorvStoreItem::ShopViewCategory /*a_shopCategory*/,
                                                               bool /*a_isPending*/) const {
  using enum Purchasing::State;
  const LocSettings& texts = LocSettings::Current();
  const int32_t code = a_response.ResponseCode;
  const auto args = New<MadlibBlock>();
  const auto withItem = [&](LocalizationText* a_text) {
    args->AddArg("ITEM", a_response.Item ? a_response.Item->title : "");
    return ErrorMessage{a_text, args};
  };
  if (a_response.State == Store) {
    const bool isUnpaid = code == 1 || code == 3 || code == 5;
    if (isUnpaid && IsGameMoney(a_response.Item.Get())) return {texts.PurchaseCouldNotVerifyFunds(), args};
    if (isUnpaid || code == -1008) return withItem(texts.PurchaseCanceled());
    if (code == 4) return withItem(texts.PurchasePendingMustComplete());
    // If the player has paid, the device's store will list the purchase later.
    if (code == Purchasing::RESPONSE_CODE_TIMEOUT) return withItem(texts.PurchaseTokenError());
  }
  if (a_response.State == Validate && code == -1) return withItem(texts.PurchaseStoreOffline());
  if (a_response.State == ReceiptValidation && (code == 1103 || code == 1126)) {
    return withItem(texts.PurchasePendingWait());
  }
  if (IsBeingVerified(a_response)) return withItem(texts.PurchaseReceiptVerification());
  args->AddArg("STATE", a_response.State);
  args->AddArg("CODE", code);
  args->AddArg("MSG", a_response.ResponseMessage);
  return withItem(texts.PurchaseGenericResult());
}

void QorvShopProcess::DisplayPurchaseError(const Purchasing::Response& a_response, std::function<void()> a_onClosed,
                                           QorvStoreItem::ShopViewCategory a_shopCategory, bool a_isPending) {
  ShowError(GetErrorMessage(a_response, a_shopCategory, a_isPending), a_onClosed);
}

void QorvShopProcess::ShowError(const ErrorMessage& a_message, const std::function<void()>& a_onClosed) {
  auto* box = QorvPlatformMessageBox::QorvOK(nullptr, a_message.text, a_onClosed, nullptr, a_message.args);
  if (box) {
    box->SetStaysUntilAnswered(true);
  } else if (a_onClosed) {
    a_onClosed();
  }
}

}  // namespace qorv
