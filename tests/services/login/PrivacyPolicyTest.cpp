/*
 * Checks when the player has to consent to the privacy policy, and how consent and withdrawal are
 * stored and reported. The tests write a settings file, choose a country and load the policy, then
 * compare its answers with the stored preference. The file has the policy's address on its first
 * line, the address for reporting withdrawals on its second, and a country with its required
 * version on each further line.
 */
#include "services/login/PrivacyPolicy.h"

#include <gtest/gtest.h>

#include "client/start/StartupClient.h"
#include "driver/servers/TestGameServer.h"
#include "engine/device/Device.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "localisation/QVLocale.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

struct PrivacyPolicyTest : testing::Test {
  TestGameServer server;

  void Settings(const std::string& a_text, const std::string& a_country) const {
    Files::Replace(Folders::Data() + "/PrivacyPolicySettings.txt", a_text);
    // Country and locale are set before Load, so that the policy is loaded with the values of this
    // test and not those of an earlier one.
    Device::Facts().countryCode = a_country;
    QVLocale::Get().SetLocale(LocIsoCode("de_DE"));
    PrivacyPolicy::Get().Load();
  }
  static std::string Stored() { return Preferences::Get("PrivacyPolicyOptIn", "none"); }
  static bool IsRequired() {
    bool isRequired = false;
    PrivacyPolicy::HasOptedIn(isRequired);
    return isRequired;
  }
};

}  // namespace

TEST_F(PrivacyPolicyTest, StoresConsentByCountryAndWithdrawsAll) {
  Settings("https://p/{LOCALE}\n\nDE:2\n", "DE");
  EXPECT_EQ(PrivacyPolicy::GetPrivacyPolicyURL(), "https://p/de_DE");
  EXPECT_TRUE(IsRequired());
  // Germany needs version 2 but has 1, so consent is still required. OptIn raises that entry to 2
  // and leaves the others alone, even the unreadable "FR=x".
  Preferences::Set("PrivacyPolicyOptIn", "US=1;DE=1;FR=x");
  EXPECT_TRUE(IsRequired());
  EXPECT_TRUE(PrivacyPolicy::OptIn());
  EXPECT_EQ(Stored(), "US=1;DE=2;FR=x");
  EXPECT_FALSE(IsRequired());
  EXPECT_FALSE(PrivacyPolicy::OptIn());

  EXPECT_TRUE(PrivacyPolicy::OptOut());
  // Withdrawal removes the entries of all countries, not just Germany's, so a later OptIn starts
  // again with "DE=2".
  EXPECT_EQ(Stored(), "none");
  EXPECT_FALSE(PrivacyPolicy::OptOut());
  EXPECT_TRUE(IsRequired());
  EXPECT_TRUE(PrivacyPolicy::OptIn());
  EXPECT_EQ(Stored(), "DE=2");
}

// The player may end the program by force, which does not save the preferences.
TEST_F(PrivacyPolicyTest, SavesWithdrawalImmediately) {
  Settings("\n\nDE:1\n", "DE");
  PrivacyPolicy::OptIn();
  Preferences::Save();
  const auto isOnDisk = [] {
    return Files::Read(Folders::Files() + "/Preferences").find("PrivacyPolicyOptIn") != std::string::npos;
  };
  EXPECT_TRUE(isOnDisk());
  PrivacyPolicy::OptOut();
  EXPECT_FALSE(isOnDisk());
}

TEST_F(PrivacyPolicyTest, RequiresConsentOnlyInListedCountries) {
  // DE has no version, FR has two and the one of IT is not a number, so these lines are skipped
  // and AT remains. Italy therefore needs no consent, and OptIn stores nothing.
  Settings("\r\n\r\nDE\r\nFR:1:2\r\nIT:one\r\nAT:1\r\n", "IT");
  EXPECT_EQ(PrivacyPolicy::Get().GetRequiredRegionsInfo(), (std::map<std::string, int32_t>{{"AT", 1}}));
  EXPECT_FALSE(IsRequired());
  EXPECT_FALSE(PrivacyPolicy::OptIn());
  EXPECT_EQ(Stored(), "none");
  Settings("", "AT");
  EXPECT_FALSE(IsRequired());
}

TEST_F(PrivacyPolicyTest, ReportsEachWithdrawal) {
  server.Reply("optout", "ok");
  Settings("\n" + server.Address("optout") + "\nDE:1\n", "DE");
  PrivacyPolicy::OptIn();
  PrivacyPolicy::OptOut();
  // Waits for the first report, so that the two requests arrive in a known order.
  TestGameServer::Frames([&] { return server.Asked("optout").empty(); });
  PrivacyPolicy::OptOut();
  TestGameServer::Frames([&] { return server.Asked("optout").size() < 2; });
  EXPECT_TRUE(server.Asked("optout")[0].target.ends_with("&region=DE&locale=de_DE&hadOptedIn=true"));
  EXPECT_TRUE(server.Asked("optout")[1].target.ends_with("&hadOptedIn=false"));
}

TEST_F(PrivacyPolicyTest, ThrowsWithoutSettings) {
  LogLines log;
  StartupClient client;
  EXPECT_EQ(client.PrivacyPolicySettings(), StartupPort::Loading::Failed);
  EXPECT_THROW(client.IsConsentRequired(), std::logic_error);
  Settings("\n\nDE:1\n", "DE");
  EXPECT_EQ(client.PrivacyPolicySettings(), StartupPort::Loading::Done);
  EXPECT_TRUE(client.IsConsentRequired());
}

}  // namespace qorv
