/*
 * Keeps the waiting entries in m_storage and mirrors them in a database table. Update merges or
 * appends rows in memory, and StoreChanged then writes the difference: it deletes the ids in
 * m_accepted and stores the rows in m_changed, and both lists stay filled until their transaction
 * is committed. An upload starts with MarkSent, which moves the rows to send to the front of
 * m_storage and counts them in m_flushCount, and ends with Flush or ResetFlush. Private methods
 * take no lock, because std::mutex is not recursive and callers such as Update already hold it.
 */
#include "simulation/economy/currency/LedgerRegistry.h"

#include <algorithm>
#include <filesystem>
#include <limits>
#include <set>

#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Enum.h"

namespace qorv {

LogSubSystem& Ledger::SubSys = LogSubSystem::Create("Ledger", LogLevel::All);
static constexpr std::string_view c_timeForm = "yyyy-MM-dd HH:mm:ss";

static std::optional<std::string> ItemID(const Ledger::Entry& a_entry) {
  return a_entry.itemId == 0 ? std::nullopt : std::optional(std::to_string(a_entry.itemId));
}
// Returns the current time if the text is invalid, so that the row is not lost.
static DateTime ReadTime(const std::string& a_text) {
  DateTime time;
  // The stored text carries no time zone, so the parsed time is marked as local.
  return DateTime::TryParse(a_text, c_timeForm, time) ? time.WithKind(DateTimeKind::Local) : Clock::Local();
}

// Returns null if the row is invalid.
static Ref<Ledger::Entry> ReadRow(const DatabaseRow& a_row) {
  const auto entry = New<Ledger::Entry>();
  try {
    // Read first, so that the messages below can name the row. If this column itself fails, they
    // show -1.
    entry->entryId = a_row.Integer("entryId");
    entry->cid = a_row.Text("cid");
    entry->transRefNum = a_row.Text("transRefNum");
    entry->currencyType = a_row.Text("currencyType");
    entry->amount = a_row.Integer("amount");
    entry->balance = a_row.Integer("balance");
    // The column holds text. Text that does not start with a number gives 0, which means no item.
    entry->itemId = static_cast<uint32_t>(std::strtoul(a_row.Text("itemId").c_str(), nullptr, 10));
    entry->itemType = a_row.Text("itemType");
    entry->itemQuantity = static_cast<int32_t>(a_row.Integer("itemQuantity"));
    entry->traceId = a_row.Text("traceId");
    entry->startTime = ReadTime(a_row.Text("startTime"));
    entry->endTime = ReadTime(a_row.Text("endTime"));
    if (Enum<LedgerReason>::TryParse(a_row.Text("reason"), entry->reason)) return entry;
    log::Final(Ledger::SubSys.Error() + "Row " + entry->entryId + " has an unknown reason");
  } catch (const DatabaseError& error) {
    log::Final(Ledger::SubSys.Error() + "Row " + entry->entryId + " cannot be read: " + error.what());
  }
  return nullptr;
}

// Reads the rows from both ends of the table up to the damaged part.
static LedgerRegistry::Entries ReadDamaged(const std::string& a_fileName) {
  // Sorted by id, whichever pass found the row. Invalid rows are kept as null, so that their ids
  // count as visited.
  std::map<int64_t, Ref<Ledger::Entry>> rows;
  try {
    Database database(a_fileName);
    database.Query("pragma writable_schema = on");  // without it, a truncated file cannot be read at all
    const auto read = [&rows](const auto& a_next, int64_t a_from) {
      try {
        // Fetches a single row per query, so that an error ends the pass but keeps the rows found
        // before it. With ids 1 to 10 and damage at 5, the first pass yields 1 to 4 and the second
        // 10 down to 6.
        for (std::vector<DatabaseRow> found; !(found = a_next(a_from)).empty();) {
          a_from = found[0].Integer("entryId");
          // An id that is already known means that this pass has met the other one. If the first
          // pass reached the end of the table, the second stops at its first row.
          if (!rows.try_emplace(a_from, ReadRow(found[0])).second) return;
        }
      } catch (const DatabaseError& error) {
        log::Final(Ledger::SubSys.Error() + "Cannot recover rows of the damaged currency journal from " + a_from +
                   ": " + error.what());
      }
    };
    read(
        [&](int64_t a_id) {
          return database.Query("select * from ledger where entryId > ? order by entryId limit 1", a_id);
        },
        std::numeric_limits<int64_t>::min());
    read(
        [&](int64_t a_id) {
          return database.Query("select * from ledger where entryId < ? order by entryId desc limit 1", a_id);
        },
        std::numeric_limits<int64_t>::max());
  } catch (const DatabaseError& error) {
    log::Final(Ledger::SubSys.Error() + "Cannot recover anything from the damaged currency journal: " + error.what());
  }
  LedgerRegistry::Entries entries;
  for (const auto& [id, entry] : rows) {
    if (entry) entries.push_back(entry);
  }
  return entries;
}

LedgerRegistry::LedgerRegistry(std::string a_fileName) : m_fileName(std::move(a_fileName)) {
  Open();
}

void LedgerRegistry::Open() {
  try {
    m_database.emplace(m_fileName);
    m_database->Execute(
        "create table if not exists ledger (entryId integer primary key autoincrement not null, cid varchar, "
        "transRefNum varchar, currencyType varchar, amount bigint, balance bigint, itemId varchar, itemType varchar, "
        "itemQuantity integer, reason varchar, traceId varchar, startTime datetime, endTime datetime)");
    // The statement above leaves an existing table as it is, even if its columns differ, so the
    // expected names are counted here. Additional columns do not matter.
    const std::vector<DatabaseRow> columns = m_database->Query(
        "select name from pragma_table_info('ledger') where name in ('entryId', 'cid', 'transRefNum', 'currencyType', "
        "'amount', 'balance', 'itemId', 'itemType', 'itemQuantity', 'reason', 'traceId', 'startTime', 'endTime')");
    if (columns.size() != 13)
      throw DatabaseError(DatabaseError::Damaged, "The currency journal has unexpected columns");
  } catch (const DatabaseError& error) {
    log::Final(Ledger::SubSys.Error() + "Cannot open the currency journal: " + error.what());
    // An empty m_database means that entries are only kept in memory; StoreChanged calls Open
    // again. Only a damaged file is replaced, as other errors may pass.
    m_database.reset();
    if (error.kind == DatabaseError::Damaged) BeginNewFile();
  }
}

// Open and StoreChanged call this method, and it calls them in turn through StoreChanged. The flag
// m_isNewFile ends this recursion. The rows in memory must be complete before the call, because
// the new file is filled from them.
void LedgerRegistry::BeginNewFile() {
  if (std::exchange(m_isNewFile, true)) return;  // only once: if the new file is damaged, too, the disk is faulty
  m_database.reset();
  const std::string aside = m_fileName + ".damaged";
  for (const char* part : {"-journal", ""}) {  // the old journal must not be applied to the new file
    std::error_code error;
    std::filesystem::remove(aside + part, error);
    // Overwrites the error of the removal, so only a failed renaming counts. A missing journal is
    // normal.
    std::filesystem::rename(m_fileName + part, aside + part, error);
    if (!error || error == std::errc::no_such_file_or_directory) continue;
    log::Final(Ledger::SubSys.Error() + "Cannot rename the damaged currency journal: " + error.message());
    return;
  }
  // Rows that are in memory or already accepted must not come back from the old file, or they
  // would be uploaded twice. If the file holds 3 to 7, m_accepted holds 4 and 5, and m_storage
  // holds 6 and 7, only 3 is added.
  std::set<int64_t> known(m_accepted.begin(), m_accepted.end());
  for (const Ref<Ledger::Entry>& row : m_storage) known.insert(row->entryId);
  Entries saved = ReadDamaged(aside);
  std::erase_if(saved, [&](const Ref<Ledger::Entry>& a_row) { return known.contains(a_row->entryId); });
  AddStored(saved);
  // The new file contains none of the accepted rows, so there is nothing to delete, but it needs
  // all the others. Rows that had an id keep it.
  m_accepted.clear();
  m_changed = m_storage;
  StoreChanged();
}

// Inserts the rows before those of this run, but after those that are being uploaded.
void LedgerRegistry::AddStored(const Entries& a_rows) {
  // The first m_flushCount elements must remain the rows being uploaded. With a count of 2, three
  // loaded rows get the indexes 2 to 4.
  m_storage.insert(m_storage.begin() + static_cast<std::ptrdiff_t>(m_flushCount), a_rows.begin(), a_rows.end());
}

void LedgerRegistry::LoadLocal() {
  std::lock_guard lock(m_lock);
  if (!m_database || m_isNewFile) return;  // BeginNewFile has already loaded the readable rows
  try {
    Entries loaded;
    for (const DatabaseRow& row : m_database->Query("select * from ledger")) {
      // An invalid row is skipped but stays in the table.
      if (const Ref<Ledger::Entry> entry = ReadRow(row)) loaded.push_back(entry);
    }
    // The rows are not entered in m_aggregate, so changes of this run start rows of their own, nor
    // in m_changed, as the database already has them.
    AddStored(loaded);
  } catch (const DatabaseError& error) {
    log::Final(Ledger::SubSys.Error() + "Cannot read the currency journal: " + error.what());
    if (error.kind == DatabaseError::Damaged) BeginNewFile();
  }
}

// Without an id, the database assigns the next one; with an id, the existing row is replaced.
// Requires an open database. The new id only holds if the caller's transaction is committed.
void LedgerRegistry::Store(Ledger::Entry& a_entry) {
  m_database->Execute(
      "insert or replace into ledger (entryId, cid, transRefNum, currencyType, amount, balance, itemId, itemType, "
      "itemQuantity, reason, traceId, startTime, endTime) values (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
      a_entry.entryId < 0 ? std::nullopt : std::optional(a_entry.entryId), a_entry.cid, a_entry.transRefNum,
      a_entry.currencyType, a_entry.amount, a_entry.balance, ItemID(a_entry), a_entry.itemType, a_entry.itemQuantity,
      Value(a_entry.reason).ToText(), a_entry.traceId, a_entry.startTime.ToText(c_timeForm),
      a_entry.endTime.ToText(c_timeForm));
  a_entry.entryId = m_database->LastInsertId();
}

void LedgerRegistry::Update(const Entries& a_data) {
  std::lock_guard lock(m_lock);
  for (const Ref<Ledger::Entry>& entry : a_data) {
    if (entry->IsReset()) {  // later changes must not be merged into earlier rows
      // Example: a change of 10, a reset to 100 and a change of 5 must stay three rows, which lead
      // to 105. If the 5 were merged into the first row, the reset would discard it and the result
      // would be 100.
      std::erase_if(m_aggregate, [&](const auto& a_row) { return a_row.second->currencyType == entry->currencyType; });
    }
    // The line breaks keep neighbouring texts apart, so that "ab" and "c" differ from "a" and
    // "bc". A new key yields a null row. The day is not part of the key: the first change of
    // another day takes over the place in the map, while the older row stays in m_storage.
    Ref<Ledger::Entry>& row =
        m_aggregate[entry->cid + '\n' + entry->transRefNum + '\n' + entry->currencyType + '\n' + entry->itemType +
                    '\n' + ItemID(*entry).value_or("") + '\n' + Value(entry->reason).ToText()];
    if (row && row->startTime.Date() == entry->startTime.Date()) {
      row->amount += entry->amount;
      // The balance of the new entry is not copied, as it can include changes that went into other
      // rows. A row with balance 105 that takes a change of 5 shows 110, even if the entry says
      // 120.
      row->balance += entry->amount;
      row->itemQuantity += entry->itemQuantity;
      row->endTime = entry->endTime;
    } else {
      row = entry;
      m_storage.push_back(entry);
    }
    // A row can be listed several times. The first Store gives it an id, and the following ones
    // replace the same row.
    m_changed.push_back(row);
  }
  StoreChanged();
}

void LedgerRegistry::StoreChanged() {
  if (!m_database) Open();
  if (!m_database) return;
  Entries added;
  try {
    if (!m_accepted.empty()) {  // first and in a separate transaction: this frees space on a full disk
      Database::Transaction transaction(*m_database);
      for (const int64_t id : m_accepted) m_database->Execute("delete from ledger where entryId = ?", id);
      transaction.Commit();
      m_accepted.clear();
    }
    if (m_changed.empty()) return;
    Database::Transaction transaction(*m_database);
    for (const Ref<Ledger::Entry>& row : m_changed) {
      // Remembers which rows get their id in this transaction.
      if (row->entryId < 0) added.push_back(row);
      Store(*row);
    }
    transaction.Commit();
    m_changed.clear();
  } catch (const DatabaseError& error) {
    // The failed transaction leaves none of these rows behind. With its id, a row would pass for
    // stored and could later replace another row that was given the same id. This must happen
    // before BeginNewFile, which compares ids.
    for (const Ref<Ledger::Entry>& row : added) row->entryId = -1;
    log::Final(Ledger::SubSys.Error() + "Cannot store currency changes: " + error.what());
    if (error.kind == DatabaseError::Damaged) BeginNewFile();
  }
}

bool LedgerRegistry::IsEmpty() const {
  std::lock_guard lock(m_lock);
  return m_storage.size() <= m_flushCount;
}

LedgerRegistry::Entries LedgerRegistry::MarkSent(const std::string& a_cid) {
  std::lock_guard lock(m_lock);
  // A change merged into a row that is being uploaded would be deleted with it in Flush, without
  // having been sent.
  m_aggregate.clear();
  // Moves the rows of the account to the front and keeps the order within both groups, which
  // matters for resets. The result is the range of the other rows.
  const auto others =
      std::ranges::stable_partition(m_storage, [&](const Ref<Ledger::Entry>& a_row) { return a_row->cid == a_cid; });
  // With 1500 rows, 300 of them from other accounts, 1200 are left and 1000 are sent. The other
  // 200 wait for the next upload.
  m_flushCount = std::min(m_storage.size() - others.size(), c_entryUploadMax);
  return {m_storage.begin(), m_storage.begin() + static_cast<std::ptrdiff_t>(m_flushCount)};
}
void LedgerRegistry::ResetFlush() {
  std::lock_guard lock(m_lock);
  m_flushCount = 0;
}
void LedgerRegistry::Flush() {
  std::lock_guard lock(m_lock);
  const auto end = m_storage.begin() + static_cast<std::ptrdiff_t>(m_flushCount);
  const Entries accepted(m_storage.begin(), end);
  m_storage.erase(m_storage.begin(), end);
  m_flushCount = 0;
  // Accepted rows that could not be stored so far must not be written now, or a later run would
  // load and upload them again.
  std::erase_if(m_changed,
                [&](const Ref<Ledger::Entry>& a_row) { return std::ranges::find(accepted, a_row) != accepted.end(); });
  for (const Ref<Ledger::Entry>& row : accepted) {
    // Rows without an id are not in the database, so there is nothing to delete.
    if (row->entryId >= 0) m_accepted.push_back(row->entryId);
  }
  StoreChanged();
}

void LedgerRegistry::AddWaiting(const Ledger::Entry& a_entry, const std::string& a_cid,
                                std::map<std::string, Waiting>& a_sums) {
  if (a_entry.cid != a_cid) return;
  Waiting& sum = a_sums[a_entry.currencyType];
  // A reset discards the sum so far, so entries must be passed from oldest to newest. Changes of
  // 10, a reset to 100 and a change of -30 give 70 with isReset set, which replaces a balance of
  // 500 by 70.
  if (a_entry.IsReset()) sum = {0, true};
  sum.amount += a_entry.amount;
}
void LedgerRegistry::AddWaiting(const std::string& a_cid, std::map<std::string, Waiting>& a_sums) const {
  std::lock_guard lock(m_lock);
  for (const Ref<Ledger::Entry>& entry : m_storage) AddWaiting(*entry, a_cid, a_sums);
}

}  // namespace qorv
