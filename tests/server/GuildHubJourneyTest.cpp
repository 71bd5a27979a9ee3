// The guild's chat screen: members write messages, request tokens and donate them.
#include <gmock/gmock.h>

#include <algorithm>

#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "engine/screen/Button.h"
#include "engine/screen/Canvas.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/chat/GuildChatNotificationPoller.h"
#include "services/friends/QorvUserManager.h"
#include "services/mailbox/MailboxManager.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "tests/server/GuildJourney.h"
#include "tests/server/OtherDevice.h"
#include "tests/server/Restarts.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/chat/ChatMessageEntry.h"
#include "ui/events/ProgressBanners.h"
#include "ui/friends/PlayerProfileDetailsUI.h"
#include "ui/guild/DonationsReceivedNotificationUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildCreateEditUI.h"
#include "ui/guild/GuildEventNotificationUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMembersUI.h"
#include "ui/guild/GuildSafeView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/guild/TokenActionsUI.h"
#include "ui/guild/TokenRequestPickerUI.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

using Texts = std::vector<std::string>;

struct GuildHubJourneyTest : GuildJourney {
  explicit GuildHubJourneyTest(const Edit& a_army = SmallArmy()) : GuildJourney("500", a_army) {}

  static TestScreen Town() { return TestScreen(TownHUDUI::Instance()); }
  static TestScreen Hub() { return Seen<GuildChatView>(); }
  // Lets the guild master remove the player. A message box must appear, and the guild's chat must close.
  static void ExpectRemovalBy(const GuildMate& a_master) {
    a_master.Remove(GuildManager::LocalPlayerHandleID());
    Guilds().ForceGuildInfoUpdate();
    TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
    TestGameServer::Pass(3);
    Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
    TestGameServer::Pass(3);
    EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
    EXPECT_FALSE(GuildChatView::Instance());
    EXPECT_TRUE(Seen<GuildSearchUI>().IsOpen()) << "the guild search must open";
  }
  // Returns the visible lines from top to bottom.
  static Texts Lines() {
    Texts lines;
    for (ChatMessageEntry* entry : Hub().Top()->GetAllInChildren<ChatMessageEntry>(false)) {
      const TestScreen line(entry);
      for (const char* text : {"Bubble/Text", "Notice/Text", "Bulletin/Text", "Request/Words/Done/Caption"}) {
        if (line.IsShown(text)) lines.push_back(line.Text(text));
      }
      if (line.IsShown("Request/Loading")) lines.push_back("...");
    }
    return lines;
  }
  static Texts Concat(Texts a_before, const Texts& a_new) {
    a_before.insert(a_before.end(), a_new.begin(), a_new.end());
    return a_before;
  }
  static void RequestTokens() {
    Hub().Press("Tokens/Ask");
    TestGameServer::Pass(2);
    Seen<TokenRequestPickerUI>().Press("List/ArsenalTokenEntry(Clone)");
    TestGameServer::Pass(1);
    Seen<TokenActionsUI>().Press("Buttons/Ask");
    PassPolls(2);
  }
  static int32_t Tokens() {
    return Game().Player->Data->Town->GetCitizenDataByID(GuildMate::c_brawler)->RewardTokens();
  }
  int32_t TokensOnServer() const {
    const Json record = server.Record(GuildManager::LocalPlayerHandleID());
    return record["Town"]["AllCitizens"][0]["TOK"].AsInt().value_or(0);
  }
  static int32_t ShownGold() { return ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(); }
  static void PassPolls(int a_count) { TestGameServer::Pass(10.5f * static_cast<float>(a_count)); }
  static void PressJoin(const std::string& a_guild) {
    if (a_guild.empty()) return Seen<GuildSearchUI>().Press("Guilds/Join");  // the first guild in the list
    for (GuildInfoView* card : Seen<GuildSearchUI>().Top()->GetAllInChildren<GuildInfoView>(false)) {
      if (card->GuildInfo() && card->GuildInfo()->Name == a_guild) return TestScreen(card).Press("Join");
    }
    ADD_FAILURE() << a_guild << " is not in the list";
  }
  static void Join(const std::string& a_guild = "") {
    if (Seen<GuildSearchUI>().IsOpen()) {  // its list is outdated
      SeenScreen::PressBack();
      TestGameServer::Pass(1);
    }
    Town().Press("Buttons/Friends");
    TestGameServer::Frames([] { return !Seen<GuildSearchUI>().IsOpen(); });
    TestGameServer::Frames([] { return !Seen<GuildSearchUI>().Get<GuildSearchUI>()->LoadingComplete(); });
    TestGameServer::Pass(1);
    PressJoin(a_guild);
    TestGameServer::Frames([] { return !GuildChatView::Instance(); });
    TestGameServer::Pass(2);
  }
};

