// Finding, founding and managing guilds through their screens.
#include <gmock/gmock.h>

#include "engine/view/Camera.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/GuildJourney.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/guild/GuildBannerPanel.h"
#include "ui/guild/GuildBannerSelectionUI.h"
#include "ui/guild/GuildChatView.h"
#include "ui/guild/GuildCreateEditUI.h"
#include "ui/guild/GuildInfoView.h"
#include "ui/guild/GuildMemberEntry.h"
#include "ui/guild/GuildMemberLeaderboardView.h"
#include "ui/guild/GuildSafeEventEntry.h"
#include "ui/guild/GuildSafeView.h"
#include "ui/guild/GuildSearchUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/ranks/RankLeaderboardUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

struct GuildScreensJourneyTest : GuildJourney {
  using GuildJourney::GuildJourney;

  static TestScreen OpenSearch() {
    TestScreen(TownHUDUI::Instance()).Press("Buttons/Friends");
    TestGameServer::Frames([] { return !Seen<GuildSearchUI>().IsOpen(); });
    const TestScreen search = Seen<GuildSearchUI>();
    TestGameServer::Frames([&] { return !search.Get<GuildSearchUI>()->LoadingComplete(); });
    TestGameServer::Pass(1);
    return search;
  }
  static void Join() {
    OpenSearch().Press("Guilds/Join");
    TestGameServer::Frames([] { return !Guilds().LocalGuildInfo() || Seen<GuildSearchUI>().IsOpen(); });
    TestGameServer::Pass(1);
  }
  // Fills in the form for a new guild without submitting it.
  static TestScreen Fill(const char* a_name) {
    OpenSearch().Press("Search/Create");
    TestGameServer::Pass(2);
    const TestScreen create = Seen<GuildCreateEditUI>();
    create.Type("Facts/Name/Field", a_name);
    create.Type("Facts/About/Field", "We grow.");
    return create;
  }
  static std::vector<QorvGuildInfo*> FindGuilds(const std::string& a_name, GuildManager::Guilds& a_found) {
    bool isDone = false;
    Guilds().SearchGuilds(
        a_name,
        [&](const GuildManager::Guilds& a_list) {
          a_found = a_list;
          isDone = true;
        },
        [&](const Ref<LocalizationText>&) { isDone = true; });
    TestGameServer::Frames([&] { return !isDone; });
    std::vector<QorvGuildInfo*> guilds;
    for (const Ref<QorvGuildInfo>& guild : a_found) guilds.push_back(guild.Get());
    return guilds;
  }

  void Found() {
    const TestScreen create = Fill("Oaks");
    create.Press("Look/Choose");
    TestGameServer::Pass(2);
    const TestScreen picker = Seen<GuildBannerSelectionUI>();
    const GuildBannerPanel* tile = picker.Top()->GetAllInChildren<GuildBannerPanel>().at(6);
    const std::string banner = tile->bannerData().second;
    TestScreen(tile).Press("");
    picker.Press("Take");
    TestGameServer::Pass(1);
    create.Press("Look/Create");
    TestGameServer::Frames([] { return Seen<GuildSearchUI>().IsOpen(); });
    GuildManager::Guilds found;
    ASSERT_EQ(FindGuilds("Oaks", found).size(), 1U);
    EXPECT_EQ(found[0]->BannerImageUrl, banner);
    EXPECT_EQ(found[0]->Description, "We grow.");
    EXPECT_EQ(Guilds().LocalGuildRole(), GuildMemberRole::MASTER);
    EXPECT_EQ(Gold(), 0);
    EXPECT_EQ(GoldOnServer(), 0);
    EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
  }
  TestScreen OpenSettings() {
    Found();
    TestGameServer::Pass(2);
    Seen<GuildChatView>().Press("Side/Second/Edit");
    TestGameServer::Pass(2);
    return Seen<GuildCreateEditUI>();
  }
};

