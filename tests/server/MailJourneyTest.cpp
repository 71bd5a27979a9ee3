// The player's mail, from the badge on the home screen to the attached goods.
#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Visual.h"
#include "engine/screen/text/MarkUp.h"
#include "localisation/LocalizationText.h"
#include "net/Reachability.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/friends/QorvUserManager.h"
#include "services/mailbox/QorvMailFactory.h"
#include "services/mailbox/QorvMailboxManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/PlayerRecords.h"
#include "store/catalog/Item.h"
#include "store/purchases/Creator.h"
#include "store/purchases/TransactionReceiptDB.h"
#include "store/shop/QorvStoreManager.h"
#include "store/shop/goods/LootBundle.h"
#include "store/shop/goods/StoreMessages.h"
#include "tests/server/Journey.h"
#include "tests/server/OtherDevice.h"
#include "tests/server/Restarts.h"
#include "tests/support/FullDisk.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/friends/FriendsUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/mailbox/MailboxMessageView.h"
#include "ui/mailbox/MailboxPanel.h"
#include "ui/safes/CrystalRewardEntry.h"
#include "ui/safes/OpenMeteorUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct MailJourneyTest : Journey {
  using Journey::Journey;

  static PlayerInfoData& Info() { return *Current::Player()->Data->Info; }
  static QorvMailboxManager& Mailbox() { return *QorvMailboxManager::InstanceAsQorvMailboxManager(); }
  static TestScreen OpenFriends() {
    TestScreen(TownHUDUI::Instance()).Press("Side/Friends");
    TestGameServer::Pass(1);
    return Seen<FriendsUI>();
  }
  static TestScreen OpenInbox() {
    OpenFriends().Press("Tabs/Mail");
    TestGameServer::Pass(1);
    return Seen<MailboxPanel>();
  }
  static TestScreen Row(const std::string& a_subject) {
    for (const MailboxMessageView* view : MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>()) {
      if (view->Shown() && view->Shown()->Subject() == a_subject) return TestScreen(view);
    }
    ADD_FAILURE() << "There is no " << a_subject;
    return Seen<MailboxPanel>();
  }
  static void TapThrough() {
    const Ref<SafeOpenUI> reveal = UIManager::Get().GetUI<SafeOpenUI>();
    for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
      const bool isSummary = reveal->Get<Animator>()->State().Is("Summary");
      isSummary ? reveal->Animator_OnClick() : TestScreen(reveal.Get()).Press("Shade");
      TestGameServer::Pass(1);
    }
  }
  int32_t Stored(const char* a_resource) const {
    const Json& amounts = server.Record(QorvUserManager::LocalPlayerHandleID())["Info"]["ResourceAmount"];
    return static_cast<int32_t>(amounts["m_resources"][a_resource].AsInt().value_or(0));
  }
};

TEST_F(MailJourneyTest, ReceivesCrateWithFirstLetter) {
  const TestScreen home(TownHUDUI::Instance());
  TestGameServer::Pass(12);
  EXPECT_TRUE(home.IsShown("Friends/New"));
  const TestScreen inbox = OpenInbox();
  EXPECT_EQ(inbox.Text("Mails/Name"), "Thimble");
  inbox.Press("Mails/Open");
  TestGameServer::Pass(0.5f);
  EXPECT_TRUE(inbox.Text("Letter/Open/Text").starts_with("I have emptied it for you."));
  inbox.Press("Foot/Collect");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  ASSERT_TRUE(SafeOpenUI::IsOpen());
  TestGameServer::Pass(3);
  TapThrough();
  TestGameServer::Pass(3);
  EXPECT_TRUE(Mailbox().Mail().empty());
  EXPECT_TRUE(inbox.IsShown("Nobody/Text"));
  inbox.Press("Close");
  TestGameServer::Pass(1);
  EXPECT_FALSE(home.IsShown("Friends/New"));
  for (const auto& [name, type] : {std::pair("GOLD", Enums::RTYPE::GOLD), std::pair("TP", Enums::RTYPE::TP)}) {
    EXPECT_EQ(Stored(name), Info().GetResourceBalance(type)) << name;
  }

  // Init also runs at each start.
  Mailbox().Init();
  TestGameServer::Pass(2);
  EXPECT_TRUE(Mailbox().Mail().empty());
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(MailJourneyTest, DoesNotCallMailboxEmptyIfServiceFails) {
  server.Disturb({.call = "getMessagesV2", .what = Fault::Code, .times = 3});
  Mailbox().Init();
  const TestScreen inbox = OpenInbox();
  EXPECT_EQ(inbox.Text("Nobody/Text"), "The post doesn't come through at the moment. Try again in a while.");
  EXPECT_FALSE(inbox.Find("Mails/Nothing")->Get<Visual>()->Enabled());  // "No letters"
  TestGameServer::Pass(40);
  EXPECT_EQ(inbox.Text("Mails/Name"), "Thimble");
}

TEST_F(MailJourneyTest, RemovesMailOfPlayerOnlyIfBlockSucceeds) {
  PlatformUsers found;
  QorvUserManager::Get().FindUserByName("Rival", [&](const PlatformUsers& a_users) { found = a_users; });
  TestGameServer::Pass(2);
  auto* rival = As<IAuthUser>(found.at(0).Holder());
  server.Mail(QorvUserManager::LocalPlayerHandleID(),
              Json::Object({{"sender", rival->id()}, {"subject", "Hello"}, {"body", ""}}));
  TestGameServer::Pass(12);
  ASSERT_EQ(Mailbox().Mail().size(), 2U);  // with the first letter
  server.Disturb({.call = "blockRelationship", .what = Fault::Refuse});
  for (const size_t left : {2U, 1U}) {
    QorvUserManager::LocalPlayerHandle()->BlockUser(rival, nullptr);
    TestGameServer::Pass(12);
    EXPECT_EQ(Mailbox().Mail().size(), left);
  }
}

void MailCrate(const LocalServer& a_server) {
  const Json crate = Json::Parse(
      R"({"consumed": {"CloseFriendLootBenefit": false},
          "CloseFriendLootBenefit": {"LootBenefits": 11, "BenefitSender": "writer-3"}})");
  a_server.Mail(QorvUserManager::LocalPlayerHandleID(),
                Json::Object({{"sender", "writer-3"}, {"subject", "Crate"}, {"body", ""}, {"action", crate}}));
  TestGameServer::Pass(12);
}