struct GuildRestartTest : Restarts {
  GuildRestartTest() : Restarts({.content = Journey::ContentWith({GuildJourney::Experienced()})}) {}
};

struct FewTokensJourneyTest : GuildHubJourneyTest {
  FewTokensJourneyTest() : GuildHubJourneyTest({"Trained", "\"LVL\": 1, \"TOK\": 0", "\"LVL\":  1, \"TOK\": 2"}) {}
};

}  // namespace

TEST_F(GuildHubJourneyTest, ReadsWritesAndRequestsTokensAfterJoining) {
  Join();
  const Texts before = Lines();
  // In any order: lines are sorted by time, and the clocks of client and server differ in tests.
  EXPECT_THAT(before,
              testing::UnorderedElementsAre("Who watches the north gate tonight?",
                                            testing::HasSubstr("has joined the guild."), "Bring your own hammer."));
  Hub().Type("Write/Field", "Me!");
  Hub().Press("Write/Send");
  server.Forward(60);  // keeps the server's clock in step
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::UnorderedElementsAreArray(Concat(before, {"Me!"})));

  Hub().Press("Tokens/Ask");
  TestGameServer::Pass(2);
  Seen<TokenRequestPickerUI>().Press("List/ArsenalTokenEntry(Clone)");
  TestGameServer::Pass(1);
  Seen<TokenActionsUI>().Press("Buttons/Ask");
  TestGameServer::Pass(0.5f);
  EXPECT_FALSE(Seen<TokenRequestPickerUI>().IsOpen());
  EXPECT_EQ(Lines().size(), before.size() + 2);  // a placeholder, or already the request
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::UnorderedElementsAreArray(Concat(before, {"Me!", "0/10"})));
  EXPECT_TRUE(Hub().IsShown("Tokens/Asked"));
  EXPECT_EQ(Hub().Text("Tokens/Timer/Time"), "7h 59m");
  EXPECT_FALSE(GuildChatView::CanRequestTokens());
}

TEST_F(GuildHubJourneyTest, OpensGuildAfterLostUpdate) {
  server.Disturb({.call = "UpdatePlayerGuildState", .what = Fault::LoseResponse});
  Join();
  EXPECT_TRUE(GuildChatView::Instance());
}

// The picker's units are those of the player before the reload.
TEST_F(GuildHubJourneyTest, ClosesTokenPickerWhenPlayerIsReloaded) {
  Join();
  Hub().Press("Tokens/Ask");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<TokenRequestPickerUI>().IsOpen());
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(3);
  EXPECT_FALSE(Seen<TokenRequestPickerUI>().IsOpen());
  RequestTokens();
  EXPECT_TRUE(Hub().IsShown("Tokens/Asked"));
}

TEST_F(GuildHubJourneyTest, RetriesLostMessageOfTokenRequest) {
  Join();
  server.Disturb({.call = "postMessage", .what = Fault::Code});
  RequestTokens();
  PassPolls(2);
  UpdateGuild();
  TestGameServer::Pass(1);
  EXPECT_THAT(Lines(), testing::Contains("0/10"));
  EXPECT_THAT(Lines(), testing::Not(testing::Contains("...")));
}

TEST_F(GuildHubJourneyTest, PostsTokenRequestOnceAfterLostResponse) {
  Join();
  server.Disturb({.call = "MakeTokenRequest", .what = Fault::LoseResponse, .times = 4});
  RequestTokens();
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  server.Disturb({.call = "postMessage", .what = Fault::Code, .times = 4});
  for (int updates = 0; updates < 4; ++updates) {
    UpdateGuild();
    PassPolls(2);
  }
  EXPECT_EQ(std::ranges::count(Lines(), "0/10"), 1);
  EXPECT_EQ(server.Log("done ChatService/postMessage").size(), 1U);
}

TEST_F(GuildHubJourneyTest, NamesDonorAndAddsTokens) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  RequestTokens();
  const TokenRequest* request =
      Guilds().LocalGuildInfo()->FindTokenRequestForPlayer(GuildManager::LocalPlayerHandleID());
  ASSERT_TRUE(request);
  const int32_t before = Tokens();
  mate.Give(request->m_id.ToString(), 3);
  Hub().Press("Window/Close");
  TestGameServer::Pass(1);
  UpdateGuild();
  TestGameServer::Frames([] { return !Seen<ProgressNotificationDonationUI>().IsOpen(); });
  TestGameServer::Pass(1);
  EXPECT_EQ(Tokens(), before + 3);
  Seen<ProgressNotificationDonationUI>().Press("View");
  TestGameServer::Pass(2);
  const TestScreen givers = Seen<DonationsReceivedNotificationUI>();
  EXPECT_EQ(givers.Text("Givers/Given"), "x3");
  EXPECT_NE(givers.Text("Givers/Name"), "");
  EXPECT_EQ(givers.Text("State/Done/Caption"), "3/10");
  givers.Press("Window/Close");
  TestGameServer::Pass(1);
  UpdateGuild();
  WaitUntilIdle();
  EXPECT_EQ(Tokens(), before + 3);
  EXPECT_EQ(TokensOnServer(), before + 3);
  server.Kill();
  server.Start();
  EXPECT_EQ(TokensOnServer(), before + 3);
}

