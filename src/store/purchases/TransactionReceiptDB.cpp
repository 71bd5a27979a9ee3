#include "store/purchases/TransactionReceiptDB.h"

#include "foundation/types/Describe.h"
#include "platform/device/OS.h"

namespace qorv {

QORV_DESCRIBE(TransactionReceiptDB) {
  type.Namespace("Store");
}

TransactionReceiptDB::TransactionReceiptDB() : m_database(OS::GetStableFilesDirectory() + "/Transactions.db") {
  m_database.Execute("pragma journal_mode = wal");  // waits for the disk once in each step, not three times
  m_database.Execute(
      "create table if not exists transactions (receiptID text primary key, transRefNum text, transactionState "
      "integer)");
  m_database.Execute("create table if not exists creation_state (transRefNum text primary key, itemsCreated text)");
  m_database.Execute(
      "create table if not exists owed (transRefNum text, product text, quantity integer, sku text, mailKey text, "
      "primary key (transRefNum, product))");
}

void TransactionReceiptDB::Add(const std::string& a_receiptId, const std::string& a_transRefNum,
                               Purchasing::State a_state) {
  m_database.Execute("insert or replace into transactions values (?, ?, ?)", a_receiptId, a_transRefNum,
                     static_cast<int32_t>(a_state));
}

void TransactionReceiptDB::Update(const std::string& a_receiptId, const std::string& a_transRefNum,
                                  Purchasing::State a_state) {
  m_database.Execute("update transactions set transRefNum = ?, transactionState = ? where receiptID = ?", a_transRefNum,
                     static_cast<int32_t>(a_state), a_receiptId);
}

std::optional<TransactionReceiptDB::Entry> TransactionReceiptDB::GetTransactionData(const std::string& a_receiptId) {
  for (const DatabaseRow& row : m_database.Query("select * from transactions where receiptID = ?", a_receiptId)) {
    return Entry{a_receiptId, row.Text("transRefNum"), Purchasing::State(row.Whole("transactionState"))};
  }
  return std::nullopt;
}

void TransactionReceiptDB::Remove(const std::string& a_receiptId) {
  const std::optional<Entry> entry = GetTransactionData(a_receiptId);
  if (!entry) return;
  Database::Transaction all(m_database);
  m_database.Execute("delete from transactions where receiptID = ?", a_receiptId);
  m_database.Execute("delete from creation_state where transRefNum = ?", entry->transRefNum);
  all.Commit();
}

// --- Products ---

std::optional<std::string> TransactionReceiptDB::GetCreationData(const std::string& a_transRefNum) {
  for (const DatabaseRow& row :
       m_database.Query("select itemsCreated from creation_state where transRefNum = ?", a_transRefNum)) {
    return row.Text("itemsCreated");
  }
  return std::nullopt;
}

bool TransactionReceiptDB::HasCreatedItem(const std::string& a_transRefNum, const std::string& a_productId) {
  const std::optional<std::string> created = GetCreationData(a_transRefNum);
  return created && !created->empty() && ("," + *created + ",").find("," + a_productId + ",") != std::string::npos;
}

void TransactionReceiptDB::CreatedItem(const std::string& a_transRefNum, const std::string& a_productId) {
  const std::string created = GetCreationData(a_transRefNum).value_or("");
  m_database.Execute("insert or replace into creation_state values (?, ?)", a_transRefNum,
                     created.empty() ? a_productId : created + "," + a_productId);
}

// --- What is owed ---

void TransactionReceiptDB::Owe(const OwedProduct& a_product) {
  m_database.Execute("insert or replace into owed values (?, ?, ?, ?, ?)", a_product.transRefNum, a_product.product,
                     a_product.quantity, a_product.sku, a_product.mailKey);
}

void TransactionReceiptDB::Settle(const std::string& a_transRefNum, const std::string& a_product) {
  m_database.Execute("delete from owed where transRefNum = ? and product = ?", a_transRefNum, a_product);
}

std::vector<OwedProduct> TransactionReceiptDB::GetOwed() {
  std::vector<OwedProduct> owed;
  for (const DatabaseRow& row : m_database.Query("select * from owed order by rowid")) {
    owed.push_back({row.Text("transRefNum"), row.Text("product"), static_cast<int32_t>(row.Whole("quantity")),
                    row.Text("sku"), row.Text("mailKey")});
  }
  return owed;
}

bool TransactionReceiptDB::IsOwed(const std::string& a_transRefNum, const std::string& a_product) {
  return !m_database
              .Query("select 1 as there from owed where transRefNum = ? and product = ?", a_transRefNum, a_product)
              .empty();
}

std::vector<std::string> TransactionReceiptDB::GetConsumed() {
  std::vector<std::string> references;
  for (const DatabaseRow& row : m_database.Query("select transRefNum from transactions where transactionState >= ?",
                                                 static_cast<int32_t>(Purchasing::State::Finalize))) {
    references.push_back(row.Text("transRefNum"));
  }
  return references;
}

void TransactionReceiptDB::Forget(const std::string& a_transRefNum) {
  Database::Transaction all(m_database);
  m_database.Execute("delete from transactions where transRefNum = ?", a_transRefNum);
  m_database.Execute("delete from creation_state where transRefNum = ?", a_transRefNum);
  all.Commit();
}

}  // namespace qorv
