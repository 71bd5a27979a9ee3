// Commands for the login, linked accounts, the privacy policy and the store.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class AccountCommands final : public Object {
  QORV_TYPE(AccountCommands, Object)
 public:
  static void GetLoginIDs();
  static void ResetCID();
  static void ListAuthenticators();
  static void RemoveAuthenticator(const std::string& a_provider);
  static void RemoveAllAuthenticators();

  static void ClearPrivacySettings();
  static void ShowPrivacyPolicy(int32_t a_mode);

  static void PurchaseSku(const std::string& a_sku);
  static void AdjustDMOfferTime(int32_t a_seconds);  // offers end this much earlier; several calls add up
  static void RatePrompt();
};

}  // namespace qorv