TEST_F(GuildHubJourneyTest, AddsDonatedTokensBeforePlayerLeaves) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  RequestTokens();
  const TokenRequest* request =
      Guilds().LocalGuildInfo()->FindTokenRequestForPlayer(GuildManager::LocalPlayerHandleID());
  ASSERT_TRUE(request);
  const int32_t before = Tokens();
  mate.Give(request->m_id.ToString(), 3);
  Hub().Press("Side/Second/Edit");
  TestGameServer::Pass(2);
  Seen<GuildCreateEditUI>().Press("Look/Leave");
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  TestGameServer::Pass(2);
  EXPECT_FALSE(Guilds().LocalPlayerIsGuildMember());
  EXPECT_EQ(Tokens(), before + 3);
}

TEST_F(GuildHubJourneyTest, DonatesWithOneTap) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  UpdateGuild();
  PassPolls(1);
  EXPECT_THAT(Lines(), testing::Contains("0/10"));

  const int32_t tokens = Tokens();
  const int32_t gold = Gold();
  Hub().Press("Request/Give/Donate");
  TestGameServer::Frames([&] { return Tokens() == tokens; });
  TestGameServer::Pass(4);
  EXPECT_THAT(Lines(), testing::Contains("1/10"));
  EXPECT_GT(Gold(), gold);
  EXPECT_EQ(ShownGold(), Gold());
  WaitUntilIdle();
  server.Kill();
  server.Start();
  EXPECT_EQ(Tokens(), tokens - 1);
  ExpectSameOn(server);
}

TEST_F(GuildHubJourneyTest, ShowsOwnProgressAfterDonating) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(5));
  RequestTokens();
  EXPECT_THAT(Lines(), testing::IsSupersetOf({"0/5", "0/10"}));
  const TokenRequest* request =
      Guilds().LocalGuildInfo()->FindTokenRequestForPlayer(GuildManager::LocalPlayerHandleID());
  ASSERT_TRUE(request);
  mate.Give(request->m_id.ToString(), 3);
  Hub().Press("Request/Give/Donate");
  TestGameServer::Pass(4);
  EXPECT_THAT(Lines(), testing::IsSupersetOf({"1/5", "3/10"}));
}

TEST_F(FewTokensJourneyTest, DonatesOnlyOwnedTokensOnQuickTaps) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  const GuildMate other(server, "other", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  other.PostTokenRequest(other.RequestTokens(10));
  UpdateGuild();
  PassPolls(1);
  const auto countOpen = [] {  // number of requests that the player can donate to
    return std::ranges::count_if(Hub().Top()->GetAllInChildren<Button>(false), [](const Button* a_button) {
      return a_button->Owner().Name() == "Donate" && a_button->Interactive();
    });
  };
  EXPECT_EQ(countOpen(), 2);
  const SceneObject* button = Hub().Find("Request/Give/Donate");
  ASSERT_TRUE(button);
  int taps = 0;
  for (; taps < 3 && button->Get<Button>()->Interactive(); ++taps) Hub().Press("Request/Give/Donate");
  EXPECT_EQ(taps, 2);
  EXPECT_EQ(countOpen(), 0);
  TestGameServer::Pass(4);
  EXPECT_EQ(countOpen(), 0);
  EXPECT_EQ(Hub().Text("Side/Guild/Given/Number"), "2");
  EXPECT_THAT(Lines(), testing::Contains("2/10"));
  EXPECT_EQ(Tokens(), 0);
}

TEST_F(FewTokensJourneyTest, LimitsDonationsWhileAnotherIsSent) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  UpdateGuild();
  PassPolls(1);
  server.Disturb({.call = "UpdatePlayerGuildState", .what = Fault::Hold});
  TestGameServer::SetSilent("UpdatePlayerGuildState", true);
  Hub().Press("Request/Give/Donate");
  TestGameServer::Pass(0.2f);
  Hub().Press("Request/Give/Donate");  // queued until the response
  const auto canDonate = [] { return Hub().Find("Request/Give/Donate")->Get<Button>()->Interactive(); };
  GuildManager::OnGuildMembersUpdated.Raise();  // updates the line
  EXPECT_FALSE(canDonate());
  server.Release("UpdatePlayerGuildState");
  TestGameServer::SetSilent("UpdatePlayerGuildState", false);
  TestGameServer::Frames([] { return Tokens() == 2; });
  EXPECT_FALSE(canDonate());
  TestGameServer::Pass(4);
  EXPECT_EQ(Tokens(), 0);
}

