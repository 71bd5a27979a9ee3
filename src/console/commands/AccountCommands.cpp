#include "console/commands/AccountCommands.h"

#include <map>

#include "analytics/marketing/QSMarketingManager.h"
#include "console/CSR.h"
#include "console/CSRManager.h"
#include "console/commands/DescribeCommand.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Enum.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/AuthenProviderFactory.h"
#include "services/login/ClientSocial.h"
#include "services/login/LoginClientFactory.h"
#include "services/login/LoginIDs.h"
#include "services/login/LoginInterfaces.h"
#include "services/login/PrivacyPolicy.h"
#include "services/login/QorvLoginManager.h"
#include "store/offers/DMOfferManager.h"
#include "store/purchases/Purchasing.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/login/PrivacyPolicyView.h"

namespace qorv {

QORV_DESCRIBE(AccountCommands) {
  Command(type, "GetLoginIDs", &Self::GetLoginIDs, "GetLoginIDs: Displays the client CID, PID, and SupportID.");
  Command(type, "ResetCID", &Self::ResetCID,
          "Resets your CID for next login and quits (only valid for ANONYMOUS logins)");
  Command(type, "ListAuthenticators", &Self::ListAuthenticators, "Lists all connected authenticators");
  Command(type, "RemoveAuthenticator", &Self::RemoveAuthenticator,
          "Removes a concrete authenticator from the current profile")
      .Parameter("a_provider");
  Command(type, "RemoveAllAuthenticators", &Self::RemoveAllAuthenticators);
  Command(type, "ClearPrivacySettings", &Self::ClearPrivacySettings,
          "ClearPrivacySettings: Clears the stored privacy preferences.");
  Command(type, "ShowPrivacyPolicy", &Self::ShowPrivacyPolicy, "mode 0 for accept/quit window, 1 for optout window")
      .Parameter("a_mode");
  Command(type, "PurchaseSku", &Self::PurchaseSku, "PurchaseSku: Starts the purchasing flow for a sku.")
      .Parameter("a_sku");
  Command(type, "AdjustDMOfferTime", &Self::AdjustDMOfferTime, "<seconds to adjust>").Parameter("a_seconds");
  Command(type, "RatePrompt", &Self::RatePrompt, "Displays 'rate the app' prompt");
}

// --- Login ---

void AccountCommands::GetLoginIDs() {
  // Anybody who has the contact id can get the tokens of the account.
  CSRManager::ShowSecret("ContactID: " + LoginIDs::CID());
  CSR::Status("ProfileID: " + LoginIDs::PID());
  CSR::Status("SupportID: " + LoginIDs::SupportID());
  const IAuthLocalUser& user = *Ref(QorvUserManager::LocalClientUser());
  if (AuthenProviderFactory::AuthVersion() != "AuthV1") return CSR::Status("HandleID: " + user.id());
  const PlayerHandle* handle = user.playerHandle();
  CSR::Status("HandleID: " + (handle ? handle->id() : "No Player Handle"));
  CSR::Status("AccountID: " + (user.id().empty() ? "0" : user.id()));
}

void AccountCommands::ResetCID() {
  const ILoginClient* login = LoginClientFactory::LoginClient();
  if (!login || !login->IsLoggedIn(AuthenProvider::AP_ANON) || login->IsLoggedIn()) {
    return CSR::Error("ResetCID is invalid if client is logged in with any non-ANONYMOUS authentication provider");
  }
  Ref(QorvLoginManager::Instance())->ResetCID();
  MessageBox::Quit();
}

void AccountCommands::ListAuthenticators() {
  Ref(ClientSocial::Active())->ListAccounts([](const std::map<AuthenProvider, std::string>& a_accounts) {
    std::string names;
    for (const auto& [provider, account] : a_accounts) {
      names += (names.empty() ? "" : ",") + Enum_Extension::GetDescription(provider);
    }
    CSR::Status("Authenticators=" + names);
    for (const auto& [provider, account] : a_accounts) {
      CSR::Status(Enum_Extension::GetDescription(provider) + "=" + account);
    }
  });
}

void AccountCommands::RemoveAuthenticator(const std::string& a_provider) {
  AuthenProvider provider;
  Enum_Extension::TryParse(ToUpper(a_provider), provider);  // an unknown name results in AP_ANON, which is refused
  Ref(ClientSocial::Active())->RemoveAccount(provider, [name = Enum_Extension::GetDescription(provider)](auto a_how) {
    if (a_how == LoginResult::LR_OK) return CSR::Status("Successfully removed " + name);
    CSR::Error(Fill("Failed to remove {0}: {1}", name, Value(a_how).ToText()));
  });
}
void AccountCommands::RemoveAllAuthenticators() {
  Ref(QorvLoginManager::Instance())->RemoveAllAuthenticators();
}

// --- Privacy ---

void AccountCommands::ClearPrivacySettings() {
  PrivacyPolicy::OptOut();
}
void AccountCommands::ShowPrivacyPolicy(int32_t a_mode) {
  if (a_mode == 0) PrivacyPolicyView::Open();
  if (a_mode == 1) PrivacyPolicyView::OpenOptOut();
}

// --- Store ---

void AccountCommands::PurchaseSku(const std::string& a_sku) {
  CSR::Status("CSR about to try to purchase SKU: " + a_sku);
  Purchasing::Purchase(a_sku, [](const Purchasing::Response& a_response) { CSR::Status(a_response.ToString()); });
}
void AccountCommands::AdjustDMOfferTime(int32_t a_seconds) {
  DMOfferManager::SetCSRDMTimeAdjustment(TimeSpan::FromSeconds(a_seconds));
}
void AccountCommands::RatePrompt() {
  Ref(QSMarketingManager::Instance())->PromptToRateTheApp(true);
}

}  // namespace qorv
