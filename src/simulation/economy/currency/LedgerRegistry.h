// Keeps the ledger entries that the coin service has not accepted yet, in memory and in "Ledger.db". Thread-safe: used
// by the main thread and the worker of the ledger. Changes that cannot be stored are retried with the next update. A
// damaged file is renamed to "Ledger.db.damaged", and its readable rows are copied to a new file.
#pragma once

#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "foundation/files/Database.h"
#include "simulation/economy/currency/Ledger.h"

namespace qorv {

class LedgerRegistry {
 public:
  static constexpr size_t c_entryUploadMax = 1000;
  using Entries = std::vector<Ref<Ledger::Entry>>;

  // If the database cannot be opened, entries are only kept in memory. Each update tries again to open it.
  explicit LedgerRegistry(std::string a_fileName);

  void LoadLocal();
  // Merges changes of the same transaction, currency, item, reason and day into one row.
  void Update(const Entries& a_data);

  bool IsEmpty() const;  // ignores rows that are being uploaded
  // Returns the oldest rows of this account for an upload. Later changes are not merged into them. The coin service
  // rejects rows of other accounts.
  Entries MarkSent(const std::string& a_cid);
  void ResetFlush();  // the upload failed: keeps the rows
  void Flush();       // the upload was accepted: deletes the rows

  // The sum of the waiting changes of a currency. It is added to the balance or, if isReset is true, replaces it.
  struct Waiting {
    int64_t amount = 0;
    bool isReset = false;
  };
  static void AddWaiting(const Ledger::Entry& a_entry, const std::string& a_cid,
                         std::map<std::string, Waiting>& a_sums);
  void AddWaiting(const std::string& a_cid, std::map<std::string, Waiting>& a_sums) const;

 private:
  void Open();
  void BeginNewFile();
  void AddStored(const Entries& a_rows);
  void StoreChanged();
  void Store(Ledger::Entry& a_entry);

  const std::string m_fileName;
  mutable std::mutex m_lock;
  std::optional<Database> m_database;
  // Rows that changes can be merged into, by their common properties.
  std::map<std::string, Ref<Ledger::Entry>> m_aggregate;
  Entries m_storage;
  Entries m_changed;                // rows that differ from the database or are missing there
  std::vector<int64_t> m_accepted;  // ids of uploaded rows that the database still contains
  bool m_isNewFile = false;         // true if the file replaces a damaged one
  size_t m_flushCount = 0;
};

}  // namespace qorv