TEST_F(GuildHubJourneyTest, ShowsProgressAfterRefusedDonation) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  GuildMate other(server, "other", Guilds().LocalPlayerGuildID());
  const std::string request = mate.RequestTokens(1);
  mate.PostTokenRequest(request);
  UpdateGuild();
  PassPolls(1);
  other.Give(request, 1);
  const int32_t tokens = Tokens();
  Hub().Press("Request/Give/Donate");
  TestGameServer::Pass(4);
  EXPECT_THAT(Lines(), testing::Contains("1/1"));
  EXPECT_EQ(Tokens(), tokens);
}

// Whatever happens to the donation, the gold counter works again after the next guild update.
TEST_F(GuildHubJourneyTest, UpdatesGoldAfterFailedDonation) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  UpdateGuild();
  PassPolls(1);
  constexpr const char* c_call = "UpdatePlayerGuildState";
  for (const Fault& fault : {Fault{.call = c_call, .what = Fault::Refuse, .code = 1, .text = "BadParameters"},
                             Fault{.call = c_call, .what = Fault::Delay, .seconds = 1}}) {
    server.Disturb(fault);
    Hub().Press("Request/Give/Donate");
    TestGameServer::Pass(8);
    if (Seen<QorvPlatformMessageBox>().IsOpen()) SeenScreen::PressBack();
    UpdateGuild();
    TestGameServer::Pass(4);
    Game().Player->Data->Info->IncrementResource(Enums::RTYPE::GOLD, 1, New<PurchaseInfo>(LedgerReason::Reward).Get());
    TestGameServer::Pass(2);
    EXPECT_EQ(ShownGold(), Gold());
    EXPECT_EQ(Tokens(), TokensOnServer());
  }
  Hub().Press("Request/Give/Donate");
  Hub().Press("Window/Close");
  TestGameServer::Pass(10);
  EXPECT_EQ(ShownGold(), Gold());
  EXPECT_EQ(Tokens(), TokensOnServer());
}

// The client checks the number of owned tokens itself, so its copy of the player must be outdated.
TEST_F(FewTokensJourneyTest, UpdatesTokensThatWereDonatedOnOtherDevice) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  const std::string request = mate.RequestTokens(10);
  mate.PostTokenRequest(request);
  UpdateGuild();
  PassPolls(1);
  ASSERT_EQ(Tokens(), 2);
  const Json gift = Json::Object({{"m_requestID", Json::Object({{"m_ID", request}})}, {"m_amount", 2}});
  OtherDevice(server).Game("QorvGuildAPI/UpdatePlayerGuildState", "a_msg",
                           Json::Object({{"DonateList", Json::Array({gift})}}));
  Hub().Press("Request/Give/Donate");
  TestGameServer::Pass(8);
  EXPECT_EQ(Tokens(), 0);
  EXPECT_EQ(TokensOnServer(), 0);
  EXPECT_EQ(Gold(), GoldOnServer());
}

TEST_F(GuildHubJourneyTest, OpensGuildThatWasJoinedOnOtherDevice) {
  const GuildMate founder(server, "founder");
  Town().Press("Buttons/Friends");
  TestGameServer::Frames([] { return !Seen<GuildSearchUI>().IsOpen(); });
  TestGameServer::Frames([] { return !Seen<GuildSearchUI>().Get<GuildSearchUI>()->LoadingComplete(); });
  TestGameServer::Pass(1);
  const Json message =
      Json::Object({{"GuildID", founder.Guild()}, {"PlayerID", QorvUserManager::LocalPlayerHandleID()}});
  OtherDevice(server).Game("QorvGuildAPI/AddMember", "a_data", message);
  PressJoin("Road Wardens");
  TestGameServer::Pass(5);
  EXPECT_EQ(Seen<QorvPlatformMessageBox>().Text("Message"),
            LocalizationText("GuildError", "JoinerInOtherGuild").Text());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  TestGameServer::Pass(3);
  EXPECT_TRUE(GuildChatView::Instance());
  EXPECT_EQ(Guilds().LocalGuildInfo()->Name, "Oaks");
}

