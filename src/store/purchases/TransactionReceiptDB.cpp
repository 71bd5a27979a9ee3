#include "store/purchases/TransactionReceiptDB.h"

#include <filesystem>

#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "services/login/LoginIDs.h"
#include "store/catalog/Catalog.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"

namespace qorv {

QORV_DESCRIBE(TransactionReceiptDB) {
  type.Namespace("Store");
}

static std::string PathOfJournal() {
  return OS::GetStableFilesDirectory() + "/Transactions.db";
}
// A second file with the contents of the tables "owed" and "bought", so that no paid goods are lost if the database is
// damaged.
static std::string PathOfCopy() {
  return PathOfJournal() + ".copy";
}

static void RestoreCopy(Database& a_journal) {
  if (!Files::Exists(PathOfCopy())) return;
  const Json copy = Json::Parse(Files::Read(PathOfCopy()));
  const auto text = [](const Json& a_row, const char* a_column) { return a_row[a_column].AsText(); };
  for (const Json& row : copy["owed"].Items()) {
    a_journal.Execute("insert or replace into owed values (?, ?, ?, ?, ?, ?)", text(row, "transRefNum"),
                      text(row, "product"), row["quantity"].AsInt(), text(row, "sku"), text(row, "mailKey"),
                      text(row, "player"));
  }
  for (const Json& row : copy["bought"].Items()) {
    a_journal.Execute("insert or replace into bought values (?, ?)", text(row, "sku"), text(row, "item"));
  }
}

static Database OpenJournal(const std::string& a_path) {
  Database journal(a_path);
  if (journal.IsReadOnly()) throw DatabaseError(DatabaseError::Other, "The database is read-only");
  journal.Execute("pragma journal_mode = wal");  // requires only one disk synchronization per change instead of three
  Database::Transaction all(journal);
  const bool isNew = journal.Query("select name from sqlite_master where name = 'owed'").empty();
  journal.Execute(
      "create table if not exists transactions (receiptID text primary key, transRefNum text, transactionState "
      "integer)");
  journal.Execute("create table if not exists creation_state (transRefNum text primary key, itemsCreated text)");
  journal.Execute(
      "create table if not exists owed (transRefNum text, product text, quantity integer, sku text, mailKey text, "
      "player text, primary key (transRefNum, product))");
  journal.Execute("create table if not exists bought (sku text primary key, item text)");
  if (journal.Query("select name from pragma_table_info('owed') where name = 'player'").empty()) {
    journal.Execute("alter table owed add column player text");
  }
  if (isNew) Guarded(nullptr, "restoring the journal from its copy", [&] { RestoreCopy(journal); });
  all.Commit();
  const std::vector<DatabaseRow> check = journal.Query("pragma quick_check(1)");
  if (check.size() != 1 || check[0].Text("quick_check") != "ok") {
    throw DatabaseError(DatabaseError::Damaged, "The purchase journal is damaged");
  }
  return journal;
}

static void PutAside(const std::string& a_path, const std::string& a_aside) {
  for (const char* part : {"-wal", "-shm", ""}) {  // the -wal and -shm files must not be used with the new database
    std::error_code error;
    std::filesystem::remove(a_aside + part, error);
    std::filesystem::rename(a_path + part, a_aside + part, error);
  }
}

// Copies the owed goods that can still be read from the damaged database.
static void RecoverOwed(Database& a_journal, const std::string& a_damaged) {
  Guarded(nullptr, "reading owed goods", [&] {
    for (const DatabaseRow& row : Database(a_damaged).Query("select * from owed")) {
      a_journal.Execute("insert or replace into owed values (?, ?, ?, ?, ?, ?)", row.Text("transRefNum"),
                        row.Text("product"), row.Integer("quantity"), row.Text("sku"), row.Text("mailKey"),
                        row.Text("player"));
    }
  });
}

// Renames a damaged database and creates a new one. If the disk cannot be written, uses a database in memory, so that
// purchases are still possible.
static Database OpenSomeJournal(const std::string& a_path) {
  const std::string aside = a_path + ".damaged";
  for (const bool isFirst : {true, false}) {
    try {
      Database journal = OpenJournal(a_path);
      if (!isFirst) RecoverOwed(journal, aside);
      return journal;
    } catch (const DatabaseError& error) {
      log::Final(Catalog::SubSys.Error() + "Cannot open the purchase journal: " + error.what());
      if (!isFirst || error.kind != DatabaseError::Damaged) break;
      PutAside(a_path, aside);
    }
  }
  return OpenJournal(":memory:");
}

TransactionReceiptDB::TransactionReceiptDB() : m_database(OpenSomeJournal(PathOfJournal())) {}

// Errors are only logged, so that the purchase can continue.
void TransactionReceiptDB::SaveCopy() {
  Guarded(this, "saving a copy of the journal", [&] {
    Json owed = Json::Array(), bought = Json::Array();
    for (const DatabaseRow& row : m_database.Query("select * from owed order by rowid")) {
      Json product = Json::Object({{"transRefNum", row.Text("transRefNum")},
                                   {"product", row.Text("product")},
                                   {"quantity", row.Integer("quantity")},
                                   {"sku", row.Text("sku")},
                                   {"mailKey", row.Text("mailKey")}});
      if (!row.IsNull("player")) product.Set("player", row.Text("player"));
      owed.Add(std::move(product));
    }
    for (const DatabaseRow& row : m_database.Query("select * from bought")) {
      bought.Add(Json::Object({{"sku", row.Text("sku")}, {"item", row.Text("item")}}));
    }
    Files::Replace(PathOfCopy(), Json::Object({{"owed", owed}, {"bought", bought}}).ToText());
  });
}

template <class... Values>
void TransactionReceiptDB::TryToExecute(Sql a_sql, const Values&... a_values) {
  Guarded(this, "updating the journal of purchases", [&] { m_database.Execute(a_sql, a_values...); });
}

void TransactionReceiptDB::Add(const std::string& a_receiptId, const std::string& a_transRefNum,
                               Purchasing::State a_state) {
  TryToExecute("insert or replace into transactions values (?, ?, ?)", a_receiptId, a_transRefNum,
               static_cast<int32_t>(a_state));
}

void TransactionReceiptDB::Update(const std::string& a_receiptId, const std::string& a_transRefNum,
                                  Purchasing::State a_state) {
  TryToExecute("update transactions set transRefNum = ?, transactionState = ? where receiptID = ?", a_transRefNum,
               static_cast<int32_t>(a_state), a_receiptId);
}

std::optional<TransactionReceiptDB::Entry> TransactionReceiptDB::GetTransactionData(const std::string& a_receiptId) {
  for (const DatabaseRow& row : m_database.Query("select * from transactions where receiptID = ?", a_receiptId)) {
    return Entry{a_receiptId, row.Text("transRefNum"), Purchasing::State(row.Integer("transactionState"))};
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

// --- Created products ---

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
  TryToExecute("insert or replace into creation_state values (?, ?)", a_transRefNum,
               created.empty() ? a_productId : created + "," + a_productId);
}

// --- Owed products ---

void TransactionReceiptDB::InsertOwed(const OwedProduct& a_product, const std::string& a_account) {
  m_database.Execute("insert or replace into owed values (?, ?, ?, ?, ?, ?)", a_product.transRefNum, a_product.product,
                     a_product.quantity, a_product.sku, a_product.mailKey, a_account);
}

void TransactionReceiptDB::AddOwed(const OwedProduct& a_product) {
  InsertOwed(a_product, LoginIDs::CID());
  SaveCopy();
}

void TransactionReceiptDB::AddOwed(const Item& a_item, const std::string& a_transRefNum, const std::string& a_account) {
  Database::Transaction all(m_database);
  for (const Product& product : a_item.products) {
    if (!Factory::ItemFactory().GetCreator<Creator>(product.itemId)) continue;
    InsertOwed({a_transRefNum, product.itemId, product.quantity, a_item.sku, ""}, a_account);
  }
  all.Commit();
  SaveCopy();
}

void TransactionReceiptDB::RemoveOwed(const std::string& a_transRefNum, const std::string& a_product) {
  if (!IsOwed(a_transRefNum, a_product)) return;
  TryToExecute("delete from owed where transRefNum = ? and product = ?", a_transRefNum, a_product);
  SaveCopy();
}

std::vector<OwedProduct> TransactionReceiptDB::GetOwed() {
  std::vector<OwedProduct> owed;
  for (const DatabaseRow& row :
       m_database.Query("select * from owed where player is null or player = ? order by rowid", LoginIDs::CID())) {
    owed.push_back({row.Text("transRefNum"), row.Text("product"), static_cast<int32_t>(row.Integer("quantity")),
                    row.Text("sku"), row.Text("mailKey")});
  }
  return owed;
}

bool TransactionReceiptDB::IsOwed(const std::string& a_transRefNum, const std::string& a_product) {
  return !m_database
              .Query("select 1 as there from owed where transRefNum = ? and product = ?", a_transRefNum, a_product)
              .empty();
}

bool TransactionReceiptDB::IsOwedToAnother(const std::string& a_transRefNum) {
  return !m_database
              .Query("select 1 as there from owed where transRefNum = ? and player != ?", a_transRefNum,
                     LoginIDs::CID())
              .empty();
}

std::string TransactionReceiptDB::GetOwedAccount(const std::string& a_transRefNum) {
  for (const DatabaseRow& row :
       m_database.Query("select player from owed where transRefNum = ? and player is not null", a_transRefNum)) {
    return row.Text("player");
  }
  return LoginIDs::CID();
}

void TransactionReceiptDB::NoteBought(const Item& a_item) {
  m_database.Execute("insert or replace into bought values (?, ?)", a_item.sku, ToJson(a_item).ToText());
  SaveCopy();
}

Ref<Item> TransactionReceiptDB::GetBought(const std::string& a_sku) {
  for (const DatabaseRow& row : m_database.Query("select item from bought where sku = ?", a_sku)) {
    return FromJson<Ref<Item>>(row.Text("item"));
  }
  return nullptr;
}

// Key in the table "bought".
static std::string Unfinished(const std::string& a_sku) {
  return "unfinished " + a_sku;
}
void TransactionReceiptDB::NoteUnfinished(const Item& a_item) {
  TryToExecute("insert or replace into bought values (?, ?)", Unfinished(a_item.sku), ToJson(a_item).ToText());
  SaveCopy();
}
Ref<Item> TransactionReceiptDB::GetUnfinished(const std::string& a_sku) {
  return GetBought(Unfinished(a_sku));
}
void TransactionReceiptDB::ForgetUnfinished(const std::string& a_sku) {
  TryToExecute("delete from bought where sku = ?", Unfinished(a_sku));
  SaveCopy();
}

std::vector<std::string> TransactionReceiptDB::GetConsumed() {
  std::vector<std::string> references;
  for (const DatabaseRow& row : m_database.Query(
           "select transRefNum from transactions where transactionState >= ? and transRefNum not in (select "
           "transRefNum from owed where player != ?)",
           static_cast<int32_t>(Purchasing::State::Finalize), LoginIDs::CID())) {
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
