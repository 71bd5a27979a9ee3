// The ledger's rows that the coin service has not accepted yet, in memory and in "Ledger.db". Used by the ledger's
// worker and by the main thread.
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

  // Without a database the rows last until the program ends.
  explicit LedgerRegistry(const std::string& a_fileName);

  void LoadLocal();
  // Changes of one transaction on one day, for the same item and reason, share a row.
  void Update(const Entries& a_data);

  bool IsEmpty() const;  // beside what is being uploaded
  Entries MarkSent();    // the oldest rows; nothing is added to them any more
  void ResetFlush();     // they stay
  void Flush();          // they were accepted

  // What each currency of the account still waits for: added to a balance, or in place of it.
  struct Waiting {
    int64_t amount = 0;
    bool isReset = false;
  };
  static void AddWaiting(const Ledger::Entry& a_entry, const std::string& a_cid,
                         std::map<std::string, Waiting>& a_sums);
  void AddWaiting(const std::string& a_cid, std::map<std::string, Waiting>& a_sums) const;

 private:
  void StoreChanged();
  void Store(Ledger::Entry& a_entry);

  mutable std::mutex m_lock;
  std::optional<Database> m_database;
  std::map<std::string, Ref<Ledger::Entry>> m_aggregate;  // by what must be equal
  Entries m_storage;
  Entries m_changed;  // rows that the database has otherwise, or not yet
  size_t m_flushCount = 0;
};

}  // namespace qorv
