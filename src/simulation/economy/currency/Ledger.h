// Records every change of a currency, stores it on the device and uploads it to the coin service. Uploads run every 30
// seconds while there are changes to send and a full network connection.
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

    // If true, amount is the whole balance and not a change.
    bool IsReset() const { return reason == LedgerReason::Default || reason == LedgerReason::Reset; }
    Json ToJSON() const;

    int64_t entryId = -1;  // -1 until the entry is stored
    std::string cid;       // id of the account at the coin service
    std::string transRefNum;
    std::string currencyType;
    int64_t amount = 0;
    int64_t balance = 0;
    uint32_t itemId = 0;  // 0: no item
    std::string itemType;
    int32_t itemQuantity = 0;
    LedgerReason reason = LedgerReason::Purchase;
    std::string traceId;
    DateTime startTime;
    DateTime endTime;         // time of the last change merged into this entry
    std::string gameDetails;  // not stored
  };

  static void Start();
  static void Stop();  // stores all entries before it returns, if ClientConfig is initialised
  static bool IsLedgerActive();
  // Both ignore the sign of a_amount.
  static void Credit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static void Debit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static std::string CreateNewTransactionRefNum() { return GenerateTransactionID(); }
  static void UploadLedger();                              // without waiting for the 30 seconds
  static const std::vector<Ref<Entry>>& PendingEntries();  // not yet passed to the worker thread

  // No upload starts while an instance of this class exists. Used to compare the balances of the coin service with the
  // local ones.
  class Hold {
   public:
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
    // True if no upload is running and WithWaiting can take all changes into account.
    bool IsSettled() const;
  };
  // Takes balances of the coin service and returns what they will be after all waiting changes have been uploaded.
  static std::map<std::string, int64_t> WithWaiting(std::map<std::string, int64_t> a_balances);
};

}  // namespace qorv
