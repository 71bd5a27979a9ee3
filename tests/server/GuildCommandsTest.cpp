// The console commands for guilds.
#include <gmock/gmock.h>

#include "console/commands/GuildCommands.h"
#include "driver/game/TutorialPlayer.h"
#include "services/friends/QorvUserManager.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/game/Current.h"
#include "simulation/town/TownInstance.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/support/LogLines.h"
#include "tests/support/NewProcess.h"
#include "ui/guild/GuildChatView.h"

namespace qorv {
namespace {

struct NewcomersGuildTest : testing::Test, ConsoleFile {
  const DateTime now = Clock::Utc();
  const LocalServer server{{.players = {"New"}}};

  static void Start() {
    Journey::LoadGame();
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !Current::Player(); });
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(2);
  }
  static void ExpectGuildWithStars() {
    TestGameServer::Frames([] { return !QorvGuildManager::Instance()->LocalGuildInfo(); });
    TestGameServer::Pass(60);
    TestScreen(&MainUICanvas::Instance()->Owner()).Press("TownHUDUI/Buttons/Side/Friends");
    TestGameServer::Frames([] { return !GuildChatView::Instance(); });
    TestGameServer::Pass(3);
    const TestScreen hub = Journey::Seen<GuildChatView>();
    EXPECT_EQ(hub.Text("Header"), "Oaks");
    EXPECT_THAT(hub.Text("Side/Safe/Words/Stars"), testing::StartsWith("5"));
  }
};

using ConsoleJourneyOfGuilds = ConsoleJourney;

}  // namespace

TEST_F(NewcomersGuildTest, KeepsGuildAndStarsAfterRestart) {
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Start();
    ConsoleJourney::Type("SkipTutorial");
    TutorialPlayer player;
    for (int things = 0; things < 20 && Journey::Game().PlayerTown->DisplayName().empty(); ++things) player.Act();
    TestGameServer::Pass(10);
    for (int things = 0; things < 30 && player.Act(); ++things) {
    }  // opens what the new level has unlocked
    for (const char* line : {"SetLevel 5", "AddGold 100000", "CreateGuild Oaks Nuts Hello 1"}) {
      ConsoleJourney::Type(line);
    }
    TestGameServer::Frames([] { return !QorvGuildManager::Instance()->LocalGuildInfo(); });
    ConsoleJourney::Type("StartGuildSafeEvent 60");
    TestGameServer::Pass(5);
    ConsoleJourney::Type("AddStarsToGuildSafe 5");
    ExpectGuildWithStars();
    EXPECT_THAT(server.Log("refused"), testing::IsEmpty());
  });
  TestClock clock;
  clock.SetUtc(now);
  Start();
  ExpectGuildWithStars();
}

TEST_F(ConsoleJourneyOfGuilds, ChangesOnlySpecifiedGuild) {
  Run("SetLevel 5");
  ReloadPlayer();
  const std::string player = QorvUserManager::LocalPlayerHandleID();
  Run("AddGuildMember 1 " + player);
  TestGameServer::Pass(2);
  Run("ForceGuildMemberRole 1 " + player + " MASTER");
  TestGameServer::Pass(2);
  Run("DeleteGuild 99");
  Run("RemoveGuildMember 99 " + player);
  TestGameServer::Pass(2);
  const LogLines lines(LogLevel::Status);
  Run("GetGuildByID 1");
  TestGameServer::Pass(2);
  EXPECT_EQ(lines.Count("MemberCount: 3"), 1U) << lines.Text();
  Run("DeleteGuild 1");
  TestGameServer::Pass(2);
  Run("GetGuildByID 1");
  TestGameServer::Pass(2);
  EXPECT_EQ(lines.Count("GuildID: 1"), 1U);
}

TEST_F(ConsoleJourneyOfGuilds, GivesSafesBeforeNewEventStarts) {
  for (const char* line : {"SetLevel 5", "AddGold 1000", "CreateGuild Oaks Nuts Hello 1"}) Run(line);
  TestGameServer::Frames([] { return !QorvGuildManager::Instance()->LocalGuildInfo(); });
  const auto hasSafe = [&] {
    return server.Record(QorvUserManager::LocalPlayerHandleID())["m_clientGuildData"]["GuildSafe"].IsObject();
  };
  for (const char* line : {"StartGuildSafeEvent 60", "AddStarsToGuildSafe 2000"}) {
    Run(line);
    TestGameServer::Pass(2);
  }
  EXPECT_FALSE(hasSafe());
  Run("StartGuildSafeEvent 60");
  TestGameServer::Pass(2);
  EXPECT_TRUE(hasSafe());
}

