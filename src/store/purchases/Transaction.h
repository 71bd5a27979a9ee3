// A purchase on its way through its steps. They wait in the queue of Purchasing, and run one at a time.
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

  // What the device's store knows of it; none for others, and before it was bought.
  virtual const IReceipt* Receipt() const { return nullptr; }
  virtual std::string TransRefNumber() const { return ""; }

 protected:
  Transaction(Ref<Item> a_item, Purchasing::Callback a_callback);

  virtual void LogStateError(const Purchasing::Response& a_response, bool a_timeout);
  virtual Ref<ITransactionState> GetState(State a_state) = 0;            // none: it is passed over
  virtual void FinishState(State /*a_state*/) {}                         // in time, successful or not
  virtual bool GoesOnWithout(State /*a_state*/) const { return false; }  // although it failed
  virtual void AllStatesFinished() {}                                    // whatever came of it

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

// With a currency of the game.
class GameTransaction final : public Transaction {
  QORV_TYPE(GameTransaction, Transaction)
 public:
  GameTransaction(Ref<Item> a_item, Purchasing::Callback a_callback)
      : Transaction(std::move(a_item), std::move(a_callback)) {}

 protected:
  Ref<ITransactionState> GetState(State a_state) override;
  void AllStatesFinished() override;
};

// What both purchases in the device's store have in common: they are journaled.
class StoreTransaction : public Transaction {
  QORV_TYPE(StoreTransaction, Transaction)
 public:
  const IReceipt* Receipt() const override { return m_receipt.Get(); }
  std::string TransRefNumber() const override { return m_transRefNumber; }

 protected:
  using Transaction::Transaction;
  void LogStateError(const Purchasing::Response& a_response, bool a_timeout) override;
  void FinishState(State a_state) override;
  bool GoesOnWithout(State a_state) const override;
  void AllStatesFinished() override;
  bool IsCanceled() const { return m_receipt && m_receipt->IsCanceled(); }

  Ref<IReceipt> m_receipt;
  std::string m_transRefNumber;  // of the order service; empty until it has verified the receipt
  std::string m_payer;           // the account that has sent the receipt there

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

  int32_t m_account = 0;  // that pays
};

// Goes on with what the device's store still lists, from where it was interrupted.
class PendingTransaction final : public StoreTransaction {
  QORV_TYPE(PendingTransaction, StoreTransaction)
 public:
  // a_explicitRequest: the player has asked for it.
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
