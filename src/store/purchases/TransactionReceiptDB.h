// How far each purchase has come, for the next run of the program when this one ends in its middle. A purchase that
// has ended leaves nothing behind, but for goods that the game server still owes.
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
    std::string transRefNum;  // of the order service; empty until it has verified the receipt
    Purchasing::State transactionState = Purchasing::State::Validate;  // the last one that has succeeded
  };

  TransactionReceiptDB();

  void Add(const std::string& a_receiptId, const std::string& a_transRefNum, Purchasing::State a_state);
  void Update(const std::string& a_receiptId, const std::string& a_transRefNum, Purchasing::State a_state);
  std::optional<Entry> GetTransactionData(const std::string& a_receiptId);
  void Remove(const std::string& a_receiptId);

  // Products by their creators, whose names hold no comma.
  bool HasCreatedItem(const std::string& a_transRefNum, const std::string& a_productId);
  void CreatedItem(const std::string& a_transRefNum, const std::string& a_productId);

  // The same product of a purchase is owed once, to the account that is signed in.
  void Owe(const OwedProduct& a_product);
  // All of its products, or none, if the program ends meanwhile.
  void Owe(const Item& a_item, const std::string& a_transRefNum, const std::string& a_account);
  void Settle(const std::string& a_transRefNum, const std::string& a_product);
  std::vector<OwedProduct> GetOwed();
  bool IsOwed(const std::string& a_transRefNum, const std::string& a_product);
  bool IsOwedToAnother(const std::string& a_transRefNum);
  std::string GetCreditor(const std::string& a_transRefNum);  // whoever is signed in, when nothing of it is owed

  // An offer may end, and leave the catalog, before it is paid or delivered. By the SKU, the last one; may be none.
  void NoteBought(const Item& a_item);
  Ref<Item> GetBought(const std::string& a_sku);

  // References of purchases that the device's store does not know any more: nobody will go on with them.
  std::vector<std::string> GetConsumed();
  void Forget(const std::string& a_transRefNum);

 private:
  std::optional<std::string> GetCreationData(const std::string& a_transRefNum);  // the products, with commas
  void NoteOwed(const OwedProduct& a_product, const std::string& a_account);
  void SaveCopy();

  Database m_database;
};

}  // namespace qorv
