// The ledger's rows that the coin service has not accepted yet, in memory and in "Ledger.db". Used by the ledger's
// worker and by the main thread. What the disk refuses is tried again with the next change. A damaged file is put aside
// ("Ledger.db.damaged"), and what can be read of it goes to a new one.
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

  // While no database can be opened the rows last until the program ends.
  explicit LedgerRegistry(std::string a_fileName);

  void LoadLocal();
  // Changes of one transaction on one day, for the same item and reason, share a row.
  void Update(const Entries& a_data);

  bool IsEmpty() const;  // beside what is being uploaded
  // The oldest rows of an account; nothing is added to them any more. The service takes none of another one.
  Entries MarkSent(const std::string& a_cid);
  void ResetFlush();  // they stay
  void Flush();       // they were accepted

  // What each currency of the account still waits for: added to a balance, or in place of it.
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
  std::map<std::string, Ref<Ledger::Entry>> m_aggregate;  // by what must be equal
  Entries m_storage;
  Entries m_changed;                // rows that the database has otherwise, or not yet
  std::vector<int64_t> m_accepted;  // that it still has
  bool m_isNewFile = false;         // begun in place of a damaged one
  size_t m_flushCount = 0;
};

}  // namespace qorv
