// Notes every change of the currencies.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/time/DateTime.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {

class Ledger {
 public:
  using Reason = LedgerReason;
  using ItemType = LedgerItemType;

  class Entry : public Object {
    QORV_TYPE(Entry, Object)
   public:
    Entry() = default;
    Entry(std::string a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_purchaseInfo);

    std::string currencyType;
    int64_t amount = 0;
    int64_t balance = 0;
    std::string transRefNum;
    uint32_t itemId = 0;
    std::string itemType;
    int32_t itemQuantity = 0;
    LedgerReason reason = LedgerReason::Purchase;
    std::string gameDetails;
    DateTime startTime;
  };

  static void Start();
  static void Stop();
  static bool IsLedgerActive();
  // The sign of the amount does not count.
  static void Credit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static void Debit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info);
  static const std::vector<Ref<Entry>>& PendingEntries();  // since the last hand-over
};

}  // namespace qorv