TEST_F(GuildHubJourneyTest, CountsMessagesWhileClosed) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  RequestTokens();
  Hub().Press("Third/Mail");
  TestGameServer::Pass(2);
  MailboxManager& letters = MailboxManager::Get();  // mail would be shown first
  while (letters.HasMail()) letters.CollectMessage(letters.Mail().front()->Key(), true);
  EXPECT_FALSE(GuildChatView::Instance());
  SeenScreen::PressBack();
  PassPolls(2);
  const auto& poller = GuildChatNotificationPoller::Get();
  EXPECT_EQ(poller.NumUnreadMessages, 0);
  mate.PostMessage("One");
  mate.PostMessage("Two");
  QorvChat::SendChatMessage(Guilds().GuildMemberChatChannel(), "Me");
  PassPolls(2);
  EXPECT_EQ(poller.NumUnreadMessages, 2);
  TownHUDUI::Get().ShowSocialNotification();
  EXPECT_EQ(Town().Text("Buttons/Friends/New"), "2");
  Town().Press("Buttons/Friends");
  TestGameServer::Pass(2);
  EXPECT_EQ(poller.NumUnreadMessages, 0);
  EXPECT_THAT(Lines(), testing::IsSupersetOf({"One", "Two", "Me"}));
  Hub().Press("Window/Close");
  PassPolls(2);
  EXPECT_EQ(poller.NumUnreadMessages, 0);
}

TEST_F(GuildHubJourneyTest, CountsMessagesAfterChatWasDisabled) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  Hub().Press("Window/Close");
  PassPolls(1);
  server.Disturb({.call = "getMessages", .what = Fault::Refuse, .code = 222});
  PassPolls(1);
  EXPECT_FALSE(QorvChat::Initialized());
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  AdvanceServer(6 * 60);
  TownClientManager::Get().ReturnHome();
  TestGameServer::Pass(2);
  ASSERT_TRUE(QorvChat::Initialized());
  UpdateGuild();
  PassPolls(1);
  const int32_t& unread = GuildChatNotificationPoller::Get().NumUnreadMessages;
  const int32_t before = unread;
  mate.PostMessage("One");
  PassPolls(2);
  EXPECT_EQ(unread, before + 1);
}

// The player is removed and joins another guild between two updates.
TEST_F(GuildHubJourneyTest, CountsMessagesOfNextGuild) {
  const GuildMate former(server, "former");
  const GuildMate next(server, "next", "", "Elms");
  Join("Oaks");
  Hub().Press("Window/Close");
  PassPolls(1);
  former.Remove(GuildManager::LocalPlayerHandleID());
  next.Add(GuildManager::LocalPlayerHandleID());
  UpdateGuild();
  ASSERT_EQ(Guilds().LocalGuildInfo()->Name, "Elms");
  PassPolls(2);
  const int32_t& unread = GuildChatNotificationPoller::Get().NumUnreadMessages;
  const int32_t before = unread;
  next.PostMessage("One");
  PassPolls(2);
  EXPECT_EQ(unread, before + 1);
}

TEST_F(GuildHubJourneyTest, NotifiesRemovedMemberOnce) {
  const GuildMate master(server, "mate");
  Join();
  ASSERT_EQ(Guilds().LocalGuildInfo()->Name, "Oaks");
  Hub().Press("First/Members");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<GuildMembersUI>().IsOpen());
  Seen<GuildMembersUI>().Press("List/GuildMemberRow(Clone)");
  TestGameServer::Pass(2);
  ExpectRemovalBy(master);
  EXPECT_FALSE(Seen<GuildMembersUI>().IsOpen());
  EXPECT_FALSE(Seen<PlayerProfileDetailsUI>().IsOpen());
}

TEST_F(GuildRestartTest, NotifiesMemberRemovedWhileGameIsClosed) {
  const GuildMate master(server, "mate");
  Play([&] {
    const std::string player = GuildManager::LocalPlayerHandleID();
    master.Add(player);
    GuildJourney::Guilds().ForceUpdatePlayerGuildState(true);
    TestGameServer::Frames([] { return !GuildJourney::Guilds().LocalGuildInfo(); });
    master.Remove(player);
  });
  const auto box = [] { return Journey::Seen<QorvPlatformMessageBox>(); };
  Play([&] {
    TestGameServer::Frames([&] { return !box().IsOpen(); });
    EXPECT_EQ(box().Text("Title"), LocSettings::Current().RemovedFromGuildTitle()->Text());
    box().Press("Buttons/Go");
    TestGameServer::Pass(15);
    EXPECT_FALSE(box().IsOpen());
  });
}

// The mail about the removal arrives after the restart.
TEST_F(GuildRestartTest, DoesNotRepeatNoticeOfRemovalAfterRestart) {
  const GuildMate master(server, "mate");
  const auto box = [] { return Journey::Seen<QorvPlatformMessageBox>(); };
  Play([&] {
    const std::string player = GuildManager::LocalPlayerHandleID();
    master.Add(player);
    GuildJourney::Guilds().ForceUpdatePlayerGuildState(true);
    TestGameServer::Frames([] { return !GuildJourney::Guilds().LocalGuildInfo(); });
    MailboxManager::Get().PauseMailCheck();
    master.Remove(player);
    GuildJourney::Guilds().ForceUpdatePlayerGuildState(false);
    TestGameServer::Frames([&] { return !box().IsOpen(); });
  });
  Play([&] {
    TestGameServer::Pass(15);
    EXPECT_FALSE(box().IsOpen());
  });
}

