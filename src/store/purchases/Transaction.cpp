#include "store/purchases/Transaction.h"

#include <algorithm>

#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "net/Account.h"
#include "platform/tasks/Runnable.h"
#include "simulation/ports/AnalyticsPort.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/PurchaseStates.h"
#include "store/purchases/VerifyReceiptState.h"

namespace qorv {

QORV_DESCRIBE(Transaction) {
  type.In<Purchasing>();
}
QORV_DESCRIBE(GameTransaction) {
  type.In<Purchasing>();
}
QORV_DESCRIBE(StoreTransaction) {
  type.In<Purchasing>();
}
QORV_DESCRIBE(RealTransaction) {
  type.In<Purchasing>();
}
QORV_DESCRIBE(PendingTransaction) {
  type.In<Purchasing>();
}

static std::string NameOf(Purchasing::State a_state) {
  return Value(a_state).ToText();
}

// --- Transaction ---

Transaction::Transaction(Ref<Item> a_item, Purchasing::Callback a_callback)
    : m_itemToPurchase(std::move(a_item)), Callback(std::move(a_callback)) {}
Transaction::~Transaction() = default;

void Transaction::Start() {
  Runnable::Run(ExecuteTransaction(this), "StoreTransaction");
}

Routine Transaction::ExecuteTransaction(Ref<Transaction> a_self) {
  constexpr double c_longestWait = 90;
  constexpr double c_longestFrame = 1;
  Transaction& self = *a_self;
  self.Result.reset();
  for (State state = State::Validate; state <= State::Completed && !self.Result;
       state = State(static_cast<int32_t>(state) + 1)) {
    self.Begin(state);
    if (!self.m_stateFn) continue;
    bool hasTimedOut = false;
    double waited = 0;
    while (!hasTimedOut && !self.m_stateFn->IsComplete()) {
      const double before = Clock::Real();
      co_await NextFrame();
      // Only count the time while the state may time out. Limit the time per frame, because phones pause the program
      // during the payment.
      const double passed = std::min(Clock::Real() - before, c_longestFrame);
      waited = self.m_stateFn->MayTimeout() ? waited + passed : 0;
      hasTimedOut = waited > c_longestWait;
    }
    self.End(state, hasTimedOut);
  }
  Guarded(a_self.Get(), "ending a purchase", [&] { self.AllStatesFinished(); });
  if (!self.Result) self.Result.emplace(self.m_itemToPurchase, State::Completed, 0, "");
  if (self.Callback) Guarded(a_self.Get(), "the callback of a purchase", [&] { self.Callback(*self.Result); });
  if (Purchasing* purchasing = Purchasing::Instance()) purchasing->PurchaseFinished(&self);
}

// If an exception is thrown, the state fails.
void Transaction::Begin(State a_state) {
  m_stateFn = nullptr;
  try {
    m_stateFn = GetState(a_state);
    if (m_stateFn) m_stateFn->Execute();
  } catch (const std::exception& error) {
    if (m_stateFn) {
      m_stateFn->Fail(error.what());
    } else {
      SetError(a_state, -1, error.what(), false);
    }
  }
}

void Transaction::End(State a_state, bool a_hasTimedOut) {
  if (a_hasTimedOut) {
    SetError(a_state, Purchasing::RESPONSE_CODE_TIMEOUT, "Timeout", true);
    return;
  }
  try {
    FinishState(a_state);
  } catch (const std::exception& error) {
    const int32_t code = m_stateFn->ResponseCode();
    SetError(a_state, code == 0 ? -1 : code, error.what(), false);
    return;
  }
  if (!m_stateFn->IsSuccessful()) {
    SetError(a_state, m_stateFn->ResponseCode(), m_stateFn->ResponseMessage(), false);
  }
}

void Transaction::SetError(State a_state, int32_t a_code, const std::string& a_message, bool a_hasTimedOut) {
  Result.emplace(m_itemToPurchase, a_state, a_code, a_message);
  LogStateError(*Result, a_hasTimedOut);
  if (IsFailureIgnored(a_state)) Result.reset();
}

void Transaction::LogStateError(const Purchasing::Response& a_response, bool a_timeout) {
  const std::string state = NameOf(a_response.State);
  log::Final(Catalog::SubSys.Error() +
             (a_timeout ? "Timeout waiting for " + state + " to finish" : "State " + state + " was not successful"));
}

// --- GameTransaction ---

Ref<ITransactionState> GameTransaction::GetState(State a_state) {
  if (a_state == State::Store) return New<GameStoreState>(m_itemToPurchase);
  if (a_state == State::Creation) return New<CreateItemsState>(m_itemToPurchase, "");
  return nullptr;
}

void GameTransaction::AllStatesFinished() {
  if (Result && Result->State == State::Store) return;  // the player did not have enough money
  if (!m_itemToPurchase->offer || m_itemToPurchase->purchasable <= 0) return;
  --m_itemToPurchase->purchasable;
  Catalog::Get().RequestSave();
}

// --- StoreTransaction and RealTransaction ---

void StoreTransaction::LogStateError(const Purchasing::Response& a_response, bool a_timeout) {
  Transaction::LogStateError(a_response, a_timeout);
  if (a_response.State == State::Validate) return;
  AnalyticsPort::Get().LogEvent(
      "NATIVESTOREPURCHASEINTERRUPTED",
      {a_response.Sku, std::to_string(a_response.ResponseCode), a_response.ResponseMessage, NameOf(a_response.State),
       m_transRefNumber, a_timeout ? "1" : "0", IsPending() ? "1" : "0"});
}

void StoreTransaction::FinishState(State a_state) {
  if (a_state < State::ReceiptValidation || a_state > State::Creation || !m_receipt) return;
  const bool isSuccessful = m_stateFn->IsSuccessful();
  if (const auto* verification = dynamic_cast<const VerifyReceiptState*>(m_stateFn.Get())) {
    m_transRefNumber = verification->TransactionRefNumber();
    m_payer = verification->Payer();
    // The player has paid. Record the goods as owed now, because the device's store will soon remove the purchase from
    // its list.
    if (isSuccessful) TransactionReceiptDB::Get().AddOwed(*m_itemToPurchase, m_transRefNumber, m_payer);
  }
  TransactionReceiptDB::Get().Update(m_receipt->ReceiptToken(), m_transRefNumber,
                                     State(static_cast<int32_t>(a_state) - (isSuccessful ? 0 : 1)));
}

// If a purchase is paid and verified, create the goods even if the device's store cannot finish it yet. The store will
// list it again, but the order service knows that it is complete.
bool StoreTransaction::IsFailureIgnored(State a_state) const {
  return a_state == State::Finalize && m_receipt && !IsCanceled() && !m_transRefNumber.empty();
}

void StoreTransaction::AllStatesFinished() {
  if (!m_receipt) return;
  TransactionReceiptDB::Get().Remove(m_receipt->ReceiptToken());
  // If the transaction was not in the journal, Remove has not deleted the records of its created goods.
  if (!m_transRefNumber.empty()) {
    TransactionReceiptDB::Get().Forget(m_transRefNumber);
    TransactionReceiptDB::Get().ForgetUnfinished(m_itemToPurchase->sku);
  }
  if (m_itemToPurchase->offer) Catalog::Get().RequestSave();  // the number of possible purchases has changed
}

Ref<ITransactionState> RealTransaction::GetState(State a_state) {
  switch (a_state) {
    case State::Validate:
      return New<CheckServiceState>();
    case State::Store:
      m_account = Account::Number();
      return New<AppStoreState>(m_itemToPurchase);
    case State::ReceiptValidation:
      // The device's store will list the purchase again, including its buyer.
      if (Account::HasChangedSince(m_account)) throw std::runtime_error("Another account has signed in");
      return IsCanceled() ? nullptr : New<VerifyReceiptState>(m_receipt, "");
    case State::Finalize:
      return New<FinalizeAppStoreState>(m_receipt, m_transRefNumber, m_payer, false, true);
    case State::Creation:
      return IsCanceled() ? nullptr : New<CreateItemsState>(m_itemToPurchase, m_transRefNumber);
    default:
      return nullptr;
  }
}

void RealTransaction::FinishState(State a_state) {
  StoreTransaction::FinishState(a_state);
  const auto* purchase = dynamic_cast<const AppStoreState*>(m_stateFn.Get());
  if (!purchase || purchase->ResponseCode() != 0) return;
  m_receipt = purchase->Receipt;
  if (m_receipt) TransactionReceiptDB::Get().Add(m_receipt->ReceiptToken(), "", State::Store);
}

// --- PendingTransaction ---

PendingTransaction::PendingTransaction(Ref<Item> a_item, Ref<IReceipt> a_receipt, bool a_explicitRequest,
                                       Purchasing::Callback a_callback)
    : StoreTransaction(std::move(a_item), std::move(a_callback)),
      m_explicitRequest(a_explicitRequest),
      m_transactionData(TransactionReceiptDB::Get().GetTransactionData(a_receipt->ReceiptToken())) {
  if (m_transactionData) {
    m_transRefNumber = m_transactionData->transRefNum;
    m_payer = TransactionReceiptDB::Get().GetOwedAccount(m_transRefNumber);
  }
  // The catalog may have changed since the purchase.
  if (const Ref<Item> bought = TransactionReceiptDB::Get().GetUnfinished(m_itemToPurchase->sku)) {
    m_itemToPurchase = New<Item>(*m_itemToPurchase);
    m_itemToPurchase->products = bought->products;
  }
  m_receipt = std::move(a_receipt);
  m_receipt->Price = m_itemToPurchase->sale;
  m_receipt->CurrencyCode = m_itemToPurchase->currencyType;
}

Ref<ITransactionState> PendingTransaction::GetState(State a_state) {
  if (a_state == State::Validate) return New<CheckServiceState>();
  if (m_transactionData && m_transactionData->transactionState >= a_state) return nullptr;  // already completed
  switch (a_state) {
    case State::ReceiptValidation:
      return IsCanceled() ? nullptr : New<VerifyPendingReceiptState>(m_receipt, m_transRefNumber, m_explicitRequest);
    case State::Finalize:
      return New<FinalizeAppStoreState>(m_receipt, m_transRefNumber, m_payer, true, m_explicitRequest);
    case State::Creation:
      return IsCanceled() ? nullptr : New<CreateItemsState>(m_itemToPurchase, m_transRefNumber, true);
    default:
      return nullptr;
  }
}

}  // namespace qorv
