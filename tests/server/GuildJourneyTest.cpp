// Guilds in the whole client with the local server, without their screens.
#include "engine/net/WebRequest.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/PlayerActions.h"
#include "services/guild/QorvGuildManager.h"
#include "services/guild/QueuedGuildRequest.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/server/GuildJourney.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/events/ProgressBanners.h"

namespace qorv {
namespace {

struct GuildJourneyTest : GuildJourney {
  GuildJourneyTest() : GuildJourney("900") {}

  static void Join(const std::string& a_guild) {
    bool isDone = false;
    const GuildManager::Failed fail = [&](const Ref<LocalizationText>& a_why) {
      ADD_FAILURE() << (a_why ? a_why->Text() : "");
      isDone = true;
    };
    const auto join = [&](const GuildManager::Guilds& a_found) {
      Guilds().AddGuildMember(
          a_found.at(0)->GuildID, GuildManager::LocalPlayerHandleID(), true, GuildMemberRole::MEMBER,
          [&] { isDone = true; }, fail);
    };
    Guilds().SearchGuilds(a_guild, join, fail);
    TestGameServer::Frames([&] { return !isDone; });
    UpdateGuild();
  }
  static const GuildSafe& Safe() { return *Guilds().GuildSafeInfo()->GuildSafe; }
  static size_t GuildsCalled(const std::string& a_name) {
    std::optional<size_t> count;
    Guilds().SearchGuilds(
        a_name, [&](const GuildManager::Guilds& a_found) { count = a_found.size(); },
        [&](const Ref<LocalizationText>&) { count = 0; });
    TestGameServer::Frames([&] { return !count; });
    return count.value_or(0);
  }
};

}  // namespace

TEST_F(GuildJourneyTest, AddsStarsOfFightToGuildSafe) {
  Join("Road Wardens");
  ASSERT_TRUE(Guilds().LocalGuildInfo());
  EXPECT_EQ(Guilds().PlayerGuildMembers()->size(), 3U);
  // The guild's safe is active on certain weekdays only, so the test activates it.
  const auto begin = New<ChangeGuildSafeToActiveAction>();
  begin->m_guildID = Guilds().LocalPlayerGuildID();
  begin->m_length = 60;
  ServerActionManager::SendAction(begin);
  ServerActionManager::PushActionsToVTSImmediately();
  TestGameServer::Pass(2);
  UpdateGuild();
  ASSERT_EQ(Safe().State(), GuildSafe::TimerState::ACTIVE);
  const int32_t before = Safe().StarsEarned();

  const int32_t stars = WinFirstFight();
  EXPECT_EQ(Safe().StarsEarned(), before + stars);
  TestGameServer::Frames([] { return !Seen<ProgressNotificationGuildSafeUI>().IsOpen(); });
  EXPECT_TRUE(Seen<ProgressNotificationGuildSafeUI>().IsOpen());

  server.Kill();
  server.Start();
  TestGameServer::Pass(2);
  UpdateGuild();
  EXPECT_EQ(Safe().StarsEarned(), before + stars);
  EXPECT_EQ(Safe().GetContribution(GuildManager::LocalPlayerHandleID()), stars);
}

TEST_F(GuildJourneyTest, FoundsGuildOnceAfterLostResponse) {
  const int32_t gold = Game().Player->GoldBalance();
  server.Disturb({.call = "CreateGuild", .what = Fault::LoseResponse});
  for (int i = 0; i < 2; ++i) ServerActionManager::SendAction(New<CardRequestAction>());
  std::vector<std::string> told;
  ServerActionManager::Get().EnqueueVTSRequest(New<CreateGuildQueuedRequest>(
      "Oaks", "We grow.", "", "", GuildRecruitmentStatus::OPEN, std::nullopt, [&] { told.push_back("founded"); },
      [&](const Ref<LocalizationText>& a_why) { told.push_back(a_why->Text()); }));
  TestGameServer::Frames([&] { return told.empty(); });
  EXPECT_EQ(told, std::vector<std::string>{"founded"});
  EXPECT_EQ(Game().Player->GoldBalance(), gold - 500);
  const Json record = server.Record(GuildManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(), gold - 500);
  EXPECT_EQ(GuildsCalled("Oaks"), 1U);
  UpdateGuild();
  EXPECT_EQ(Guilds().LocalGuildInfo()->Name, "Oaks");
  EXPECT_EQ(Guilds().LocalGuildRole(), GuildMemberRole::MASTER);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(GuildJourneyTest, ReportsRefusalOnceAndLimitsPendingRequests) {
  Join("Road Wardens");
  constexpr const char* c_call = "UpdatePlayerGuildState";
  server.Disturb({.call = c_call, .what = Fault::Refuse, .times = 2, .code = 1, .text = "BadParameters"});
  server.Disturb({.call = c_call, .what = Fault::Ignore, .from = 3});
  server.Disturb({.call = c_call, .what = Fault::Delay, .from = 4, .seconds = 0.5});
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  int32_t errors = 0, looks = 0, boxes = 0;
  QorvGuildManager::OnGuildInfoError.Add(nullptr, [&] {
    if (++errors == 2) TestGameServer::SetSilent(c_call, true);
  });
  QorvGuildManager::OnGuildInfoRetrieved.Add(nullptr, [&] { ++looks; });
  for (int i = 0; i < 20000 && looks == 0; ++i) {
    TestGameServer::Step(0.05f);
    const std::vector<std::string> calls = WebRequest::UnfinishedUrls();
    EXPECT_LE(std::ranges::count_if(calls, [&](const std::string& a_call) { return a_call.ends_with(c_call); }), 1);
    if (!Seen<QorvPlatformMessageBox>().IsOpen()) continue;
    ++boxes;
    screens.Press("QorvPlatformMessageBox(Clone)/Go");
    TestGameServer::Pass(2);
  }
  EXPECT_EQ(errors, 2);
  EXPECT_EQ(boxes, 1);
  EXPECT_EQ(looks, 1);
  EXPECT_TRUE(Guilds().LocalGuildInfo());
}

}  // namespace qorv