TEST_F(MailJourneyTest, RestoresCrateIfServerRefusesItsLoot) {
  MailCrate(server);
  OpenInbox();
  TestGameServer::Pass(40);  // sends all earlier actions
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .code = 1, .text = "ActionBatchFail"});
  Row("Crate").Press("Open");
  TestGameServer::Pass(5);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");  // reports the failed synchronization
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  ASSERT_EQ(Mailbox().Mail().size(), 2U);
  OpenInbox();
  Row("Crate").Press("Open");
  TestGameServer::Pass(5);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  TapThrough();
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

void MailGold(const LocalServer& a_server, const char* a_subject = "Toll", const char* a_others = "") {
  const Json gift =
      Json::Parse(fmt::format(R"({{"consumed": {{"Gift": false}}, "Gift": {{"QV-QS-BASIC-1": 50{}}}}})", a_others));
  a_server.Mail(QorvUserManager::LocalPlayerHandleID(),
                Json::Object({{"sender", "writer-3"}, {"subject", a_subject}, {"body", "Change."}, {"action", gift}}));
  TestGameServer::Pass(12);
}
// Waits until the server has processed the call; its response may be held back.
void WaitForCall(const LocalServer& a_server, const std::string& a_call) {
  TestGameServer::FramesWithoutWaiting([&] { return a_server.Log("done " + a_call).empty(); });
}
TestScreen CollectGold() {
  const TestScreen inbox = MailJourneyTest::OpenInbox();
  MailJourneyTest::Row("Toll").Press("Open");
  TestGameServer::Pass(0.5f);
  EXPECT_EQ(inbox.Text("Enclosed/Gifts/Amount"), "+50");
  inbox.Press("Foot/Collect");
  return inbox;
}

