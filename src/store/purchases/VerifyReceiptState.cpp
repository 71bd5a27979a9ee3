#include "store/purchases/VerifyReceiptState.h"

#include "engine/net/Url.h"
#include "engine/net/WebForm.h"
#include "net/ClientConfig.h"
#include "net/QVWWW.h"
#include "services/login/LoginIDs.h"
#include "simulation/ports/AnalyticsPort.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/NativeStore.h"
#include "store/purchases/TransactionReceiptDB.h"

namespace qorv {

// --- OrderService ---

std::string OrderService::Url(const char* a_method) {
  const std::string supportId = LoginIDs::SupportID();
  return ClientConfig::Get().GetVeskarURL("OrderService") + a_method +
         (supportId.empty() ? "" : "?supportId=" + EscapeUrl(supportId));
}

WebForm OrderService::Form(const IReceipt& a_receipt, const std::string& a_payer) {
  WebForm form;
  form.Add("cid", a_payer);
  form.Add("price", a_receipt.Price.ToText());
  form.Add("currencyCode", a_receipt.CurrencyCode);
  return form;
}

std::string OrderService::Unreadable(const std::string& a_reply) {
  return "Failed to parse response (" + QVWWW::Request::WithoutTokens(a_reply) + ")";
}

static std::string WebError(const QVWWW::Request& a_request) {
  return "WWW error: " + Value(a_request.Status()).ToText();
}

static void MakeAvailable(Item& a_item) {
  a_item.SetAvailability(Item::Availability::Available);
  a_item.pendingReceipt = nullptr;
}

// --- VerifyReceiptState and VerifyPendingReceiptState ---

void VerifyReceiptState::Execute() {
  Begin();
  Run(VerifyReceipt(), "StoreTransactionVerifyReceipt");
}

Routine VerifyReceiptState::AskServiceCR(Ref<VerifyReceiptState> a_self) {
  VerifyReceiptState& self = *a_self;
  if (!self.m_receipt) {
    self.m_resultMsg = "No receipt to verify!";
    self.m_isComplete = true;
    co_return;
  }
  self.m_payer = LoginIDs::CID();
  WebForm form = OrderService::Form(*self.m_receipt, self.m_payer);
  form.Add("ignoreSupportId", "true");
  self.m_receipt->PopulateFormData(form);
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(OrderService::Url("verifyPurchase2"), self.m_payer, std::move(form));
  co_await request;
  if (request->Status() != QVWWW::Status::Success) {
    self.m_resultMsg = WebError(*request);
  } else {
    const Json& reply = request->json();
    const std::optional<int32_t> status = reply["status"].AsInt();
    const std::string reference = reply["transRefNum"].AsText().value_or("");
    if (!status || (*status == 0 && reference.empty())) {
      self.m_result = 1;
      self.m_resultMsg = OrderService::Unreadable(request->text());
    } else if (*status == 0) {
      self.m_result = 0;
      self.m_transactionReferenceNumber = reference;
    } else {
      self.m_result = *status;
      self.m_resultMsg = reply["statusMessage"].AsText().value_or("");
    }
  }
  self.m_isComplete = true;
}

Routine VerifyPendingReceiptState::VerifyPendingCR(Ref<VerifyPendingReceiptState> a_self) {
  VerifyPendingReceiptState& self = *a_self;
  if (self.m_receipt && self.m_receipt->PromptToAcceptPending()) {
    self.AskPlayer();
    co_return;
  }
  co_await Done(self.Run(AskServiceCR(a_self), "StoreTransactionVerifyReceiptPending"));
  if (self.m_result != OrderService::c_pendingReceipt) co_return;
  self.m_finalizing = true;
  Store::NativeStore::FinalizePurchase(self.m_receipt->ReceiptToken(), [a_self](int32_t a_response) {
    a_self->m_finalizing = false;
    if (a_response != 0) return;
    a_self->m_result = 1;
    a_self->m_resultMsg = "Pending transaction finalized due to Veskar pending receipt.";
    if (Item* item = Catalog::Get().GetItem(a_self->m_receipt->Sku())) MakeAvailable(*item);
  });
  co_await While([&] { return self.m_finalizing; });
}

void VerifyPendingReceiptState::Decline(int32_t a_code, const char* a_message) {
  m_result = a_code;
  m_resultMsg = a_message;
  m_isComplete = true;
}

void VerifyPendingReceiptState::AskPlayer() {
  constexpr int32_t c_declined = 2;
  const Ref<Item> item(Catalog::Get().GetItem(m_receipt->Sku()));
  if (!item) {
    Decline(c_declined, "Autodeclined pending transaction due to missing item.");
  } else if (!Purchasing::PendingPrompt.Has()) {
    Decline(c_declined, "Autodeclined pending transaction due to no pending prompt handler.");
  } else {
    const Ref<VerifyPendingReceiptState> self(this);
    const bool isTaken = Purchasing::PendingPrompt.Raise(*item, m_explicitRequest, [self](bool a_accept) {
      self->Guard([&] { self->PendingPromptResponse(a_accept); });
    });
    if (!isTaken) Decline(c_declined, "Autodeclined pending transaction due to game specific reason.");
  }
}

void VerifyPendingReceiptState::PendingPromptResponse(bool a_accept) {
  if (!a_accept) {
    Decline(1, "Pending transaction prompt declined by user.");
    return;
  }
  TransactionReceiptDB::Get().Add(m_receipt->ReceiptToken(), "", Purchasing::State::Store);
  Run(AskServiceCR(this), "StoreTransactionVerifyReceiptPendingAccept");
}

// --- FinalizeAppStoreState ---

void FinalizeAppStoreState::Execute() {
  Begin();
  Run(FulfillOrderCR(this), "FulfillOrder");
}

void FinalizeAppStoreState::LogEnd() const {
  AnalyticsPort::Get().LogEvent("NATIVESTOREPURCHASEEND",
                                {m_receipt ? m_receipt->Sku() : "", std::to_string(m_result), m_resultMsg,
                                 m_transactionReferenceNumber, m_explicitRequest ? "1" : "0", m_retry ? "1" : "0"});
}

// The state is complete when the device's store has responded. It does not wait for the order service.
void FinalizeAppStoreState::OrderFilled(int32_t a_response) {
  m_result = m_receipt->IsCanceled() ? 1 : a_response;
  m_isComplete = true;
  LogEnd();
}

Routine FinalizeAppStoreState::FulfillOrderCR(Ref<FinalizeAppStoreState> a_self) {
  FinalizeAppStoreState& self = *a_self;
  if (!self.m_receipt) {
    self.m_resultMsg = "NULL Receipt";
    self.m_isComplete = true;
    self.LogEnd();
    co_return;
  }
  const IReceipt& receipt = *self.m_receipt;
  Store::NativeStore::FinalizePurchase(receipt.ReceiptToken(),
                                       [a_self](int32_t a_response) { a_self->OrderFilled(a_response); });
  const Ref<Item> item(Catalog::Get().GetItem(receipt.Sku()));
  if (item) {
    if (item->offer && item->purchasable > 0) --item->purchasable;
    MakeAvailable(*item);
  }
  if (receipt.IsCanceled()) co_return;

  // The request is canceled if another account signs in.
  WebForm form = OrderService::Form(receipt, self.m_payer);
  form.Add("transRefNum", self.m_transactionReferenceNumber);
  form.Add("ignoreSupportId", "true");
  if (item && !item->publicRelId.empty()) form.Add("publicRelId", item->publicRelId);
  receipt.PopulateFormData(form);
  const Ref<QVWWW::Request> request =
      QVWWW::RequestContentsWithTransaction(OrderService::Url("fulfillOrderV2"), self.m_payer, std::move(form));
  co_await request;
  if (request->Status() != QVWWW::Status::Success) co_return;
  const Json& reply = request->json();
  if (!reply.IsObject()) {
    self.m_resultMsg = "FulfillOrder - " + OrderService::Unreadable(request->text());
  } else if (reply["status"].AsInt() != 0) {
    self.m_resultMsg = reply["statusMessage"].AsText().value_or("");
  }
}

}  // namespace qorv
