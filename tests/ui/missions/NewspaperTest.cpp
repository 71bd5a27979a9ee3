#include "ui/missions/NewspaperUI.h"

#include <gtest/gtest.h>

#include "analytics/events/Analytics.h"
#include "analytics/events/BackupFile.h"
#include "analytics/events/Event.h"
#include "client/start/QorvSimClient.h"
#include "engine/screen/Button.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "services/chat/QorvChat.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/guild/PlayerGuildData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventTemplate.h"
#include "simulation/world/events/QorvEventThermometerComponentInstance.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/missions/EventNewsEntry.h"

namespace qorv {
namespace {

struct NewspaperTest : testing::Test {
  // a_start, a_end, a_graceEnd: hours from now
  void AddEvent(int32_t a_id, const char* a_title, int a_start, int a_end, int a_graceEnd) {
    const auto kind = New<QorvEventTemplate>();
    kind->m_templateID = a_id;
    kind->TitleText = New<LocalizationText>("News", a_title);
    const DateTime now = TimeUtility::Server();
    const auto after = [&](int a_hours) { return now + TimeSpan::FromHours(a_hours); };
    game.Player().QorvEventData->m_events.push_back(
        New<QorvEventInstance>(*kind, after(a_start), after(a_end), after(a_graceEnd), ""));
  }

  // Adds a reward bar with a single step to the event.
  void Earn(size_t a_event, RewardProgressBarInstance::BreakpointState a_state) {
    QorvEventData& events = *game.Player().QorvEventData;
    const auto part = New<QorvEventComponentData>();
    part->m_componentID = 101;
    part->m_componentType = QorvEventComponentData::ComponentType::Thermometer;
    events.m_events[a_event]->Template()->m_components = {part};
    const auto bar = New<QorvEventThermometerComponentInstance>();
    bar->m_componentId = part->m_componentID;
    bar->m_instanceIdentifier = events.m_events[a_event]->Identifier();
    bar->m_progressBarInstance =
        New<RewardProgressBarInstance>(part->m_componentID, 60, RewardProgressBarInstance::States{a_state});
    events.m_activeThermometerContainer.m_componentInstances = {bar};
  }

  static std::string Words(const char* a_key) { return LocalizationText("News", a_key).Text(); }