void CloseConnectionError() {
  const TestScreen box(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  ASSERT_TRUE(box.IsOpen());
  EXPECT_EQ(box.Text("Message"), LocalizationText("Mail", "NetworkUnavailable").Text());
  box.Press("Buttons/Go");
  TestGameServer::Pass(1);
}
void SwitchNetwork(NetworkKind a_kind) {
  Network::SetKind(a_kind);
  const bool isThere = a_kind != NetworkKind::None;
  TestGameServer::Frames([=] { return IsFullConnection(Reachability::CurrentStatus()) != isThere; });
}

// The first attempt has no connection and must leave the letter unchanged.
void CollectAfterReconnect(const TestScreen& a_inbox) {
  SwitchNetwork(NetworkKind::None);
  a_inbox.Press("Foot/Collect");
  TestGameServer::Pass(1);
  CloseConnectionError();
  EXPECT_EQ(MailJourneyTest::Mailbox().Mail().size(), 2U);
  SwitchNetwork(NetworkKind::Local);
  a_inbox.Press("Foot/Collect");
}

// The attached goods must arrive exactly once, whatever happens.
struct GiftTest : MailJourneyTest {
  const int32_t gold = Info().GetResourceBalance(Enums::RTYPE::GOLD);
};

TEST_F(GiftTest, AnimatesGoldToItsCounter) {
  MailGold(server);
  const TestScreen inbox = CollectGold();
  TestGameServer::Pass(8);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(GiftTest, DeliversGoldTogetherWithSafe) {
  MailGold(server, "Toll", R"(, "Safe44": 1)");
  CollectGold();
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  TapThrough();
  TestGameServer::Pass(3);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
}

// The counter is shown above the letters; on a wide display, it covers their close button.
TEST_F(GiftTest, AllowsClosingWhileGoldFlies) {
  MailGold(server);
  Display::SetSize(2400, 1080);
  TestGameServer::Pass(1);
  const SceneObject& bar = ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->OverlayCanvasGroup()->Owner();
  const SceneObject* place = bar.Parent();
  const Vector3 at = bar.Position();
  const TestScreen inbox = CollectGold();
  TestGameServer::Frames([&] { return bar.Parent() == place; });
  TestGameServer::Pass(0.5f);
  inbox.Press("Window/Close");
  TestGameServer::Pass(8);
  EXPECT_FALSE(inbox.IsOpen());
  EXPECT_EQ(bar.Parent(), place);
  EXPECT_NEAR((bar.Position() - at).Magnitude(), 0, 0.01f);
}

TEST_F(GiftTest, ShowsAmountsOfFiveKinds) {
  MailGold(server, "Toll", R"(, "Safe21": 2, "Safe22": 1, "Safe23": 3, "Safe44": 2)");
  const TestScreen inbox = OpenInbox();
  Row("Toll").Press("Open");
  TestGameServer::Pass(0.5f);
  std::vector<std::string> amounts;
  for (const char* view : {"A", "B", "C", "D", "E"}) {
    const std::string gift = "Enclosed/Gifts/" + std::string(view);
    amounts.push_back(inbox.IsShown(gift) ? inbox.Text(gift + "/Amount") : "");
  }
  std::ranges::sort(amounts);
  EXPECT_EQ(amounts, (std::vector<std::string>{"+50", "x1", "x10", "x2", "x3"}));  // safe 44 has 5 tokens
}

TEST_F(GiftTest, DeliversGoodsAfterLostResponse) {
  MailGold(server);
  server.Disturb({.call = "deleteMessage", .what = Fault::LoseResponse});
  CollectGold();
  TestGameServer::Pass(60);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
}

TEST_F(GiftTest, ReportsRefusal) {
  MailGold(server);
  server.Disturb({.call = "RqCRCG", .what = Fault::Refuse});
  CollectGold();
  TestGameServer::Pass(8);
  const TestScreen box(MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>());
  ASSERT_TRUE(box.IsOpen());
  EXPECT_EQ(box.Text("Message"), "What was enclosed could not be handed over.");
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold);
}

TEST_F(GiftTest, RestoresLetterThatServerCouldNotDelete) {
  MailGold(server);
  server.Disturb({.call = "deleteMessage", .what = Fault::Code, .times = 2});
  CollectGold();
  TestGameServer::Pass(60);
  EXPECT_EQ(Stored("GOLD"), gold);
  CloseConnectionError();
  TestScreen(MailboxPanel::Instance()).Press("Close");
  TestGameServer::Pass(1);
  CollectGold();
  TestGameServer::Pass(8);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
}

// The player may be fighting by then.
TEST_F(GiftTest, ReportsNoFailureAfterLettersAreClosed) {
  MailGold(server);
  server.Disturb({.call = "deleteMessage", .what = Fault::LoseResponse, .times = 2});
  CollectGold().Press("Close");
  TestGameServer::Pass(60);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
  CollectGold();
  TestGameServer::Pass(8);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
}

// Deletes the player's last mail and requests its gold.
void CollectOn(OtherDevice& a_device) {
  const std::string key = MailJourneyTest::Mailbox().Mail().back()->Key();
  a_device.Platform("MailboxService/deleteMessage", "&messageKey=" + key);
  const Json order =
      Json::Object({{"ItemID", "QV-QS-BASIC-1"}, {"Quantity", 50}, {"MailKey", key}, {"TransactionRef", key}});
  a_device.Game("QorvStoreAPI/RqCRCG", "a_msg", order);
}

// Also after a lost response, which contained the client's next token.
TEST_F(GiftTest, GivesGoldOnceIfOtherDeviceHasCollectedIt) {
  OtherDevice tablet(server);
  MailGold(server);
  server.Disturb({.call = "getMessagesV2", .what = Fault::LoseResponse});
  TestGameServer::Pass(25);
  CollectOn(tablet);
  CollectGold();
  TestGameServer::Pass(3);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold);
  const TestScreen box = Seen<QorvPlatformMessageBox>();
  EXPECT_EQ(box.Text("Message"), LocalizationText("Server", "SyncErrorBody").Text());
  box.Press("Buttons/Go");
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_TRUE(TransactionReceiptDB::Get().GetOwed().empty());
}

TEST_F(GiftTest, ListsMailOfOtherDeviceAfterReload) {
  OtherDevice tablet(server);
  MailGold(server);
  CollectOn(tablet);
  server.Mail(QorvUserManager::LocalPlayerHandleID(), Json::Object({{"subject", "Hello"}, {"body", "Read on it."}}));
  tablet.Platform("MailboxService/getMessagesV2", "&showUnreadOnly=true&markAsRead=true");
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(15);
  std::vector<std::string> subjects;
  for (const auto& entry : Mailbox().Mail()) subjects.push_back(entry->Subject());
  EXPECT_EQ(subjects, (std::vector<std::string>{"Your letterbox", "Hello"}));
}

TEST_F(GiftTest, CollectsGoldOnFullDisk) {
  MailGold(server);
  const FullDisk disk;
  CollectGold();
  TestGameServer::Pass(8);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
}

TEST_F(GiftTest, KeepsLetterWithoutConnection) {
  MailGold(server);
  const TestScreen inbox = OpenInbox();
  Row("Toll").Press("Open");
  TestGameServer::Pass(0.5f);
  CollectAfterReconnect(inbox);
  TestGameServer::Pass(8);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 50);
  EXPECT_EQ(Stored("GOLD"), gold + 50);
}

