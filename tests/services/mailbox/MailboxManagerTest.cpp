// Tests the mailbox with a simulated mail service.
#include <gmock/gmock.h>

#include "driver/servers/TestGameServer.h"
#include "engine/net/Url.h"
#include "foundation/files/Files.h"
#include "localisation/LocalizationText.h"
#include "net/QVWWW.h"
#include "serialization/json/JsonCache.h"
#include "services/login/LoginIDs.h"
#include "services/mailbox/MailboxClient.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct MailboxManagerTest : testing::Test {
  MailboxManagerTest() {
    Content::Add("ReflectionFiles/BaseSingletons", 0, New<TextResource>("MailboxManager"));
    Content::Add("ReflectionFiles/DerivedSingletons", 0, New<TextResource>("QorvMailboxManager"));
    Content::Add("Game/Mailbox", 0, Authored());
    SignIn("X");
    QVWWW::Instance();
    server.Reply("confirmAction", R"({"status":0})");
    server.Reply("deleteMessage", R"({"status":0})");
  }

  void SignIn(const std::string& a_account) {
    server.cid = a_account;
    LoginIDs::SetCID(a_account);
  }
  static Ref<SceneObject> Authored() {
    auto mailbox = New<SceneObject>();
    mailbox->Add<QorvMailboxManager>();
    return mailbox;
  }
  static QorvMailboxManager& Manager() { return *QorvMailboxManager::InstanceAsQorvMailboxManager(); }
  static std::string Mails(const std::string& a_mails) { return R"({"status":0,"result":[)" + a_mails + "]}"; }
  std::vector<std::string> Forms(const std::string& a_call) {
    std::vector<std::string> forms;
    for (const Listener::Request& request : server.Asked(a_call)) forms.push_back(UnescapeUrl(request.body));
    return forms;
  }
  static std::vector<std::string> Keys() {
    std::vector<std::string> keys;
    for (const Ref<MailFactory::MessageData>& entry : Manager().Mail()) keys.push_back(entry->Key());
    return keys;
  }
  static std::string Cache(const std::string& a_account) {
    return JsonCacheFiles::Path(Mailbox::LocalCache::PREFIX, a_account);
  }

  TestEconomy economy;
  TestGameServer server;
};

TEST_F(MailboxManagerTest, ProcessesAutomaticMailAndListsTheRest) {
  const std::string bill =
      R"({"messageKey":"A","category":"automatic","unread":"true","action":{"consumed":{"currencyAdjustment":false},)"
      R"("currencyAdjustment":{"QV-QS-BASIC-1":50,"NOPE":5}}})";
  const std::string gift =
      R"({"messageKey":"B","unread":"true","action":{"Gift":{"QV-QS-BASIC-1":9},"consumed":{"Gift":false}}})";
  const std::string notice = R"({"messageKey":"C","unread":"true","deleteMode":2,"body":"Look!"})";
  const Decimal gold = Exchange::GetCurrency("QV-QS-BASIC-1")->Balance();
  std::vector<LedgerReason> reasons;
  const EventToken token = Currency::CurrencyLog.Add(
      nullptr, [&](Currency&, const Decimal&, const PurchaseInfo& a_info) { reasons.push_back(a_info.reason); });
  server.Reply("getMessagesV2", Mails(bill + "," + gift + "," + notice));
  server.Reply("getMessagesV2", Mails(""));
  Manager().Init();
  TestGameServer::Pass(2);
  EXPECT_THAT(Forms("getMessagesV2"), ElementsAre(testing::StartsWith("cid=X&showUnreadOnly=false&markAsRead=true")));
  EXPECT_EQ(Exchange::GetCurrency("QV-QS-BASIC-1")->Balance(), gold + Decimal(50));
  EXPECT_EQ(Forms("confirmAction").size(), 1U);
  EXPECT_EQ(Forms("deleteMessage").size(), 2U);
  EXPECT_THAT(Keys(), ElementsAre("B", "C"));
  EXPECT_NE(Files::Read(Cache("X")).find("Look!"), std::string::npos);

  TestGameServer::Pass(10);
  EXPECT_NE(Forms("getMessagesV2").back().find("showUnreadOnly=true"), std::string::npos);
  EXPECT_THAT(Keys(), ElementsAre("B", "C"));
  EXPECT_THAT(reasons, ElementsAre(LedgerReason::CSR));
  Currency::CurrencyLog.Remove(token);
}

TEST_F(MailboxManagerTest, IgnoresMailOfPreviousAccount) {
  const std::string notice = R"({"messageKey":"C","deleteMode":2,"body":"Look!"})";
  server.Reply("getMessagesV2", Mails(notice), TestGameServer::c_late);
  server.Reply("getMessagesV2", Mails(R"({"messageKey":"Y1","body":"Hello"})"));
  Files::Replace(Cache("Y"), Json::Array({notice}).ToText());
  Manager().Init();
  TestGameServer::Frames([this] { return server.Asked("getMessagesV2").empty(); });
  SignIn("Y");
  Manager().Init();
  TestGameServer::Pass(60);  // until the first request has timed out
  TestGameServer::Frames([this] { return Keys().size() < 2; });
  EXPECT_THAT(Keys(), ElementsAre("Y1", "C"));
  EXPECT_FALSE(Files::Exists(Cache("X")));
  EXPECT_TRUE(server.Asked("deleteMessage").empty());
}

TEST_F(MailboxManagerTest, SkipsInvalidMail) {
  server.Reply(
      "getMessagesV2",
      Mails(R"({"messageKey":"A","expirationTime":9223372036854775807,"body":"x"},{"messageKey":"B","body":"y"})"));
  Manager().Init();
  TestGameServer::Pass(2);
  EXPECT_THAT(Keys(), testing::Contains("B"));
}

TEST_F(MailboxManagerTest, RestoresMailThatCannotBeDeleted) {
  server.Reply("getMessagesV2", Mails(R"({"messageKey":"B","body":"y"})"));
  Manager().Init();
  TestGameServer::Pass(2);
  server.Reply("deleteMessage", [](const Listener::Request&) { return Listener::Reply{.body = R"({"status":1})"}; });
  EXPECT_TRUE(Manager().DeleteMessage("B"));
  EXPECT_THAT(Keys(), ElementsAre());
  TestGameServer::Pass(11);
  EXPECT_EQ(server.Asked("deleteMessage").size(), 2U);
  EXPECT_NE(Forms("getMessagesV2").back().find("showUnreadOnly=false"), std::string::npos);
  EXPECT_THAT(Keys(), ElementsAre("B"));
}

// The service refuses to delete the mails, so they cannot be collected and remain stored.
TEST_F(MailboxManagerTest, StoresOnlyMailsWithEffects) {
  const auto mail = [](const std::string& a_action) {
    return Json::Object({{"messageKey", a_action},
                         {"action", Json::Object({{a_action, Json::Object({})},
                                                  {"consumed", Json::Object({{a_action, false}})}})}})
        .ToText();
  };
  server.Reply("getMessagesV2", Mails(mail("FriendRequestReceivedPN") + "," + mail("TokenDonation")));
  server.Reply("deleteMessage", [](const Listener::Request&) { return Listener::Reply{.body = R"({"status":1})"}; });
  Manager().Init();
  TestGameServer::Pass(2);
  const std::string stored = Files::Read(JsonCacheFiles::Path("MailboxCollecting_", "X"));
  EXPECT_THAT(stored, testing::HasSubstr("TokenDonation"));
  EXPECT_THAT(stored, testing::Not(testing::HasSubstr("FriendRequestReceivedPN")));
}

}  // namespace
}  // namespace qorv
