// Notes every change of the currencies, keeps it on the device and delivers it to the coin service: every 30 seconds,
// while there is something to deliver and a full connection.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/json/Json.h"
#include "foundation/time/DateTime.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/TransactionID.h"

namespace qorv {

class LogSubSystem;

class Ledger {
 public:
  static LogSubSystem& SubSys;
  using Reason = LedgerReason;
  using ItemType = LedgerItemType;

  class Entry : public Object {
    QORV_TYPE(Entry, Object)
   public:
    Entry() = default;
    Entry(std::string a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_purchaseInfo);

    // The amount is a whole balance, not a change.
    bool IsReset() const { return reason == LedgerReason::Default || reason == LedgerReason::Reset; }
    Json ToJSON() const;

    int64_t entryId = -1;  // until it is stored
    std::string cid;       // of the account
    std::string transRefNum;
    std::string currencyType;
    int64_t amount = 0;
    int64_t balance = 0;
    uint32_t itemId = 0;  // 0: none
    std::string itemType;
    int32_t itemQuantity = 0;
    LedgerReason reason = LedgerReason::Purchase;
    std::string traceId;
    DateTime startTime;
    DateTime endTime;         // of the last change that was added
    std::string gameDetails;  // not stored
  };

  static void Start();
  static void Stop();  // everything is stored by then
  static bool IsLedgerActive();
  // The sign of the amount does not count.
  static void Credit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static void Debit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static std::string CreateNewTransactionRefNum() { return GenerateTransactionID(); }
  static void UploadLedger();                              // now
  static const std::vector<Ref<Entry>>& PendingEntries();  // since the last hand-over to the worker

  // For whoever compares the service's balances: while one lives, no upload begins.
  class Hold {
   public:
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    // No upload runs any more, and all changes are known to WithWaiting.
    bool IsSettled() const;
  };
  // A balance of the service as it will be when all that waits has arrived.
  static std::map<std::string, int64_t> WithWaiting(std::map<std::string, int64_t> a_balances);
};

}  // namespace qorv
