// Books a change of tokens. The currency manager installs itself here; without it nothing is booked.
#pragma once

#include <cstdint>
#include <string>

namespace qorv {

class PurchaseInfo;

using TokenLedger = void (*)(const std::string& a_tokenResourceID, int32_t a_delta, const PurchaseInfo& a_info);
void InstallTokenLedger(TokenLedger a_ledger);
void LedgerResourceTokenChange(const std::string& a_tokenResourceID, int32_t a_delta, const PurchaseInfo& a_info);

}  // namespace qorv