TEST_F(GuildRestartTest, NotifiesMemberAcceptedAndRemovedWhileGameIsClosed) {
  const GuildMate master(server, "mate");
  Play([&] {
    const std::string player = GuildManager::LocalPlayerHandleID();
    const std::string guild = master.Guild();
    GuildJourney::Guilds().RequestMembership(guild, nullptr, nullptr);
    TestGameServer::Pass(2);
    master.Call("QorvGuildAPI/UpdateRequest", "a_data",
                Json::Object({{"GuildID", guild}, {"PlayerID", player}, {"Action", 0}}));
    master.Remove(player);
  });
  Play([&] {
    TestGameServer::Pass(15);
    EXPECT_EQ(Journey::Seen<QorvPlatformMessageBox>().Text("Title"),
              LocSettings::Current().RemovedFromGuildTitle()->Text());
  });
}

TEST_F(GuildHubJourneyTest, ClosesGuildScreensWhenMemberIsRemoved) {
  const GuildMate other(server, "other", "", "Elms");
  for (const char* way : {"Tokens/Ask", "Side/Safe", "Second/Others"}) {
    SCOPED_TRACE(way);
    const GuildMate master(server, way, "", way);
    Join(way);
    Hub().Press(way);
    TestGameServer::Pass(2);
    ExpectRemovalBy(master);
    EXPECT_FALSE(Seen<TokenRequestPickerUI>().IsOpen());
    EXPECT_FALSE(Seen<GuildSafeView>().IsOpen());
    if (HasFailure()) return;
  }
  PressJoin("Elms");
  TestGameServer::Pass(3);
  EXPECT_TRUE(GuildChatView::Instance());
}

// The form for the guild's description then founds a new one.
TEST_F(GuildHubJourneyTest, KeepsOnlyFormWhenMemberIsRemovedWhileEditing) {
  const GuildMate master(server, "mate");
  Join("Oaks");
  Hub().Press("Second/Edit");
  TestGameServer::Pass(2);
  master.Remove(GuildManager::LocalPlayerHandleID());
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  TestGameServer::Pass(3);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<GuildCreateEditUI>().IsOpen());
  EXPECT_FALSE(Seen<GuildSearchUI>().IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<GuildCreateEditUI>().IsOpen());
}

TEST_F(GuildHubJourneyTest, OpensGuildOnceRequestIsAccepted) {
  const GuildMate master(server, "mate");
  Join();
  const std::string guild = Guilds().LocalPlayerGuildID();
  Guilds().LeaveGuild(nullptr, nullptr);
  TestGameServer::Pass(2);
  ASSERT_FALSE(Guilds().LocalPlayerIsGuildMember());
  Guilds().RequestMembership(guild, nullptr, nullptr);
  const GuildMate stranger(server, "other");
  TestGameServer::Pass(2);
  if (!Seen<GuildSearchUI>().IsOpen()) Town().Press("Buttons/Friends");
  TestGameServer::Pass(3);
  const auto canJoin = [] {
    const std::vector<Button*> buttons = Seen<GuildSearchUI>().Top()->GetAllInChildren<Button>(false);
    return std::ranges::any_of(
        buttons, [](const Button* a_button) { return a_button->Owner().Name() == "Join" && a_button->Interactive(); });
  };
  EXPECT_TRUE(canJoin());
  const std::string player = GuildManager::LocalPlayerHandleID();
  master.Call("QorvGuildAPI/UpdateRequest", "a_data",
              Json::Object({{"GuildID", guild}, {"PlayerID", player}, {"Action", 0}}));
  PassPolls(3);
  EXPECT_TRUE(Guilds().LocalPlayerIsGuildMember());
  EXPECT_FALSE(Seen<GuildSearchUI>().IsOpen());
  ASSERT_TRUE(GuildChatView::Instance());
  Hub().Press("Window/Close");
  TestGameServer::Pass(2);
  // The link leads to the list of members, which also shows join requests.
  QorvSimClient::Get().ProcessDeepLinkURL("game://guildrequest/somebody");
  TestGameServer::Pass(2);
  EXPECT_TRUE(GuildChatView::Instance());
}