struct PoorFounderTest : GuildScreensJourneyTest {
  PoorFounderTest() : GuildScreensJourneyTest("499") {}
};

}  // namespace

TEST_F(GuildScreensJourneyTest, FoundsGuildWithChosenBanner) {
  Found();
}
TEST_F(GuildScreensJourneyTest, FoundsGuildOnceAfterLostResponse) {
  server.Disturb({.call = "CreateGuild", .what = Fault::LoseResponse});
  Found();
}
TEST_F(GuildScreensJourneyTest, ShowsGuildAfterLostJoinResponses) {
  server.Disturb({.call = "AddMember", .what = Fault::LoseResponse, .times = 4});
  Join();
  EXPECT_TRUE(Guilds().LocalGuildInfo());
  EXPECT_TRUE(Seen<GuildChatView>().IsOpen());
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen());
}
TEST_F(GuildScreensJourneyTest, OpensGuildSoonAfterLostUpdate) {
  server.Disturb({.call = "UpdatePlayerGuildState", .what = Fault::LoseResponse});
  OpenSearch().Press("Guilds/Join");
  TestGameServer::Pass(10);
  EXPECT_TRUE(Seen<GuildChatView>().IsOpen());
}
// Otherwise the client would offer a reward that the server refuses.
TEST_F(GuildScreensJourneyTest, CountsGuildCostForEvents) {
  StartEvents({"Purse"});
  Found();
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_THAT(record["QorvEventData"]["m_activeThermometerContainer"].ToText(), testing::HasSubstr(":500"));
}
TEST_F(PoorFounderTest, ReportsMissingGold) {
  const TestScreen create = Fill("Oaks");
  create.Press("Look/Create/Refused");
  EXPECT_EQ(Seen<HUDFloatyTxt>().Text(""), "You don't have enough gold to found a guild.");
  TestGameServer::Pass(3);
  create.Press("Window/Close");
  TestGameServer::Pass(1);
  EXPECT_TRUE(Seen<GuildSearchUI>().IsOpen());
  GuildManager::Guilds found;
  EXPECT_TRUE(FindGuilds("Oaks", found).empty());
}

TEST_F(GuildScreensJourneyTest, ShowsBannerThatWasChanged) {
  const TestScreen settings = OpenSettings();
  settings.Press("Look/Choose");
  TestGameServer::Pass(2);
  const TestScreen picker = Seen<GuildBannerSelectionUI>();
  const std::vector<GuildBannerPanel*> tiles = picker.Top()->GetAllInChildren<GuildBannerPanel>();
  const std::string banner = tiles.at(4)->bannerData().second;
  TestScreen(tiles[4]).Press("");
  server.Disturb({.call = "ChangeGuildBanner", .what = Fault::Hold});
  TestGameServer::SetSilent("ChangeGuildBanner", true);
  picker.Press("Change");
  TestGameServer::Pass(1);
  TestScreen(tiles[5]).SeenScreen::Press("");
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  server.Release("ChangeGuildBanner");
  TestGameServer::SetSilent("ChangeGuildBanner", false);
  WaitUntilIdle();
  EXPECT_FALSE(picker.IsOpen());
  EXPECT_EQ(settings.Find("Look/Banner")->GetInChildren<GuildBannerPanel>()->bannerData().second, banner);
  UpdateGuild();
  EXPECT_EQ(Guilds().LocalGuildInfo()->BannerImageUrl, banner);
}

TEST_F(GuildScreensJourneyTest, OffersBannersOnlyToMaster) {
  Join();
  Seen<GuildChatView>().Press("Side/Second/Edit");
  TestGameServer::Pass(2);
  const TestScreen settings = Seen<GuildCreateEditUI>();
  EXPECT_TRUE(settings.IsShown("Look/Leave"));
  EXPECT_FALSE(settings.IsShown("Look/Choose"));
}