static constexpr const char* c_noResult = R"({"status":0,"statusMessage":"","result":"nonsense"})";

struct InvalidResponse {
  const char* command;
  const char* call;
  const char* nonsense;
  friend void PrintTo(const InvalidResponse& a_case, std::ostream* a_out) { *a_out << a_case.command; }
};
struct InvalidResponseTest : ConsoleJourney, testing::WithParamInterface<InvalidResponse> {};

TEST_P(InvalidResponseTest, ReportsErrorOnceAndCostsNothing) {
  const auto& [command, call, nonsense] = GetParam();
  Run("AddTP 50");
  TestGameServer::Pass(20);
  const int32_t tp = Info().TP();
  const LogLines lines(LogLevel::Error);
  const auto told = [&lines] { return lines.Count("] CSR: "); };
  server.Disturb({.call = call, .what = Fault::Refuse, .code = 19, .text = "CrystalFail"});
  Run(command);
  TestGameServer::Pass(5);
  EXPECT_EQ(told(), 1U) << lines.Text();
  const int asked =
      std::string(nonsense) == c_noResult ? 1 : 4;  // a malformed response is requested again, an empty result is not
  server.Disturb({.call = call, .what = Fault::Text, .times = asked, .text = nonsense});
  Run(command);
  TestGameServer::Pass(40);
  EXPECT_EQ(told(), 2U) << lines.Text();
  server.Disturb({.call = call, .what = Fault::Ignore});
  Run(command);
  for (int i = 0; i < 20; ++i) FrameLoop::Step(0.1f);
  Run("AddGold 1");  // other commands still work
  EXPECT_EQ(told(), 2U) << lines.Text();
  EXPECT_EQ(Info().TP(), tp);
}

INSTANTIATE_TEST_SUITE_P(Console, InvalidResponseTest,
                         testing::Values(InvalidResponse{"CreateGuild Oaks Nuts Hello 1", "CreateGuild", "<html>"},
                                         InvalidResponse{"ClearUnitExhaustion 1 1", "ClearUnitExhaustion", c_noResult},
                                         InvalidResponse{"ForceRerollTokenStore", "ForceRerollTokenStoreData",
                                                         c_noResult}),
                         [](const auto& a_case) { return std::string(a_case.param.call); });

TEST_F(ConsoleJourneyOfGuilds, ChecksArguments) {
  const LogLines lines(LogLevel::Status);
  const std::vector<std::pair<const char*, const char*>> said = {
      {"GetPlayerGuild", "Player not a member of any guild!"},
      {"SetGuildRecruitmentStatus 1 open", "Invalid RecruitmentStatus: open"},
      {"SearchGuilds Nobody", "Failed to find guilds with name prefix: Nobody"},
      {"SearchGuilds Road", "GuildID: "},
      {"GetPlayerGuildInvites", "Player has no pending invites!"},
      {"GetPlayerGuildMembershipRequests", "Player has no pending guild membership requests!"},
      {"GetGuildInvites 1", "Guild: 1 has no pending invites!"},
      {"GetAvailableGuildBannerImages", "BANNER Key: DefaultBanner URL: "},
      {"SecondsToNextGuildUpdate", "Seconds to next Guild Update: "},
      {"SetGuildSafeInactive 5", "Player not a member of any guild!"},
      {"RequestTokens 9999 5", "Trying to request tokens for citizen: 9999 which the player has not yet unlocked"},
  };
  GuildCommands::CreateGuild("", "", "Hello", 1);  // cannot be typed as a command
  GuildCommands::CreateGuild("Oaks", "", "Hello", 1);
  EXPECT_EQ(lines.Count("Cannot create a guild with an empty name"), 1U);
  EXPECT_EQ(lines.Count("Cannot create a guild with an empty description"), 1U);
  size_t before = 0;
  for (const auto& [command, text] : said) {
    Run(command);
    TestGameServer::Pass(2);
    const std::string all = lines.Text();
    EXPECT_NE(all.find(text, before), std::string::npos) << command << " prints " << all.substr(before);
    before = all.size();
  }
}

}  // namespace qorv
