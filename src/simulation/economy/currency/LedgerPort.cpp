/*
 * Hands a token change to the single installed function; a later installation replaces it, and
 * null switches booking off.
 */
#include "simulation/economy/currency/LedgerPort.h"

namespace qorv {

static TokenLedger s_ledger = nullptr;

void InstallTokenLedger(TokenLedger a_ledger) {
  s_ledger = a_ledger;
}

void LedgerResourceTokenChange(const std::string& a_tokenResourceID, int32_t a_delta, const PurchaseInfo& a_info) {
  if (s_ledger) s_ledger(a_tokenResourceID, a_delta, a_info);
}

}  // namespace qorv