TEST_F(GuildScreensJourneyTest, SavesOnlyChangedSettings) {
  const TestScreen settings = OpenSettings();
  const std::string guild = Guilds().LocalPlayerGuildID();
  const GuildMate other(server, "other", guild);
  const auto change = [&](const char* a_property, const char* a_text) {
    const Json texts = Json::Object({{a_property, a_text}});
    other.Call("QorvGuildAPI/CSREditGuild", "a_data", Json::Object({{"GuildID", guild}, {"UpdatedProperties", texts}}));
  };
  const auto save = [&] {
    settings.Press("Look/Save");
    WaitUntilIdle();
    UpdateGuild();
  };
  const auto texts = [] { return Guilds().LocalGuildInfo()->Description + " " + Guilds().LocalGuildInfo()->MotD; };
  change("message", "Party!");
  settings.Type("Facts/About/Field", "We grow slowly.");
  save();
  EXPECT_EQ(texts(), "We grow slowly. Party!");

  change("description", "We dance.");
  settings.Type("Facts/Bulletin/Field", "Party tonight!");
  save();
  EXPECT_EQ(texts(), "We dance. Party tonight!");
}

TEST_F(GuildScreensJourneyTest, ReportsFailedSaveAfterSettingsAreClosed) {
  const TestScreen settings = OpenSettings();
  settings.Type("Facts/About/Field", " Slowly.");
  server.Disturb({.call = "MasterEditGuild", .what = Fault::Code, .times = 4});
  TestGameServer::SetSilent("MasterEditGuild", true);
  settings.Press("Look/Save");
  settings.Press("Window/Close");
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  TestGameServer::SetSilent("MasterEditGuild", false);
  EXPECT_FALSE(settings.IsOpen());
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
}