TEST_F(GiftTest, CollectsTwoLettersAtOnce) {
  MailGold(server);
  MailGold(server, "Change");
  const TestScreen inbox = OpenInbox();
  server.Disturb({.call = "deleteMessage", .what = Fault::Hold});
  for (const char* letter : {"Toll", "Change"}) {
    Row(letter).Press("Open");
    for (int i = 0; i < 50; ++i) FrameLoop::Step(0.02f);
    inbox.Press("Foot/Collect");
    EXPECT_FALSE(inbox.Find("Foot/Collect")->Get<Button>()->Interactive());
    WaitForCall(server, "MailboxService/deleteMessage");
  }
  server.Release("deleteMessage");
  TestGameServer::Pass(12);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), gold + 100);
  EXPECT_EQ(Stored("GOLD"), gold + 100);
  EXPECT_TRUE(TransactionReceiptDB::Get().GetOwed().empty());
  EXPECT_EQ(MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>().size(), 1U);
}

TEST_F(GiftTest, ClosesDeletedLetter) {
  MailGold(server);
  const TestScreen inbox = OpenInbox();
  Row("Toll").Press("Open");
  TestGameServer::Pass(0.5f);
  Mailbox().DeleteMessage(Mailbox().Mail().back()->Key());
  MailGold(server, "5$ for you_all {now}");
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  Row("5$ for you_all {now}").Press("Open");
  TestGameServer::Pass(0.5f);
  EXPECT_EQ(inbox.Text("Head/Title"), EscapeTags("5$ for you_all {now}"));
}

using InterruptedMailTest = Restarts;

// The program ends after the mail was deleted, but before its goods were requested.
TEST_F(InterruptedMailTest, DeliversGoodsAtNextStart) {
  const auto gold = [&] {
    const Json& amounts = server.Record(QorvUserManager::LocalPlayerHandleID())["Info"]["ResourceAmount"];
    return amounts["m_resources"]["GOLD"].AsInt().value_or(0);
  };
  Play([&] {
    MailGold(server);
    server.Disturb({.call = "deleteMessage", .what = Fault::Hold});
    CollectGold();
    WaitForCall(server, "MailboxService/deleteMessage");
    EXPECT_EQ(gold(), 500);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(15);
    EXPECT_EQ(gold(), 550);
    EXPECT_EQ(MailJourneyTest::Info().GetResourceBalance(Enums::RTYPE::GOLD), 550);
    EXPECT_EQ(MailJourneyTest::Mailbox().Mail().size(), 1U);
  });
}

// The server deletes the mail, but both responses are lost.
TEST_F(InterruptedMailTest, DeliversGoodsAfterLostDeleteResponses) {
  Play([&] {
    MailGold(server);
    server.Disturb({.call = "deleteMessage", .what = Fault::LoseResponse, .times = 2});
    CollectGold();
    TestGameServer::Pass(60);
    EXPECT_EQ(server.Log("done MailboxService/deleteMessage").size(), 2U);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(15);
    EXPECT_EQ(MailJourneyTest::Info().GetResourceBalance(Enums::RTYPE::GOLD), 550);
  });
}

// The server deletes the mail, but both responses are lost. The player collects the letter again.
TEST_F(InterruptedMailTest, RestoresLetterAfterLostDeleteResponses) {
  Play([&] {
    MailGold(server);
    server.Disturb({.call = "deleteMessage", .what = Fault::LoseResponse, .times = 2});
    const TestScreen inbox = CollectGold();
    TestGameServer::Pass(60);
    EXPECT_EQ(MailJourneyTest::Info().GetResourceBalance(Enums::RTYPE::GOLD), 500);
    EXPECT_EQ(MailJourneyTest::Mailbox().Mail().size(), 2U);
    CloseConnectionError();
    inbox.Press("Foot/Collect");
    TestGameServer::Pass(8);
    EXPECT_EQ(MailJourneyTest::Info().GetResourceBalance(Enums::RTYPE::GOLD), 550);
    EXPECT_EQ(MailJourneyTest::Mailbox().Mail().size(), 1U);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(15);
    EXPECT_EQ(MailJourneyTest::Info().GetResourceBalance(Enums::RTYPE::GOLD), 550);
    EXPECT_EQ(MailJourneyTest::Mailbox().Mail().size(), 1U);
  });
}

// The server deletes the mail, but the responses are lost. The program ends before the player tries again.
TEST_F(InterruptedMailTest, KeepsCrateAfterLostDeleteResponses) {
  const auto mails = [] { return MailJourneyTest::Mailbox().Mail().size(); };
  const auto open = [] {
    MailJourneyTest::OpenInbox();
    MailJourneyTest::Row("Crate").Press("Open");
  };
  Play([&] {
    MailCrate(server);
    server.Disturb({.call = "deleteMessage", .what = Fault::LoseResponse, .times = 2});
    open();
    TestGameServer::Pass(60);
    EXPECT_EQ(server.Log("done MailboxService/deleteMessage").size(), 2U);
    EXPECT_EQ(mails(), 2U);
    _exit(testing::Test::HasFailure() ? 1 : 0);
  });
  Play([&] {
    TestGameServer::Pass(5);
    ASSERT_EQ(mails(), 2U);
    open();
    TestGameServer::Pass(5);
    EXPECT_TRUE(SafeOpenUI::IsOpen());
    MailJourneyTest::TapThrough();
    EXPECT_EQ(mails(), 1U);
  });
  Play([&] {
    TestGameServer::Pass(5);
    EXPECT_EQ(mails(), 1U);
  });
}

