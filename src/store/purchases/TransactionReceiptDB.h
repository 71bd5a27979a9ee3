// Records the progress of each purchase on the device, so that it can be resumed if the program ends too early. The
// records of a finished purchase are deleted, except for goods that the game server still owes.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/files/Database.h"
#include "platform/instances/Singleton.h"
#include "store/purchases/OwedProduct.h"
#include "store/purchases/Purchasing.h"

namespace qorv {

class TransactionReceiptDB final : public Singleton<TransactionReceiptDB> {
  QORV_TYPE(TransactionReceiptDB, Singleton<TransactionReceiptDB>)
 public:
  struct Entry {
    std::string receiptID;
    std::string transRefNum;  // reference from the order service; empty until the receipt is verified
    Purchasing::State transactionState = Purchasing::State::Validate;  // the last successful state
  };

  TransactionReceiptDB();

  void Add(const std::string& a_receiptId, const std::string& a_transRefNum, Purchasing::State a_state);
  void Update(const std::string& a_receiptId, const std::string& a_transRefNum, Purchasing::State a_state);
  std::optional<Entry> GetTransactionData(const std::string& a_receiptId);
  void Remove(const std::string& a_receiptId);

  // a_productId is the name of a creator. It must not contain a comma.
  bool HasCreatedItem(const std::string& a_transRefNum, const std::string& a_productId);
  void CreatedItem(const std::string& a_transRefNum, const std::string& a_productId);

  // Records goods as owed to the account that is signed in. If the product of the purchase is already recorded,
  // replaces the record.
  void AddOwed(const OwedProduct& a_product);
  // Records all products of an item in one database transaction.
  void AddOwed(const Item& a_item, const std::string& a_transRefNum, const std::string& a_account);
  void RemoveOwed(const std::string& a_transRefNum, const std::string& a_product);
  std::vector<OwedProduct> GetOwed();
  bool IsOwed(const std::string& a_transRefNum, const std::string& a_product);
  bool IsOwedToAnother(const std::string& a_transRefNum);
  // Returns the account to which goods of this purchase are owed, or the account that is signed in if there are none.
  std::string GetOwedAccount(const std::string& a_transRefNum);

  // Stores a copy of an item, because an offer may be removed from the catalog before it is paid or delivered.
  // GetBought returns the last copy for the SKU, or null.
  void NoteBought(const Item& a_item);
  Ref<Item> GetBought(const std::string& a_sku);
  // The same for purchases that the device's store has not finished yet. Their goods must not change with the catalog.
  void NoteUnfinished(const Item& a_item);
  Ref<Item> GetUnfinished(const std::string& a_sku);
  void ForgetUnfinished(const std::string& a_sku);

  // Returns the references of purchases that the device's store no longer lists, so that they cannot be resumed.
  std::vector<std::string> GetConsumed();
  void Forget(const std::string& a_transRefNum);

 private:
  // Only logs errors, so that a purchase that the player has paid continues, for example on a full disk.
  template <class... Values>
  void TryToExecute(Sql a_sql, const Values&... a_values);
  std::optional<std::string> GetCreationData(const std::string& a_transRefNum);  // comma-separated list of products
  void InsertOwed(const OwedProduct& a_product, const std::string& a_account);
  void SaveCopy();

  Database m_database;
};

}  // namespace qorv