TEST_F(GuildHubJourneyTest, ShowsOnlyMessagesOfCurrentGuild) {
  const GuildMate first(server, "mate");
  Join();
  const std::string player = GuildManager::LocalPlayerHandleID();
  const std::string guild = Guilds().LocalPlayerGuildID();
  first.PostMessage("Of the Elms");
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::Contains("Of the Elms"));
  const Json renamed = Json::Object({{"GuildID", guild}, {"UpdatedProperties", Json::Object({{"name", "Elms"}})}});
  first.Call("QorvGuildAPI/CSREditGuild", "a_data", renamed);
  const GuildMate second(server, "other");
  second.PostMessage("Of the Oaks");
  first.Remove(player);
  const std::string next = std::to_string(std::stoi(guild) + 1);
  second.Call("QorvGuildAPI/AddMember", "a_data", Json::Object({{"GuildID", next}, {"PlayerID", player}}));
  UpdateGuild();
  PassPolls(2);
  EXPECT_EQ(Guilds().LocalGuildInfo()->Name, "Oaks");
  EXPECT_THAT(Lines(), testing::Contains("Of the Oaks"));
  EXPECT_THAT(Lines(), testing::Not(testing::Contains("Of the Elms")));
}

// The screen that opens the picker sends the request, and closes itself.
TEST_F(GuildHubJourneyTest, ClosesTokenPickerWhenResourceBarIsTapped) {
  Join();
  Hub().Press("Tokens/Ask");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<TokenRequestPickerUI>().IsOpen());
  ResourceBarPanel::OnResourceClicked.Raise();
  TestGameServer::Pass(2);
  EXPECT_FALSE(Seen<TokenRequestPickerUI>().IsOpen());
}

TEST_F(GuildHubJourneyTest, ReturnsToMemberListAfterVisit) {
  const GuildMate master(server, "mate");
  Join();
  InterfaceRef<IPlatformUserProfile> mate;
  QorvUserManager::Get().FindUserByName("Rival", [&](const PlatformUsers& a_users) { mate = a_users.at(0); });
  TestGameServer::Frames([&] { return !mate; });
  Hub().Press("Window/Close");
  TestGameServer::Pass(1);
  const auto visit = [&mate] {
    WorldRegionTownNameHUDUI::Get().VisitFriendTownClicked(As<IAuthUser>(mate.Holder()), true);
    Wait([] { return TownClientManager::Get().TownMode() != TownMode::GuildMate; });
  };
  const auto goHome = [] {
    WorldRegionTownNameHUDUI::Get().HomeButtonClicked();
    Wait([] { return TownClientManager::Get().TownMode() != TownMode::Home; });
  };
  visit();
  goHome();
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<GuildMembersUI>().IsOpen());
  const Canvas& plate = *TestScreen(WorldRegionTownNameHUDUI::Instance()).Find("Town")->Get<Canvas>();
  EXPECT_FALSE(plate.OwnOrder()) << "the name plate must not cover the list";
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  EXPECT_TRUE(GuildChatView::Instance());
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  EXPECT_FALSE(GuildChatView::Instance());

  visit();
  master.Remove(GuildManager::LocalPlayerHandleID());
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  TestGameServer::Pass(1);
  Seen<QorvPlatformMessageBox>().Press("Buttons/Go");
  goHome();
  EXPECT_FALSE(Seen<GuildMembersUI>().IsOpen());
}

TEST_F(GuildHubJourneyTest, LowersNameplateBehindOtherScreens) {
  Join();
  const Canvas& plate = *TestScreen(WorldRegionTownNameHUDUI::Instance()).Find("Town")->Get<Canvas>();
  for (const auto open :
       {&GuildChatView::ShowGuildSearchView, &GuildChatView::ShowEditGuildView, &GuildChatView::ShowGuildMembersView}) {
    EXPECT_TRUE(plate.OwnOrder());
    (GuildChatView::Instance()->*open)();
    TestGameServer::Pass(1);
    EXPECT_FALSE(plate.OwnOrder());
    QorvShopUI::OnStoreClose.Raise();  // the player has bought gold there
    TestGameServer::Pass(1);
    EXPECT_FALSE(plate.OwnOrder());
    SeenScreen::PressBack();
    TestGameServer::Pass(1);
  }
  EXPECT_TRUE(plate.OwnOrder());
}

TEST_F(GuildHubJourneyTest, LoadsNewAvatarsOfMembers) {
  const GuildMate mate(server, "mate");
  Join();
  for (const char* avatar : {"Qorv_Portrait_05", "Qorv_Portrait_06"}) {
    mate.ChooseAvatar(avatar);
    UpdateGuild();
    std::string url;
    QorvUserManager::Get().LoadUser(mate.handle, [&url](const IAuthUser& a_mate) {
      url = a_mate.playerHandle()->GetAvatarURL(AuthenProvider::AP_FELDERWYN);
    });
    TestGameServer::Frames([&url] { return url.empty(); });
    EXPECT_THAT(url, testing::EndsWith(avatar));
  }
}