  TestGame game{"Trained"};
};

struct GuildNewsTest : TestGuildScreens {};

TEST_F(NewspaperTest, PrefersUncollectedRewardsToNewEvents) {
  AddEvent(4, "Tip1", 0, 48, 72);
  AddEvent(5, "Tip2", -30, -2, 3);
  Earn(1, RewardProgressBarInstance::BreakpointState::Complete);
  const TestScreen paper = game.Open("NewspaperUI");
  auto* entry = paper.Find("Event")->Get<EventNewsEntry>();
  EXPECT_EQ(paper.Text("Event/Now/Title"), Words("Tip2"));
  EXPECT_TRUE(paper.IsShown("Event/Now/Rewards"));

  game.Player().QorvEventData->m_events[1]->GMTGracePeriodEndTime = QorvTime(TimeUtility::Server() - TimeSpan(1));
  TestClock::Frames(2, 1);
  EXPECT_EQ(paper.Text("Event/Now/Title"), Words("Tip1"));
  EXPECT_TRUE(paper.IsShown("Event/Now/Running"));

  std::string source;
  entry->ClosePanel = [&](const std::string& a_source) { source = a_source; };
  paper.Press("Event/Now/Title");
  EXPECT_EQ(source, "Events");
}

TEST_F(NewspaperTest, ReportsClosingByBackKey) {
  const TestScreen paper = game.Open("NewspaperUI");
  TestGame::PressBack();
  game.Settle();
  EXPECT_FALSE(paper.IsOpen());
  Analytics::Get().Shutdown();
  const auto kept = Platform::BackupFile::Load();
  ASSERT_TRUE(kept);
  EXPECT_EQ(kept->back().m_formatType, "NEWSPAPERUICLOSED");
}

TEST_F(NewspaperTest, IgnoresEventsWithCollectedRewards) {
  AddEvent(4, "Tip1", -48, 72, 96);
  AddEvent(5, "Tip2", -30, -2, 3);
  Earn(1, RewardProgressBarInstance::BreakpointState::Complete);
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_EQ(paper.Text("Event/Now/Title"), Words("Tip2"));
  Earn(1, RewardProgressBarInstance::BreakpointState::Collected);
  TestClock::Frames(2, 1);
  EXPECT_EQ(paper.Text("Event/Now/Title"), Words("Tip1"));
  EXPECT_TRUE(paper.IsShown("Event/Now/Running"));
}

TEST_F(NewspaperTest, ShowsPromotionAsChangeOfRating) {
  PvPData& standing = *game.Player().PvP;
  standing.StorePreviousValues();
  standing.SetCurrentBandID(standing.CurrentBandID() + 1);
  EXPECT_EQ(game.Open("NewspaperUI").Text("Standing/RatingChange"), "+1,000");
}

TEST_F(NewspaperTest, RoundsChangeOfStarsLikeTheirAverage) {
  PvPData& standing = *game.Player().PvP;
  standing.StorePreviousValues();
  standing.Shared->PreviousDefenses = {2, 2, 1};
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_EQ(paper.Text("Standing/Stars"), "1.6");
  EXPECT_EQ(paper.Text("Standing/StarChange"), "+1.6");
}

TEST_F(NewspaperTest, ShowsAttackReportedWhileOpen) {
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_TRUE(paper.IsShown("Attack/Quiet"));
  EXPECT_FALSE(paper.Find("Attack")->Get<Button>()->Usable());
  const auto attack = New<BattleRecordPvP>();
  attack->m_attackerName = "Rival";
  game.Game().PlayerTown->PendingResults.push_back(attack);
  QorvChat::UpdateDirectMessages();  // called when new reports arrive
  TestClock::Frames(5);
  EXPECT_FALSE(paper.IsShown("Attack/Quiet"));
  EXPECT_EQ(paper.Text("Attack/Report/Name"), "Rival");
  EXPECT_TRUE(paper.Find("Attack")->Get<Button>()->Usable());
}

TEST_F(NewspaperTest, ShowsEventsSyncedWhileOpen) {
  const TestScreen paper = game.Open("NewspaperUI");
  const auto* card = paper.Find("Event")->Get<Button>();
  EXPECT_TRUE(paper.IsShown("Event/Quiet"));
  EXPECT_FALSE(card->Usable());
  AddEvent(4, "Tip1", -30, 48, 72);
  QorvEventData::OnSynced.Raise();
  EXPECT_EQ(paper.Text("Event/Now/Title"), Words("Tip1"));
  EXPECT_TRUE(card->Usable());
  EXPECT_FALSE(paper.IsShown("Event/Quiet"));

  game.Player().QorvEventData->m_events.clear();
  QorvEventData::OnSynced.Raise();
  TestClock::Frames(2, 1);
  EXPECT_TRUE(paper.IsShown("Event/Quiet"));
}

TEST_F(NewspaperTest, NamesTownLevelThatUnlocksEvents) {
  game.Player().QorvEventData->m_hasAccess = false;
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_EQ(paper.Text("Event/Quiet/Text"), "Events begin at town level 3.");
  game.Player().QorvEventData->m_hasAccess = true;
  QorvEventData::OnSynced.Raise();
  EXPECT_EQ(paper.Text("Event/Quiet/Text"), Words("NoEvents"));
}

TEST_F(GuildNewsTest, ShowsShareOfSafeReportedWhileOpen) {
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  SetGuild(Guild("Oaks", 1), {Member("me", 0, 3, 1200)}, safe);
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_TRUE(paper.IsShown("Turns/Safe"));
  Guilds().GuildSafeInfo()->PlayerSafe =
      New<PlayerGuildSafe>(1, *safe->GetFirstTierGuildSafeTemplate(), 1, TimeUtility::Server(), TimeSpan::FromHours(1));
  QorvGuildManager::OnGuildSafeUpdated.Raise();
  EXPECT_TRUE(paper.IsShown("Turns/Mine"));
  EXPECT_FALSE(paper.IsShown("Turns/Safe"));

  TestClock::Frames(6, 1);
  EXPECT_TRUE(paper.IsShown("Turns/Safe"));
  QorvGuildManager::OnGuildSafeUpdated.Raise();
  EXPECT_TRUE(paper.IsShown("Turns/Safe")) << "an update without news must not return to the first entry";
}

TEST_F(GuildNewsTest, RemovesGuildNewsAfterLeavingOrRemoval) {
  const auto settings = New<GuildSettings>();
  settings->m_joinGuildMinPlayerLevel = 1;
  game.Client().GuildConfig = New<GuildConfig>(settings);
  Answer("LeaveGuild", Reply(""));
  const auto safe = New<GuildSafe>();
  safe->ChangeToActive(5, DayOfWeek::Wednesday);
  const TestScreen paper = game.Open("NewspaperUI");
  for (const bool leaves : {true, false}) {
    game.Player().ClientGuildData = nullptr;  // otherwise the manager ignores the second guild
    SetGuild(Guild("Oaks", 2), {Member("me", 0, 3, 1200)}, safe);
    EXPECT_TRUE(paper.IsShown("Turns/Safe"));
    leaves ? Guilds().LeaveGuild(nullptr, nullptr) : SetGuild(Guild("", 0), {});
    TestGameServer::Pass(1);
    EXPECT_FALSE(paper.IsShown("Turns/Safe"));
    EXPECT_TRUE(paper.IsShown("Turns/Join"));
  }
}

TEST_F(NewspaperTest, ShowsMeteorsReportedWhileOpen) {
  constexpr int32_t c_crater = 4;
  game.Player().MapData->LookupPOIByID(c_crater)->SetIsUnlocked(true);
  const TestScreen paper = game.Open("NewspaperUI");
  EXPECT_TRUE(paper.IsShown("Towns/Clear"));
  const auto meteors = New<PeriodicPOIControllerData>();
  meteors->m_activePOIs = {{c_crater, New<PeriodicPOIActiveState>()}};
  game.Player().Challenges->m_limitedTimePOIData->SetPeriodicPOIControllerState({{1, meteors}});
  TestClock::Frames(2, 1);
  EXPECT_TRUE(paper.IsShown("Towns/Town1"));
}

}  // namespace
}  // namespace qorv