TEST_F(MailJourneyTest, ReadsAndDeletesLetter) {
  server.Mail(QorvUserManager::LocalPlayerHandleID(),
              Json::Object({{"sender", "writer-3"}, {"subject", "My visit"}, {"body", "I called. <b>B.</b>"}}));
  TestGameServer::Pass(12);
  const TestScreen inbox = OpenInbox();
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  Row("My visit").Press("Open");
  TestGameServer::Pass(0.5f);
  EXPECT_EQ(inbox.Text("Head/Title"), "My visit");
  EXPECT_EQ(inbox.Text("Head/From"), "Grandma Jo");
  EXPECT_TRUE(inbox.Text("Letter/Open/Text").starts_with("I called. <"));  // markup is shown as plain text
  EXPECT_FALSE(inbox.IsShown("Foot/Collect"));
  inbox.Press("Foot/Delete");
  TestGameServer::Pass(1);
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  inbox.Press("Tabs/Friends");
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<FriendsUI>().IsOpen());
  EXPECT_FALSE(inbox.IsOpen());
}

// The client then downloads all mail again.
TEST_F(MailJourneyTest, HighlightsOpenLetterAfterReload) {
  const TestScreen inbox = OpenInbox();
  const auto highlighted = [] {
    std::vector<std::string> subjects;
    for (const MailboxMessageView* view : MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>()) {
      const auto* background = view->Get<ImageSwapper>();
      if (background && background->currentIndex() == 1) subjects.push_back(view->Shown()->Subject());
    }
    return subjects;
  };
  EXPECT_THAT(highlighted(), testing::IsEmpty());
  Row("Your letterbox").Press("Open");
  EXPECT_THAT(highlighted(), testing::ElementsAre("Your letterbox"));
  server.Mail(QorvUserManager::LocalPlayerHandleID(), Json::Object({{"subject", "Hello"}, {"body", "Me again."}}));
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(15);
  EXPECT_TRUE(inbox.IsShown("Letter/Open"));
  EXPECT_THAT(highlighted(), testing::ElementsAre("Your letterbox"));
}

TEST_F(MailJourneyTest, KeepsOpenLetterAfterItExpires) {
  const TestScreen inbox = OpenInbox();
  const int64_t end = (Clock::Utc() + TimeSpan::FromSeconds(30)).ToUnixMilliseconds();
  server.Mail(QorvUserManager::LocalPlayerHandleID(),
              Json::Object({{"sender", "writer-3"}, {"subject", "Soon"}, {"body", "Hurry!"}, {"expirationTime", end}}));
  TestGameServer::Pass(14);
  EXPECT_EQ(Row("Soon").Text("Words/Name"), "Grandma Jo");
  Row("Soon").Press("Open");
  TestGameServer::Pass(1);
  EXPECT_TRUE(inbox.IsShown("Letter/Open"));
  TestGameServer::Pass(25);
  EXPECT_EQ(MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>().size(),
            2U);  // the open letter and one row
  EXPECT_EQ(inbox.Text("Letter/Open/Text"), "Hurry!");
}

TEST_F(MailJourneyTest, HidesMailForClient) {
  const Json action = Json::Parse(R"({"consumed": {"RemovedFromGuild": false}, "RemovedFromGuild": {}})");
  server.Mail(QorvUserManager::LocalPlayerHandleID(),
              Json::Object({{"sender", ""}, {"subject", ""}, {"body", ""}, {"action", action}}));
  TestGameServer::Pass(12);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_EQ(server.Log("done MailboxService/deleteMessage").size(), 1U);
}

// Another player sends a friend request.
struct FriendRequestTest : MailJourneyTest {
  const std::string other = SignIn();

  Json Friends(const std::string& a_call, const std::string& a_fields) const {
    return Json::Parse(server.SendRequest("/mobile/rest/external/" + a_call, a_fields));
  }
  std::string SignIn() const {
    const Json account = Friends("AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other");
    const std::string cid = account["cid"].AsText().value_or("");
    Friends("FriendService/inviteFriend", "cid=" + cid + "&playerId=" + QorvUserManager::LocalPlayerHandleID());
    return cid;
  }
  size_t Count(const char* a_list) const {
    const Json reply = Friends("FriendService/getRelationships", "cid=" + other + "&includeOutgoingInvitations=true");
    return (std::string(a_list) == "friends" ? reply["friends"]["qvfriends"] : reply[a_list]).Items().size();
  }
  static TestScreen Open() {
    QorvUserManager::LocalPlayerHandle()->PollNow();
    TestGameServer::Pass(5);
    const TestScreen inbox = OpenInbox();
    const TestScreen row(MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>().at(1));
    EXPECT_TRUE(row.Text("Name").starts_with("Player "));
    EXPECT_EQ(row.Text("Words/Text"), "Would like to be your friend");
    row.Press("Buttons/Open");
    TestGameServer::Pass(0.5f);
    return inbox;
  }
};