TEST_F(GuildScreensJourneyTest, OpensMembersFromSearchAndLeaderboard) {
  const TestScreen search = OpenSearch();
  search.Press("Guilds/GuildInfoView(Clone)/Words");
  TestGameServer::Pass(2);
  const TestScreen members = Seen<GuildMemberLeaderboardView>();
  EXPECT_EQ(members.Text("Header"), "Road Wardens");
  EXPECT_EQ(members.Top()->GetAllInChildren<GuildMemberEntry>().size(), 2U);
  SeenScreen::PressBack();
  EXPECT_FALSE(members.IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(1);
  EXPECT_FALSE(search.IsOpen());

  const TestScreen all(&MainUICanvas::Instance()->Owner());
  all.Press("Buttons/Defence");
  TestGameServer::Pass(3);
  all.Press("DefenseRewardsUI(Clone)/Window/Pages/Crates/Averages/Boards");
  TestGameServer::Pass(4);
  const TestScreen boards = Seen<RankLeaderboardUI>();
  boards.Press("Tabs/Guilds");
  TestGameServer::Frames([&] { return !boards.IsShown("Guilds/GuildBoardEntry(Clone)"); });
  EXPECT_FALSE(boards.IsShown("Loading"));
  EXPECT_EQ(boards.Text("Guilds/Words/Name"), "Road Wardens");
  boards.Press("Guilds/GuildBoardEntry(Clone)/Words");
  TestGameServer::Pass(2);
  EXPECT_TRUE(Seen<GuildMemberLeaderboardView>().IsShown("GuildMemberRow(Clone)"));
}

TEST_F(GuildScreensJourneyTest, ShowsTimerAndOpensGuildSafeOnce) {
  Join();
  ASSERT_TRUE(Guilds().LocalGuildInfo());
  TestGameServer::Pass(1);
  SeenScreen::PressBack();  // closes the guild's chat
  TestGameServer::Pass(1);
  const std::string guild = Guilds().LocalPlayerGuildID();
  const auto begin = New<ChangeGuildSafeToActiveAction>();
  begin->m_guildID = guild;
  begin->m_length = 60;
  const auto add = New<AddStarsToGuildSafe>();
  add->m_guildID = guild;
  add->m_playerID = GuildManager::LocalPlayerHandleID();
  add->m_starsToAdd = 2000;
  ServerActionManager::SendAction(begin);
  ServerActionManager::SendAction(add);
  ServerActionManager::PushActionsToVTSImmediately();
  WaitUntilIdle();
  UpdateGuild();
  StartEvents({"Purse"});
  const TestScreen events = OpenEvents();
  EXPECT_NE(events.Text("GuildSafeEventEntry(Clone)/Clock/Time"), "");
  events.Press("GuildSafeEventEntry(Clone)");
  EXPECT_TRUE(Seen<HUDFloatyTxt>().IsOpen());
  SeenScreen::PressBack();
  TestGameServer::Pass(3);

  const auto end = New<ChangeGuildSafeToInactiveAction>();
  end->m_guildID = guild;
  end->m_length = 60;
  ServerActionManager::SendAction(end);
  ServerActionManager::PushActionsToVTSImmediately();
  WaitUntilIdle();
  UpdateGuild();
  ASSERT_TRUE(GuildSafeView::Open(7026017));
  TestGameServer::Pass(2);
  const TestScreen safe = Seen<GuildSafeView>();
  EXPECT_THAT(safe.Text("Panels/Now/Contents/Gold/Number"), testing::MatchesRegex("[0-9].*"));
  EXPECT_FALSE(safe.IsShown("Panels/Next"));
  // After a refusal, the safe is still there and the gold counter works.
  server.Disturb({.call = "ProcessBatch", .what = Fault::Refuse, .code = 1, .text = "BadParameters"});
  safe.Press("Collect");
  TestGameServer::Frames([] { return SafeOpenUI::IsOpen(); });
  WaitUntilIdle();
  EXPECT_TRUE(Guilds().GuildSafeInfo()->PlayerSafe->HasCrateData());
  // The server has not counted the refused batch, so the player is reloaded with the next one.
  safe.Press("Collect");
  TestGameServer::Frames([] { return !Seen<QorvPlatformMessageBox>().IsOpen(); });
  TestGameServer::Pass(2);
  Seen<QorvPlatformMessageBox>().Press("Go");
  TestGameServer::Pass(2);
  Wait([] { return QorvSimClient::Get().ReconnectingPlayer; });
  UpdateGuild();
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  EXPECT_FALSE(Seen<GuildSafeView>().IsOpen());

  const int32_t gold = Gold();
  GuildSafeView::Open(7026017);
  TestGameServer::Pass(2);
  const std::string news = "UpdatePlayerGuildState";  // their response still contains the safe
  server.Disturb({.call = news, .what = Fault::Hold});
  TestGameServer::SetSilent(news, true);
  Guilds().ForceGuildInfoUpdate();
  TestGameServer::Pass(1);
  Seen<GuildSafeView>().Press("Collect");
  TestGameServer::Frames([&] { return Gold() == gold; });
  EXPECT_GT(Gold(), gold);
  for (int taps = 0; taps < 100 && SafeOpenUI::IsOpen(); ++taps) {
    TapPixel({568, 130});
    TestGameServer::Pass(1);
  }
  server.Release(news);
  TestGameServer::SetSilent(news, false);
  WaitUntilIdle();
  EXPECT_TRUE(Seen<GuildSafeView>().IsShown("Waiting"));
  EXPECT_TRUE(UIRenderTextureCamera::Get().Get<Camera>()->Enabled());  // the mascot is visible again
  WaitUntilIdle();
  EXPECT_EQ(GoldOnServer(), Gold());
  server.Kill();
  server.Start();
  UpdateGuild();
  const PlayerGuildSafe* left = Guilds().GuildSafeInfo()->PlayerSafe.Get();
  EXPECT_FALSE(left && left->HasCrateData());
  EXPECT_EQ(GoldOnServer(), Gold());
}

}  // namespace qorv
