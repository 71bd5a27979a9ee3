#include "simulation/economy/currency/Ledger.h"

#include <cstdlib>
#include <optional>

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Ledger::Entry) {}

static std::optional<std::vector<Ref<Ledger::Entry>>> s_pending;

Ledger::Entry::Entry(std::string a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_purchaseInfo)
    : currencyType(std::move(a_currencyID)),
      amount(a_amount),
      balance(a_balance),
      transRefNum(a_purchaseInfo.transactionReferenceNumber),
      itemId(a_purchaseInfo.templateId),
      itemType(a_purchaseInfo.itemType ? a_purchaseInfo.itemType->Name() : ""),
      itemQuantity(a_purchaseInfo.quantity),
      reason(a_purchaseInfo.reason),
      gameDetails(a_purchaseInfo.gameDetails),
      startTime(Clock::Local()) {}

void Ledger::Start() {
  LedgerItemType::LoadTypes();
  if (!s_pending) s_pending.emplace();
}

void Ledger::Stop() {
  s_pending.reset();
}

bool Ledger::IsLedgerActive() {
  return s_pending.has_value();
}

void Ledger::Credit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info) {
  if (s_pending) s_pending->push_back(New<Entry>(a_currencyID, std::abs(a_amount), a_balance, a_info));
}

void Ledger::Debit(const std::string& a_currencyID, int64_t a_amount, int64_t a_balance, const PurchaseInfo& a_info) {
  if (s_pending) s_pending->push_back(New<Entry>(a_currencyID, -std::abs(a_amount), a_balance, a_info));
}

const std::vector<Ref<Ledger::Entry>>& Ledger::PendingEntries() {
  static const std::vector<Ref<Entry>> s_none;
  return s_pending ? *s_pending : s_none;
}

}  // namespace qorv