TEST_F(FriendRequestTest, AcceptsRequest) {
  const TestScreen inbox = Open();
  EXPECT_EQ(inbox.Text("Foot/Delete"), "Decline");
  EXPECT_EQ(inbox.Text("Foot/Collect"), "Accept");
  inbox.Press("Foot/Collect");
  TestGameServer::Pass(2);
  EXPECT_EQ(Count("friends"), 1U);
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

TEST_F(FriendRequestTest, AcceptsRequestDespiteLostResponse) {
  const TestScreen inbox = Open();
  server.Disturb({.call = "acceptInvitation", .what = Fault::LoseResponse});
  inbox.Press("Foot/Collect");
  TestGameServer::Pass(6);
  EXPECT_EQ(Count("friends"), 1U);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

TEST_F(FriendRequestTest, RetriesAfterConnectionIsBack) {
  const TestScreen inbox = Open();
  CollectAfterReconnect(inbox);
  TestGameServer::Pass(2);
  EXPECT_EQ(Count("friends"), 1U);
}

TEST_F(FriendRequestTest, AllowsGifts) {
  Open().Press("Foot/Collect");
  TestGameServer::Pass(2);
  TestScreen(MailboxPanel::Instance()).Press("Close");
  Friends("FriendService/sendSocialGift", "cid=" + other);
  const int32_t gold = Stored("GOLD");
  QorvUserManager::LocalPlayerHandle()->PollNow();
  TestGameServer::Pass(5);
  const TestScreen inbox = OpenInbox();
  TestScreen(MainUICanvas::Instance()->Owner().GetAllInChildren<MailboxMessageView>().at(1)).Press("Buttons/Open");
  TestGameServer::Pass(0.5f);
  EXPECT_EQ(inbox.Text("Head/Title"), "Has sent you some gold");
  EXPECT_FALSE(inbox.IsShown("Foot/Delete"));
  const SceneObject& counter = ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->OverlayCanvasGroup()->Owner();
  const SceneObject* place = counter.Parent();
  inbox.Press("Foot/Collect");
  TestGameServer::Pass(1);
  EXPECT_NE(counter.Parent(), place);  // shown above the letters
  TestGameServer::Pass(7);
  EXPECT_EQ(counter.Parent(), place);
  EXPECT_GT(Stored("GOLD"), gold);
  EXPECT_EQ(Info().GetResourceBalance(Enums::RTYPE::GOLD), Stored("GOLD"));
  EXPECT_FALSE(QorvStoreManager::Get().ActiveLootBundle());  // otherwise it would be delivered with the next purchase
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

TEST_F(FriendRequestTest, KeepsGiftAfterLostResponse) {
  Open().Press("Foot/Collect");
  TestGameServer::Pass(2);
  Friends("FriendService/sendSocialGift", "cid=" + other);
  LocalPlayerHandle& player = *QorvUserManager::LocalPlayerHandle();
  const auto poll = [&player] {
    player.PollNow();
    TestGameServer::Pass(5);
    return player.SocialGifts().size();
  };
  EXPECT_EQ(poll(), 1U);
  const int32_t gold = Stored("GOLD");
  server.Disturb({.call = "collectPendingGifts", .what = Fault::LoseResponse});
  for (const size_t left : {1U, 0U}) {
    player.CollectGifts(nullptr, nullptr);
    TestGameServer::Pass(5);
    EXPECT_EQ(poll(), left);
  }
  EXPECT_EQ(Stored("GOLD"), gold + 10);
}

TEST_F(FriendRequestTest, DeclinesRequest) {
  Open().Press("Foot/Delete");
  TestGameServer::Pass(2);
  EXPECT_EQ(Count("friends"), 0U);
  EXPECT_EQ(Count("outgoingInvitations"), 0U);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

TEST_F(FriendRequestTest, BlocksSender) {
  const TestScreen inbox = Open();
  inbox.Press("Foot/Block");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(2);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "You will hear no more from this player.");
  EXPECT_FALSE(inbox.IsShown("Letter/Open"));
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

// The blocked request leaves the list before the service has answered, so the player can open another letter.
TEST_F(FriendRequestTest, KeepsLetterOpenedWhileBlocking) {
  const TestScreen inbox = Open();
  server.Disturb({.call = "blockRelationship", .what = Fault::Hold});
  TestGameServer::SetSilent("blockRelationship", true);
  inbox.Press("Foot/Block");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(2);
  inbox.Press("Mails/Open");
  TestGameServer::Pass(1);
  server.Release("blockRelationship");
  TestGameServer::SetSilent("blockRelationship", false);
  TestGameServer::Pass(2);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), "You will hear no more from this player.");
  EXPECT_TRUE(inbox.IsShown("Letter/Open"));
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
}

TEST_F(FriendRequestTest, ReportsFailedBlockAfterMailboxIsClosed) {
  const TestScreen inbox = Open();
  server.Disturb({.call = "blockRelationship", .what = Fault::Ignore});
  TestGameServer::SetSilent("blockRelationship", true);
  inbox.Press("Foot/Block");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(1);
  inbox.Press("Window/Close");
  TestGameServer::Pass(93);
  TestGameServer::SetSilent("blockRelationship", false);
  EXPECT_FALSE(inbox.IsOpen());
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), LocalizationText("Chat", "BlockError").Text());
}

