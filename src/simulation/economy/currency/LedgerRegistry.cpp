#include "simulation/economy/currency/LedgerRegistry.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/types/Enum.h"

namespace qorv {

static LogSubSystem& SubSys = LogSubSystem::Create("Ledger", LogLevel::All);
static constexpr std::string_view c_timeForm = "yyyy-MM-dd HH:mm:ss";

static std::optional<std::string> ItemID(const Ledger::Entry& a_entry) {
  return a_entry.itemId == 0 ? std::nullopt : std::optional(std::to_string(a_entry.itemId));
}
static DateTime ReadTime(const std::string& a_text) {
  DateTime time;
  DateTime::TryParse(a_text, c_timeForm, time);
  return time.WithKind(DateTimeKind::Local);
}

LedgerRegistry::LedgerRegistry(const std::string& a_fileName) {
  try {
    m_database.emplace(a_fileName);
    m_database->Execute(
        "create table if not exists ledger (entryId integer primary key autoincrement not null, cid varchar, "
        "transRefNum varchar, currencyType varchar, amount bigint, balance bigint, itemId varchar, itemType varchar, "
        "itemQuantity integer, reason varchar, traceId varchar, startTime datetime, endTime datetime)");
  } catch (const DatabaseError& error) {
    log::Final(SubSys.Error() + "There is no journal on the device: " + error.what());
    m_database.reset();
  }
}

void LedgerRegistry::LoadLocal() {
  std::lock_guard lock(m_lock);
  if (!m_database) return;
  Entries loaded;
  for (const DatabaseRow& row : m_database->Query("select * from ledger")) {
    const auto entry = New<Ledger::Entry>();
    entry->entryId = row.Whole("entryId");
    entry->cid = row.Text("cid");
    entry->transRefNum = row.Text("transRefNum");
    entry->currencyType = row.Text("currencyType");
    entry->amount = row.Whole("amount");
    entry->balance = row.Whole("balance");
    entry->itemId = static_cast<uint32_t>(std::strtoul(row.Text("itemId").c_str(), nullptr, 10));
    entry->itemType = row.Text("itemType");
    entry->itemQuantity = static_cast<int32_t>(row.Whole("itemQuantity"));
    if (!Enum<LedgerReason>::TryParse(row.Text("reason"), entry->reason)) {
      log::Final(SubSys.Error() + "Row " + entry->entryId + " cannot be read");
      continue;
    }
    entry->traceId = row.Text("traceId");
    entry->startTime = ReadTime(row.Text("startTime"));
    entry->endTime = ReadTime(row.Text("endTime"));
    loaded.push_back(entry);
  }
  m_storage.insert(m_storage.begin(), loaded.begin(), loaded.end());
}

void LedgerRegistry::Store(Ledger::Entry& a_entry) {
  if (!m_database) return;
  if (a_entry.entryId >= 0) {
    m_database->Execute("update ledger set amount = ?, balance = ?, itemQuantity = ?, endTime = ? where entryId = ?",
                        a_entry.amount, a_entry.balance, a_entry.itemQuantity, a_entry.endTime.ToText(c_timeForm),
                        a_entry.entryId);
    return;
  }
  m_database->Execute(
      "insert into ledger (cid, transRefNum, currencyType, amount, balance, itemId, itemType, itemQuantity, reason, "
      "traceId, startTime, endTime) values (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
      a_entry.cid, a_entry.transRefNum, a_entry.currencyType, a_entry.amount, a_entry.balance, ItemID(a_entry),
      a_entry.itemType, a_entry.itemQuantity, Value(a_entry.reason).ToText(), a_entry.traceId,
      a_entry.startTime.ToText(c_timeForm), a_entry.endTime.ToText(c_timeForm));
  a_entry.entryId = m_database->LastInsertId();
}

void LedgerRegistry::Update(const Entries& a_data) {
  std::lock_guard lock(m_lock);
  for (const Ref<Ledger::Entry>& entry : a_data) {
    if (entry->IsReset()) {  // what comes after it must not be added to what came before
      std::erase_if(m_aggregate, [&](const auto& a_row) { return a_row.second->currencyType == entry->currencyType; });
    }
    Ref<Ledger::Entry>& row =
        m_aggregate[entry->cid + '\n' + entry->transRefNum + '\n' + entry->currencyType + '\n' + entry->itemType +
                    '\n' + ItemID(*entry).value_or("") + '\n' + Value(entry->reason).ToText()];
    if (row && row->startTime.Date() == entry->startTime.Date()) {
      row->amount += entry->amount;
      row->balance += entry->amount;
      row->itemQuantity += entry->itemQuantity;
      row->endTime = entry->endTime;
    } else {
      row = entry;
      m_storage.push_back(entry);
    }
    m_changed.push_back(row);
  }
  StoreChanged();
}

// Tried again with the next change when the disk refuses.
void LedgerRegistry::StoreChanged() {
  if (!m_database) return;
  Entries added;
  try {
    Database::Transaction transaction(*m_database);
    for (const Ref<Ledger::Entry>& row : m_changed) {
      if (row->entryId < 0) added.push_back(row);
      Store(*row);
    }
    transaction.Commit();
    m_changed.clear();
  } catch (const DatabaseError& error) {
    for (const Ref<Ledger::Entry>& row : added) row->entryId = -1;
    log::Final(SubSys.Error() + "Changes are not stored: " + error.what());
  }
}

bool LedgerRegistry::IsEmpty() const {
  std::lock_guard lock(m_lock);
  return m_storage.size() <= m_flushCount;
}

LedgerRegistry::Entries LedgerRegistry::MarkSent() {
  std::lock_guard lock(m_lock);
  m_aggregate.clear();
  m_flushCount = std::min(m_storage.size(), c_entryUploadMax);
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
  std::erase_if(m_changed,
                [&](const Ref<Ledger::Entry>& a_row) { return std::ranges::find(accepted, a_row) != accepted.end(); });
  if (!m_database) return;
  Database::Transaction transaction(*m_database);
  for (const Ref<Ledger::Entry>& entry : accepted) {
    m_database->Execute("delete from ledger where entryId = ?", entry->entryId);
  }
  transaction.Commit();
}

void LedgerRegistry::AddWaiting(const Ledger::Entry& a_entry, const std::string& a_cid,
                                std::map<std::string, Waiting>& a_sums) {
  if (a_entry.cid != a_cid) return;
  Waiting& sum = a_sums[a_entry.currencyType];
  if (a_entry.IsReset()) sum = {0, true};
  sum.amount += a_entry.amount;
}
void LedgerRegistry::AddWaiting(const std::string& a_cid, std::map<std::string, Waiting>& a_sums) const {
  std::lock_guard lock(m_lock);
  for (const Ref<Ledger::Entry>& entry : m_storage) AddWaiting(*entry, a_cid, a_sums);
}

}  // namespace qorv
