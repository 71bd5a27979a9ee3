// A single purchase, which consists of several steps. Purchasing runs one transaction at a time.
#pragma once

#include <optional>
#include <string>

#include "engine/routines/Routine.h"
#include "store/purchases/IReceipt.h"
#include "store/purchases/ITransactionState.h"
#include "store/purchases/Purchasing.h"
#include "store/purchases/TransactionReceiptDB.h"

namespace qorv {

class Transaction : public Object {
  QORV_TYPE(Transaction, Object)
 public:
  using State = Purchasing::State;

  ~Transaction() override;
  void Start();

  // Returns the receipt of the device's store. Returns null before the payment and for purchases with game currency.
  virtual const IReceipt* Receipt() const { return nullptr; }
  virtual std::string TransRefNumber() const { return ""; }

 protected:
  Transaction(Ref<Item> a_item, Purchasing::Callback a_callback);

  virtual void LogStateError(const Purchasing::Response& a_response, bool a_timeout);
  virtual Ref<ITransactionState> GetState(State a_state) = 0;  // null: skip this state
  virtual void FinishState(State /*a_state*/) {}  // called after each state that has not timed out, even if it failed
  // If true, a failure of this state does not end the purchase.
  virtual bool IsFailureIgnored(State /*a_state*/) const { return false; }
  virtual void AllStatesFinished() {}  // called at the end, even if the purchase failed

  Ref<Item> m_itemToPurchase;
  Ref<ITransactionState> m_stateFn;
  std::optional<Purchasing::Response> Result;
  Purchasing::Callback Callback;

 private:
  static Routine ExecuteTransaction(Ref<Transaction> a_self);
  void Begin(State a_state);
  void End(State a_state, bool a_hasTimedOut);
  void SetError(State a_state, int32_t a_code, const std::string& a_message, bool a_hasTimedOut);
};

// A purchase with game currency.
class GameTransaction final : public Transaction {
  QORV_TYPE(GameTransaction, Transaction)
 public:
  GameTransaction(Ref<Item> a_item, Purchasing::Callback a_callback)
      : Transaction(std::move(a_item), std::move(a_callback)) {}

 protected:
  Ref<ITransactionState> GetState(State a_state) override;
  void AllStatesFinished() override;
};

// Base class for purchases in the device's store. Records the progress in TransactionReceiptDB.
class StoreTransaction : public Transaction {
  QORV_TYPE(StoreTransaction, Transaction)
 public:
  const IReceipt* Receipt() const override { return m_receipt.Get(); }
  std::string TransRefNumber() const override { return m_transRefNumber; }

 protected:
  using Transaction::Transaction;
  void LogStateError(const Purchasing::Response& a_response, bool a_timeout) override;
  void FinishState(State a_state) override;
  bool IsFailureIgnored(State a_state) const override;
  void AllStatesFinished() override;
  bool IsCanceled() const { return m_receipt && m_receipt->IsCanceled(); }

  Ref<IReceipt> m_receipt;
  std::string m_transRefNumber;  // reference from the order service; empty until the receipt is verified
  std::string m_payer;           // the account that was used to verify the receipt

 private:
  virtual bool IsPending() const = 0;
};

class RealTransaction final : public StoreTransaction {
  QORV_TYPE(RealTransaction, StoreTransaction)
 public:
  RealTransaction(Ref<Item> a_item, Purchasing::Callback a_callback)
      : StoreTransaction(std::move(a_item), std::move(a_callback)) {}

 protected:
  Ref<ITransactionState> GetState(State a_state) override;
  void FinishState(State a_state) override;

 private:
  bool IsPending() const override { return false; }

  int32_t m_account = 0;  // number of the account that pays, see Account::Number
};

// Resumes a purchase that the device's store still lists, at the step where it was interrupted.
class PendingTransaction final : public StoreTransaction {
  QORV_TYPE(PendingTransaction, StoreTransaction)
 public:
  // a_explicitRequest: the player has requested it.
  PendingTransaction(Ref<Item> a_item, Ref<IReceipt> a_receipt, bool a_explicitRequest,
                     Purchasing::Callback a_callback);

 protected:
  Ref<ITransactionState> GetState(State a_state) override;

 private:
  bool IsPending() const override { return true; }

  const bool m_explicitRequest;
  std::optional<TransactionReceiptDB::Entry> m_transactionData;
};

}  // namespace qorv