TEST_F(GuildHubJourneyTest, ScrollsToTokenRequestWithOneTap) {
  Join();
  Hub().Press("Window/Close");
  TestGameServer::Pass(1);
  AdvanceServer(4 * c_hour);  // the hint does not appear for new members
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  mate.PostTokenRequest(mate.RequestTokens(10));
  for (int i = 0; i < 12; ++i) mate.PostMessage("Line " + std::to_string(i));
  PassPolls(2);
  UpdateGuild();
  Town().Press("Buttons/Friends");
  TestGameServer::Pass(3);
  EXPECT_THAT(Lines(), testing::Not(testing::Contains("0/10")));
  EXPECT_EQ(Hub().Text("Messages/Up/Text"), "Requests: 1");
  Hub().Press("Messages/Up");
  TestGameServer::Pass(2);
  EXPECT_THAT(Lines(), testing::Contains("0/10"));
  EXPECT_FALSE(Hub().IsShown("Messages/Up"));
  Hub().Press("Messages/Down");
  TestGameServer::Pass(2);
  EXPECT_THAT(Lines(), testing::Contains("Line 11"));
  RequestTokens();
  EXPECT_FALSE(Hub().IsShown("Messages/Down")) << "own messages must be visible at the end of the list";
}

TEST_F(GuildHubJourneyTest, ScrollsToOwnMessagesAndRequests) {
  Join();
  const GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  for (int i = 0; i < 12; ++i) mate.PostMessage("Line " + std::to_string(i));
  PassPolls(2);
  const auto scrollUp = [] {
    Hub().Drag("Chat/Messages", {0, -200});
    TestGameServer::Pass(1);
    EXPECT_TRUE(Hub().IsShown("Messages/Down"));
  };
  scrollUp();
  Hub().Type("Write/Field", "Mine");
  Hub().Press("Write/Send");
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::Contains("Mine"));
  EXPECT_FALSE(Hub().IsShown("Messages/Down"));
  scrollUp();
  RequestTokens();
  EXPECT_THAT(Lines(), testing::Contains("0/10"));
  EXPECT_FALSE(Hub().IsShown("Messages/Down"));
}

TEST_F(GuildHubJourneyTest, AnnouncesNewSafeOnceIfNothingIsOpen) {
  Join();
  const auto begin = New<ChangeGuildSafeToActiveAction>();
  begin->m_guildID = Guilds().LocalPlayerGuildID();
  begin->m_length = 60;
  ServerActionManager::SendAction(begin);
  ServerActionManager::PushActionsToVTSImmediately();
  WaitUntilIdle();
  UpdateGuild();
  TestGameServer::Pass(1);
  EXPECT_FALSE(Seen<GuildEventNotificationUI>().IsOpen());
  Hub().Press("Window/Close");
  TestGameServer::Pass(1);
  UpdateGuild();
  TestGameServer::Pass(1);
  Seen<GuildEventNotificationUI>().Press("View");
  TestGameServer::Pass(1);
  EXPECT_FALSE(Seen<GuildEventNotificationUI>().IsOpen());
  UpdateGuild();
  TestGameServer::Pass(1);
  EXPECT_FALSE(Seen<GuildEventNotificationUI>().IsOpen());
}

TEST_F(GuildHubJourneyTest, MarksWonSafeUntilItExpires) {
  Join();
  const auto send = [](const Ref<ServerAction>& a_action) {
    ServerActionManager::SendAction(a_action);
    ServerActionManager::PushActionsToVTSImmediately();
    WaitUntilIdle();
  };
  const auto begin = New<ChangeGuildSafeToActiveAction>();
  const auto add = New<AddStarsToGuildSafe>();
  const auto end = New<ChangeGuildSafeToInactiveAction>();
  begin->m_guildID = add->m_guildID = end->m_guildID = Guilds().LocalPlayerGuildID();
  begin->m_length = end->m_length = 60;
  add->m_playerID = GuildManager::LocalPlayerHandleID();
  add->m_starsToAdd = 2000;
  send(begin);
  send(add);
  send(end);
  UpdateGuild();
  EXPECT_TRUE(Hub().IsShown("Side/Safe/New"));
  AdvanceServer(169 * c_hour);
  UpdateGuild();
  EXPECT_FALSE(Hub().IsShown("Side/Safe/New"));
  EXPECT_FALSE(Guilds().GuildSafeInfo()->PlayerSafe);  // allows the notification about next week's stars
}

TEST_F(GuildHubJourneyTest, ReceivesMessagesWhenReopenedDuringFadeOut) {
  Join();
  GuildMate mate(server, "mate", Guilds().LocalPlayerGuildID());
  Hub().Press("Window/Close");
  const Ref<GuildChatView> last(GuildChatView::Instance());
  ASSERT_TRUE(last);
  TownHUDUI::Get().OpenGuildChatView(false);
  TestGameServer::Frames([&] { return bool(last); });
  ASSERT_TRUE(GuildChatView::Instance());
  mate.PostMessage("Hello");
  PassPolls(2);
  EXPECT_THAT(Lines(), testing::Contains("Hello"));
}

}  // namespace qorv