TEST_F(MailJourneyTest, DescribesPurchasedGoods) {
  Item item;
  item.title = "Box";
  LootBundle bundle;
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards.push_back(New<ResourceReward>(Enums::RTYPE::GOLD, 500));
  const auto tokens = New<CitizenTokenReward>(1, 5);
  tokens->m_convertedTokenAmount = 2;
  rewards->Rewards.push_back(tokens);
  bundle.ReportLootRewards(rewards);
  const Json sent = Json::Parse(QorvMailFactory::CreatePendingPurcahseMessage("", "")->GetJSONForSend());
  EXPECT_EQ(sent["action"].ToText(), R"({"consumed":{"QorvPendingPurchase":false},"QorvPendingPurchase":{}})");
  Mailbox().SendPendingPurchaseMessage(item, bundle);
  TestGameServer::Pass(12);
  const auto notice = As<QorvMailFactory::PendingPurchaseMessage>(Mailbox().Mail().back());
  ASSERT_TRUE(notice);
  EXPECT_EQ(notice->Body(), "It was paid for, and has now arrived:\n    Gold x500\n    Brawler x7");

  bundle.ReportLootPlacedInStorage();
  Mailbox().SendPendingPurchaseMessage(item, bundle);
  TestGameServer::Pass(12);
  const auto next = As<QorvMailFactory::PendingPurchaseMessage>(Mailbox().Mail().back());
  EXPECT_TRUE(next->Body().ends_with("x7\nThe rest of it has letters of its own.")) << next->Body();
}

// A purchased item is stored in the mailbox.
struct StoredMailTest : MailJourneyTest {
  explicit StoredMailTest(const std::string& a_item = R"(StorageSafe, QVClient", "m_safeID": 12, "m_bandID": 1)")
      : MailJourneyTest({.content = ContentWith({{"Trained", R"("m_purchaseStorage": {})",
                                                  R"("m_purchaseStorage": {"m_storedItems": [{"$type": )"
                                                  R"("QorvSim.Common.)" +
                                                      a_item + R"(, "m_itemID": 7, "m_bundleName": "Pack"}]})"}})}) {}
};
struct StoredCrystalsTest : StoredMailTest {
  StoredCrystalsTest()
      : StoredMailTest(R"(StorageCrystalPack, QVClient", "m_genIDs": [1, 1], "m_rarityCount": [0, 2, 0, 0, 0])") {}
};

TEST_F(StoredMailTest, OpensStoredSafeFromRow) {
  TestGameServer::Pass(12);
  ASSERT_EQ(Mailbox().Mail().size(), 2U);
  EXPECT_TRUE(TestScreen(TownHUDUI::Instance()).IsShown("Side/Friends/New"));
  OpenInbox();
  EXPECT_FALSE(MailboxPanel::HasActions());
  const TestScreen row = Row("Silver safe");
  EXPECT_EQ(row.Text("Name"), "Bought: Pack");
  row.Press("Open");
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  ASSERT_TRUE(SafeOpenUI::IsOpen());
  TestGameServer::Pass(3);
  TapThrough();
  TestGameServer::Pass(3);
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  const Json info = server.Record(QorvUserManager::LocalPlayerHandleID())["Info"];
  EXPECT_TRUE(info["m_purchaseStorage"]["m_storedItems"].Items().empty());
  EXPECT_TRUE(server.Log("refused").empty());
}

TEST_F(MailJourneyTest, DoesNotCallGiftBought) {
  MailGold(server, "Toll", R"(, "ChestSafe": 1)");
  CollectGold();
  TestGameServer::Pass(5);
  EXPECT_EQ(Row("Silver safe").Text("Name"), "The shop");
}

TEST_F(StoredMailTest, ShowsSafeAfterMailboxIsClosed) {
  TestGameServer::Pass(12);
  const TestScreen inbox = OpenInbox();
  TestGameServer::SetSilent("ProcessBatch", true);
  server.Disturb({.call = "ProcessBatch", .what = Fault::Hold});
  Row("Silver safe").Press("Open");
  inbox.Press("Close");
  TestGameServer::Pass(1);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  server.Release("ProcessBatch");
  TestGameServer::SetSilent("ProcessBatch", false);
  TestGameServer::Frames([] { return !SafeOpenUI::IsOpen(); });
  ASSERT_TRUE(SafeOpenUI::IsOpen());
  TestGameServer::Pass(3);
  TapThrough();
  TestGameServer::Pass(3);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
}

TEST_F(StoredMailTest, LoadsNoSenderForStoredPurchase) {
  TestGameServer::Pass(12);
  const auto loads = [&] { return server.Log("done AuthService/getAvatarInfo").size(); };
  const size_t before = loads();
  TestGameServer::Pass(12);  // includes another mail check
  EXPECT_EQ(loads(), before);
}

