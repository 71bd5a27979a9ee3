#include "store/purchases/Purchasing.h"

#include <algorithm>

#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/Manager.h"
#include "store/purchases/NativeStore.h"
#include "store/purchases/Transaction.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Purchasing::State) {
  type.In<Purchasing>();
  QORV_MEMBERS(Purchasing::State, Validate, Store, ReceiptValidation, Finalize, Creation, Completed);
}
QORV_DESCRIBE_ENUM(Purchasing::Result) {
  type.In<Purchasing>();
  QORV_MEMBERS(Purchasing::Result, Success, Pending, Canceled, Failed);
}
QORV_DESCRIBE(Purchasing) {
  type.Namespace("Store");
}

Event<const Purchasing::Response&> Purchasing::PendingCallback;
Event<bool(Item&, bool, const Purchasing::PromptAnswer&)> Purchasing::PendingPrompt;
Event<const Product&> Purchasing::RefundEvent;
std::function<void()> Purchasing::OnPendingPurchasesFinished;

// --- Results ---

Purchasing::Response::Response(std::string a_sku) : Sku(std::move(a_sku)), Item(Catalog::Get().GetItem(Sku)) {}
Purchasing::Response::Response(Ref<qorv::Item> a_item) : Sku(a_item ? a_item->sku : ""), Item(std::move(a_item)) {}
Purchasing::Response::Response(Ref<qorv::Item> a_item, Purchasing::State a_state, int32_t a_code, std::string a_message)
    : Response(std::move(a_item)) {
  State = a_state;
  ResponseCode = a_code;
  ResponseMessage = std::move(a_message);
}
Purchasing::Response::Response(const Response&) = default;
Purchasing::Response& Purchasing::Response::operator=(const Response&) = default;
Purchasing::Response::~Response() = default;
std::string Purchasing::Response::ToString() const {
  return Fill("Response::ctor sku-{0} state-{1} resp-{2} rmsg-{3}", Sku, Value(State).ToText(), ResponseCode,
              ResponseMessage);
}

Purchasing::Result Purchasing::EvaluatePurchase(const Response& a_response) {
  constexpr int32_t c_refusedReceipt = 1102;
  const int32_t code = a_response.ResponseCode;
  if (code == 0) return Result::Success;
  // The device's store will list the purchase again.
  if (a_response.State == State::ReceiptValidation && code != c_refusedReceipt) return Result::Pending;
  if (code == 1) return Result::Pending;
  return code == 2 ? Result::Canceled : Result::Failed;
}

// --- Queue ---

Purchasing::Purchasing() = default;
Purchasing::~Purchasing() = default;

void Purchasing::Purchase(const std::string& a_sku, const Callback& a_callback) {
  const Ref<Item> item(Catalog::Get().GetItem(a_sku));
  if (!item) {
    Response response(a_sku);
    response.ResponseCode = 1;
    response.ResponseMessage = "Item does not exist";
    a_callback(response);
    return;
  }
  Instance()->StartPurchase(item, a_callback);
}

void Purchasing::StartPurchase(const Ref<Item>& a_item, const Callback& a_callback) {
  const Item::Availability availability = a_item->availability();
  const auto refuse = [&](const std::string& a_reason) {
    if (a_callback) a_callback(Response(a_item, State::Validate, RESPONSE_CODE_TIMEOUT, a_reason));
  };
  // The player would also pay for a booster that no event can use now.
  if (availability == Item::Availability::Available &&
      !std::ranges::all_of(a_item->products, &Creator::CanCreateProduct, &Product::itemId)) {
    refuse(LocalizationText("Store", "NoEvent").Text());
  } else if (availability == Item::Availability::NotAvailable) {
    refuse("Item is not available, may not be configured in vendor or has no more purchases allowed");
  } else if (availability == Item::Availability::Pending && a_item->pendingReceipt) {
    QueueTransaction(New<PendingTransaction>(a_item, a_item->pendingReceipt, true, a_callback));
  } else if (a_item->currency == TenderType::Real) {
    QueueTransaction(New<RealTransaction>(a_item, a_callback));
  } else {
    QueueTransaction(New<GameTransaction>(a_item, a_callback));
  }
}

void Purchasing::QueueTransaction(Ref<Transaction> a_transaction) {
  m_pendingTransactions.push_back(a_transaction);
  if (m_pendingTransactions.size() == 1) a_transaction->Start();
}

void Purchasing::PurchaseFinished(Transaction* a_transaction) {
  if (a_transaction && !m_pendingTransactions.empty()) m_pendingTransactions.erase(m_pendingTransactions.begin());
  if (m_pendingTransactions.empty()) return;
  const Ref<Transaction> next = m_pendingTransactions.front();
  next->Start();
}

int32_t Purchasing::RealTransactionCount() {
  return HasInstance() ? static_cast<int32_t>(std::ranges::count_if(
                             Instance()->m_pendingTransactions,
                             [](const Ref<Transaction>& a) { return As<RealTransaction>(a) != nullptr; }))
                       : 0;
}

bool Purchasing::IsUnderWay(const std::string& a_receiptToken) const {
  return std::ranges::any_of(m_pendingTransactions, [&](const Ref<Transaction>& a_transaction) {
    const IReceipt* receipt = a_transaction->Receipt();
    return receipt && receipt->ReceiptToken() == a_receiptToken;
  });
}
bool Purchasing::HasReference(const std::string& a_transRefNum) const {
  return std::ranges::any_of(m_pendingTransactions, [&](const Ref<Transaction>& a_transaction) {
    return a_transaction->TransRefNumber() == a_transRefNum;
  });
}

bool Purchasing::IsUnverified(const std::string& a_sku) const {
  return std::ranges::any_of(m_pendingTransactions, [&](const Ref<Transaction>& a_transaction) {
    const IReceipt* receipt = a_transaction->Receipt();
    return receipt && receipt->Sku() == a_sku && a_transaction->TransRefNumber().empty() && !receipt->IsCanceled() &&
           !receipt->PromptToAcceptPending();
  });
}

// --- Interrupted purchases ---

void Purchasing::GetPendingPurchases(const std::function<void()>& a_onComplete) {
  if (a_onComplete) {
    OnPendingPurchasesFinished = [earlier = OnPendingPurchasesFinished, a_onComplete] {
      if (earlier) earlier();
      a_onComplete();
    };
  }
  if (!Store::Manager::IsOpen()) {
    NotifyPendingPurchasesComplete();
  } else {
    Store::NativeStore::GetPendingPurchases(&Purchasing::HandlePendingPurchases);
  }
}

void Purchasing::NotifyPendingPurchasesComplete() {
  if (const auto finished = std::exchange(OnPendingPurchasesFinished, nullptr)) finished();
}

void Purchasing::HandlePendingPurchases(int32_t a_response, const Ref<IReceipt>& a_receipt) {
  Purchasing* purchasing = Instance();
  if (a_response != 0 || !purchasing || !Store::Manager::IsOpen()) return;
  if (!a_receipt) {
    NotifyPendingPurchasesComplete();
    return;
  }
  Ref<Item> item(Catalog::Get().GetItem(a_receipt->Sku()));
  if (!item) item = TransactionReceiptDB::Get().GetBought(a_receipt->Sku());
  if (!item || purchasing->IsUnderWay(a_receipt->ReceiptToken())) return;
  const auto callback = [subscribed = PendingCallback](const Response& a_result) { subscribed.Raise(a_result); };
  purchasing->QueueTransaction(New<PendingTransaction>(item, a_receipt, false, callback));
}

}  // namespace qorv