struct TwoStoredPacksTest : StoredMailTest {
  TwoStoredPacksTest()
      : StoredMailTest(R"(StorageCrystalPack, QVClient", "m_genIDs": [1, 1], "m_rarityCount": [0, 2, 0, 0, 0],
                          "m_itemID": 6, "m_bundleName": "Sack"}, {"$type": "QorvSim.Common.StorageCrystalPack, QVClient",
                          "m_genIDs": [1, 1, 1], "m_rarityCount": [0, 3, 0, 0, 0])") {}

  // Opens the meteors of both packs, which are shown in turn.
  static void OpenMeteors() {
    const auto meteor = [] { return MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>(); };
    for (const size_t count : {2U, 3U}) {
      TestGameServer::Frames([&] { return !meteor(); });
      TestGameServer::Pass(10);
      ASSERT_TRUE(meteor());
      const std::vector<CrystalRewardEntry*> cards = meteor()->Owner().GetAllInChildren<CrystalRewardEntry>();
      EXPECT_EQ(cards.size(), count);
      for (const CrystalRewardEntry* card : cards) TestScreen(card).Press("");
      TestGameServer::Pass(4);
      TestScreen(meteor()).Press("Close");
      TestGameServer::Pass(2);
    }
    EXPECT_FALSE(meteor());
  }
};

TEST_F(TwoStoredPacksTest, ShowsCrystalsOfBothPacksInTurn) {
  TestGameServer::Pass(12);
  OpenInbox();
  TestGameServer::SetSilent("GenerateStorageCrystalPack", true);
  server.Disturb({.call = "GenerateStorageCrystalPack", .what = Fault::Hold});
  Row("2 COMMON crystals").Press("Open");
  TestGameServer::Pass(0.3f);
  Row("3 COMMON crystals").Press("Open");
  TestGameServer::Pass(0.3f);
  server.Release("GenerateStorageCrystalPack");
  TestGameServer::SetSilent("GenerateStorageCrystalPack", false);
  OpenMeteors();
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  TestScreen(MailboxPanel::Instance()).Press("Close");
}

TEST_F(TwoStoredPacksTest, ShowsCrystalsAfterMailboxIsClosed) {
  TestGameServer::Pass(12);
  const TestScreen inbox = OpenInbox();
  TestGameServer::SetSilent("GenerateStorageCrystalPack", true);
  server.Disturb({.call = "GenerateStorageCrystalPack", .what = Fault::Hold});
  for (const char* pack : {"2 COMMON crystals", "3 COMMON crystals"}) {
    Row(pack).Press("Open");
    TestGameServer::Pass(0.3f);
  }
  inbox.Press("Close");
  TestGameServer::Pass(1);
  const TestScreen friends = OpenFriends();
  server.Release("GenerateStorageCrystalPack");
  TestGameServer::SetSilent("GenerateStorageCrystalPack", false);
  TestGameServer::Pass(5);
  EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>());  // does not cover another screen
  friends.Press("Window/Close");
  OpenMeteors();
}

// The parameter tells whether the player closes the mailbox before the response arrives.
struct CollectedCrystalsTest : StoredCrystalsTest, testing::WithParamInterface<bool> {};

TEST_P(CollectedCrystalsTest, RemovesPackThatWasCollectedOnOtherDevice) {
  TestGameServer::Pass(12);
  const TestScreen inbox = OpenInbox();
  const auto message = New<GenerateStorageCrystalPackMessage>();
  message->CrystalPack = As<StorageCrystalPack>(Info().PurchaseStorage->m_storedItems.at(0));
  OtherDevice(server).Game("CrystalAPI/GenerateStorageCrystalPack", "a_message", message);
  Row("2 COMMON crystals").Press("Open");
  if (GetParam()) inbox.Press("Close");
  TestGameServer::Pass(3);
  EXPECT_EQ(MainUICanvas::Instance()->Owner().GetAllInChildren<QorvPlatformMessageBox>().size(), 1U);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"), LocalizationText("Server", "SyncErrorBody").Text());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
}
INSTANTIATE_TEST_SUITE_P(Closed, CollectedCrystalsTest, testing::Bool());

TEST_F(StoredCrystalsTest, ShowsMeteorOnlyAfterResponse) {
  TestGameServer::Pass(12);
  OpenInbox();
  server.Disturb({.call = "GenerateStorageCrystalPack", .what = Fault::Hold});
  Row("2 COMMON crystals").Press("Open");
  WaitForCall(server, "CrystalAPI/GenerateStorageCrystalPack");
  const auto meteor = [] { return MainUICanvas::Instance()->Owner().GetInChildren<OpenMeteorUI>(); };
  EXPECT_FALSE(meteor());
  server.Release("GenerateStorageCrystalPack");
  TestGameServer::Frames([&] { return !meteor(); });
  TestGameServer::Pass(10);
  ASSERT_TRUE(meteor());
  for (CrystalRewardEntry* card : meteor()->Owner().GetAllInChildren<CrystalRewardEntry>()) TestScreen(card).Press("");
  TestGameServer::Pass(4);
  TestScreen(meteor()).Press("Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(meteor());
  EXPECT_EQ(Mailbox().Mail().size(), 1U);
  TestScreen(MailboxPanel::Instance()).Press("Close");
}

}  // namespace
}  // namespace qorv
