#include "ui/defense/DefenseRewardsUI.h"

#include <gmock/gmock.h>

#include <cmath>
#include <map>
#include <set>

#include "driver/game/TestFingers.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/text/MarkUp.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/SerializerBridge.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "tests/ui/missions/TestMissions.h"
#include "ui/defense/DefenseLogEntry.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/defense/StarAverage.h"
#include "ui/defense/SurvivalRewardPopup.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using T = TestMissions;

struct DefenseRewardsTest : testing::Test {
  DefenseRewardsTest() { T::HoldBackActions(); }

  TestScreen Open(bool a_isCrates) {
    TestScreen screen = game.Open("DefenseRewardsUI");
    screen.Get<DefenseRewardsUI>()->Init(a_isCrates);
    T::Answer("PlayerDataStore/GetPvPData", Value(game.Player().PvP));
    return screen;
  }
  void AddCrate(int32_t a_safe, int32_t a_id) {
    const auto crate = New<SurvivalCrateData>(*SafeManager::Find(a_safe), 4, Enums::SURVIVALREWARDBAND::GOLD);
    game.Player().PvP->AddCrate(crate, *game.Player().Town)->m_id = a_id;
  }
  Ref<BattleRecordPvP> AddAttack(const char* a_name, int32_t a_stars, double a_minutesAgo) {
    const auto record = New<BattleRecordPvP>();
    record->m_id = static_cast<int32_t>(Records().size()) + 1;
    record->m_attackerName = a_name;
    record->m_attackTime = QorvTime(TimeUtility::Server() - TimeSpan::FromMinutes(a_minutesAgo));
    record->m_starsAwarded = a_stars;
    record->m_damageDone = 38;
    record->m_timeRemaining = 47;
    record->m_attackerELO = 1250;
    record->m_attackerBand = 3;
    record->m_citizenIDs = {1, 3};
    record->m_citizenLevels = {5, 2};
    record->m_replayData = New<BattleRecording>();
    Records().push_back(record);
    return record;
  }
  std::vector<Ref<BattleRecordPvP>>& Records() { return game.Game().PlayerTown->PendingResults; }

  TestGame game{"Trained"};
};

std::vector<float> FillOfBands(const TestScreen& a_screen) {
  std::vector<float> fill;
  for (const char* band : {"Band0/Fill", "Band1/Fill", "Band2/Fill", "Band3/Fill"}) {
    fill.push_back(a_screen.Find(band)->Get<Picture>()->FillAmount());
  }
  return fill;
}

TEST_F(DefenseRewardsTest, ShowsAveragesWithoutAnyDefences) {
  game.Player().PvP->UpdateAttackRecord(true, 10, 99, 3, 8);
  const TestScreen screen = Open(true);
  EXPECT_EQ(screen.Text("Averages/Attack/Value"), "3");
  EXPECT_EQ(screen.Text("Averages/Total/Value"), "3");
}

TEST_F(DefenseRewardsTest, RoundsAveragesDown) {
  const TestScreen screen = Open(true);
  const Ref<Label> label = screen.Find("Averages/Total/Value")->GetInChildren<Label>();
  const std::pair<float, const char*> cases[] = {
      {4.0f / 7, "0.5"}, {1.4f, "1.4"}, {4.0f / 7 + 1.4f, "1.9"}, {0.6f + 1.4f, "2"}, {0, "0"}};
  for (const auto& [average, text] : cases) {
    ShowStarAverage(label, average);
    EXPECT_EQ(screen.Text("Averages/Total/Value"), text);
  }
}

TEST_F(DefenseRewardsTest, IncreasesTheDelayAfterFailedRequests) {
  const TestScreen screen = game.Open("DefenseRewardsUI");
  const auto find = [] {
    Ref<VTSRequest> found;
    for (const Ref<VTSRequest>& request : ServerActionManager::Get().WaitingRequests()) {
      if (request->URL() == "PlayerDataStore/GetPvPData" && !request->IsDone()) found = request;
    }
    return found;
  };
  for (const int frames : {30, 60, 120}) {
    ASSERT_TRUE(find());
    find()->OnFail();
    TestClock::Frames(frames - 5);
    EXPECT_FALSE(find()) << frames;
    TestClock::Frames(10);
  }
  EXPECT_TRUE(find());
}

TEST_F(DefenseRewardsTest, DisablesCratesDuringRequest) {
  AddCrate(12, 7);
  const TestScreen screen = game.Open("DefenseRewardsUI");
  screen.Get<DefenseRewardsUI>()->Init(true);
  TestClock::Frames(20, 0.05f);
  const auto* crate = screen.Find("Slot0/Unlocked/Face")->Get<Button>();
  EXPECT_FALSE(crate->Usable());
  T::Answer("PlayerDataStore/GetPvPData", Value(game.Player().PvP));
  TestClock::Frames(1);
  EXPECT_TRUE(crate->Usable());
}

TEST_F(DefenseRewardsTest, ShowsTheBandAndOpensACrateOnce) {
  PvPData& standing = *game.Player().PvP;
  for (const int stars : {1, 2}) standing.UpdateAttackRecord(true, 10, 99, stars, 0);
  for (const int stars : {1, 1}) standing.Shared->UpdateDefenseRecord(true, stars, 0);
  auto& tiers = SurvivalRewardManager::Get().Manifest->Rewards;
  tiers.clear();
  for (const float end : {1, 2, 3, 4, 6}) tiers.push_back(SurvivalRewardManager::CreateEntry(end, 12));
  AddCrate(12, 7);

  const TestScreen screen = Open(true);
  TestClock::Frames(20, 0.05f);
  EXPECT_THAT(FillOfBands(screen), ElementsAre(1, 1, 0.5f, 0));
  EXPECT_EQ(screen.Find("Marker")->Rect()->At(), Vector2(110, 8));
  EXPECT_EQ(screen.Text("Marker/Score"), "2.5");

  screen.Press("Averages/History");
  TestClock::Frames(10);
  screen.Get<DefenseRewardsUI>()->CloseHistoryPopup();
  TestClock::Frames(10);
  screen.Press("Slot0/Unlocked/Face");  // the popup has covered it before
  screen.Get<DefenseRewardsUI>()->CollectButtonClicked(0);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  const std::vector<Ref<SafeLootRoll>> rolls = T::Sent<SafeLootRoll>();
  ASSERT_EQ(rolls.size(), 1u);
  rolls[0]->OnActionProcessed(*rolls[0], Value(T::Rewards({New<ResourceReward>(Enums::RTYPE::GOLD, 5)})));
  EXPECT_FALSE(game.Player().PvP->HasCratesToOpen());
  EXPECT_TRUE(SafeOpenUI::IsOpen());
  SafeOpenUI::OnOpened.Raise(false);
  EXPECT_FALSE(screen.IsShown("Slot0/Unlocked"));
}

TEST_F(DefenseRewardsTest, HidesNextSafeWhenAllPlacesAreTaken) {
  AddCrate(12, 7);
  const TestScreen screen = Open(true);
  TestClock::Frames(60, 0.05f);
  EXPECT_TRUE(screen.IsShown("Next/Safe"));
  game.Player().PvP->CSR_SetDefenseRewardTimer(0);
  TestClock::Frames(20);
  AddCrate(12, 8);
  T::Answer("PlayerDataStore/GetPvPData", Value(game.Player().PvP));
  TestClock::Frames(1);
  EXPECT_FALSE(screen.IsShown("Next/Safe"));
}

TEST_F(DefenseRewardsTest, EmptySlotTakesAnotherKindOfCrate) {
  const auto add = [&](int32_t a_safe) { AddCrate(a_safe, a_safe); };
  add(12);
  add(12);
  const TestScreen screen = Open(true);
  TestClock::Frames(30, 0.05f);
  EXPECT_TRUE(screen.IsShown("Slot1/Unlocked"));
  game.Player().PvP->RemoveOldRewards({12});
  TestClock::Frames(30, 0.05f);
  EXPECT_FALSE(screen.IsShown("Slot0/Unlocked"));
  add(13);
  TestClock::Frames(30, 0.05f);
  EXPECT_TRUE(screen.IsShown("Slot0/Unlocked"));

  // The server replaces both crates at once.
  add(13);
  TestClock::Frames(30, 0.05f);
  game.Player().PvP->RemoveOldRewards({13});
  add(12);
  add(12);
  SafeOpenUI::OnOpened.Raise(false);  // updates the slots
  TestClock::Frames(30, 0.05f);
  EXPECT_TRUE(screen.IsShown("Slot0/Unlocked"));
  EXPECT_TRUE(screen.IsShown("Slot1/Unlocked"));
}

TEST_F(DefenseRewardsTest, CrateStaysInPlaceWhenEqualOneIsOpened) {
  for (const int32_t id : {1, 2}) AddCrate(12, id);
  const TestScreen screen = Open(true);
  TestClock::Frames(30, 0.05f);
  game.Player().PvP->RemoveOldRewards({1});
  TestClock::Frames(30, 0.05f);
  EXPECT_FALSE(screen.IsShown("Slot0/Unlocked"));
  EXPECT_TRUE(screen.IsShown("Slot1/Unlocked"));
}

TEST_F(DefenseRewardsTest, InfoShowsAverageEvenIfBarIsStillFilling) {
  game.Player().PvP->UpdateAttackRecord(true, 10, 99, 3, 8);
  const TestScreen screen = Open(true);
  screen.Get<DefenseRewardsUI>()->OnOpenBandInfoPopup();
  game.Settle();
  EXPECT_EQ(TestScreen(screen.Get<SurvivalRewardPopup>()).Text("Marker/Score"), "3");
}

TEST_F(DefenseRewardsTest, LogShowsAttacksAndReportsWonDefences) {
  AddAttack("X", 1, 120)->m_attackerBand = INT32_MAX;  // records may contain any value
  AddAttack("Y", 3, 10)->m_attackerName = "<size=90>Y";
  const Ref<BattleRecordPvP> broken = AddAttack("Z", 3, 5);
  broken->m_citizenIDs.resize(9, 1);
  EXPECT_TRUE(DefenseLogPanel::HasActions());
  const TestScreen screen = Open(false);
  TestClock::Frames(2);

  std::vector<std::string> names;
  const auto rows = screen.Top()->GetAllInChildren<DefenseLogEntry>();
  ASSERT_EQ(rows.size(), 3u);
  const TestScreen first(rows[1]);
  const TestScreen second(rows[2]);
  EXPECT_TRUE(TestScreen(rows[0]).IsShown("Unknown"));
  EXPECT_EQ(first.Text("Who/Name"), EscapeTags("<size=90>Y"));
  EXPECT_EQ(first.Text("Rating/Value"), "4250");
  EXPECT_EQ(first.Text("Line/Time/Value"), "47s");
  EXPECT_TRUE(first.IsShown("Revenge"));
  EXPECT_EQ(screen.Text("Foot/Notices/NoReturn"), "A revenge is lost if you turn back.");
  EXPECT_EQ(second.Text("Line/Damage/Value"), "38%");
  EXPECT_FALSE(second.IsShown("Revenge"));
  EXPECT_TRUE(second.IsShown("New"));

  EXPECT_EQ(T::Sent<WonDefenseAction>().size(), 1u);
  EXPECT_THAT(T::Requests(), ElementsAre("AttackLedger/MarkAllBattleRecordsViewed"));
  EXPECT_FALSE(DefenseLogPanel::HasActions());

  second.Press("Remove");
  game.Settle();
  EXPECT_EQ(Records().size(), 2u);
  Records().front()->m_revengeTaken = true;
  screen.Press("Tabs/Crates/Other");
  screen.Press("Tabs/Attacks/Other");
  EXPECT_EQ(screen.Top()->GetAllInChildren<DefenseLogEntry>().size(), 2u);
  EXPECT_FALSE(screen.IsShown("Foot/Notices/NoReturn"));
}

// A player who watches one replay after the other must not start a revenge or delete an attack.
TEST_F(DefenseRewardsTest, LogKeepsPlaceOfEachButton) {
  for (const int stars : {1, 3}) {
    AddAttack("Unwatched", stars, 1);
    AddAttack("Watched", stars, 2)->m_hasBeenWatched = true;
    AddAttack("Without replay", stars, 3)->m_replayData = nullptr;
  }
  const TestScreen screen = Open(false);
  for (const auto& [width, height] : {std::pair(1136, 640), {1080, 2340}, {1024, 768}}) {
    Display::SetSize(width, height);
    TestClock::Frames(2);
    std::map<std::string, std::set<float>> places;
    for (const DefenseLogEntry* entry : screen.Top()->GetAllInChildren<DefenseLogEntry>()) {
      const TestScreen row(entry);
      places["Buttons"].insert(row.Find("Buttons")->Position().x);
      for (const char* button : {"Revenge", "Watch", "Again", "Remove"}) {
        if (row.IsShown(button)) places[button].insert(row.Find(button)->LocalPosition().x);
      }
    }
    for (const auto& [button, all] : places) EXPECT_EQ(all.size(), 1u) << button;
    EXPECT_EQ(places["Watch"], places["Again"]);
    constexpr float c_distance = 52 + 26;  // between the centres
    EXPECT_GE(std::abs(*places["Watch"].begin() - *places["Revenge"].begin()), c_distance);
    EXPECT_GE(std::abs(*places["Watch"].begin() - *places["Remove"].begin()), c_distance);
  }
}

// When an attack is removed, the button of the next one moves under the finger.
TEST_F(DefenseRewardsTest, RepeatedTapRemovesOnlyAttacksWithoutRevenge) {
  for (const int stars : {3, 3, 0, 0}) AddAttack("X", stars, 10.0 + static_cast<double>(Records().size()));
  const TestScreen screen = Open(false);
  game.Settle();
  const auto corners = screen.Find("Answer/Buttons/Remove")->Rect()->Corners();
  for (const auto& [seconds, left] : {std::pair(0, 3U), {1, 3U}, {1, 2U}, {1, 1U}, {1, 0U}}) {
    TestClock::Frames(30 * seconds, 1.0f / 30);
    TestFingers::TapPixel(((corners[0] + corners[2]) * 0.5f).XY());
    EXPECT_EQ(Records().size(), left);
  }
}

TEST_F(DefenseRewardsTest, LogUpdatesTimeSinceAttack) {
  const Ref<BattleRecordPvP> attack = AddAttack("X", 1, 10.5);
  const TestScreen screen = Open(false);
  TestClock::Frames(2);
  const TestScreen row(screen.Top()->GetInChildren<DefenseLogEntry>());
  EXPECT_EQ(row.Text("Who/Line/Time"), "10m ago");
  attack->m_attackTime = QorvTime(TimeUtility::Server() - TimeSpan::FromMinutes(11.5));
  TestClock::Frames(20, 0.1f);
  EXPECT_EQ(row.Text("Who/Line/Time"), "11m ago");
}

TEST(DefenseLog, ComparesEqualAttacksAsEqual) {
  using Sorter = DefenseLogPanel::DefenseLogEntrySorter;
  EXPECT_EQ(Sorter::Compare(Sorter::Key{5, true}, Sorter::Key{5, true}), 0);
  EXPECT_EQ(Sorter::Compare(Sorter::Key{5, false}, Sorter::Key{5, true}), 1);
  EXPECT_EQ(Sorter::Compare(Sorter::Key{5, true}, Sorter::Key{5, false}), -1);
  EXPECT_EQ(Sorter::Compare(Sorter::Key{4, false}, Sorter::Key{5, true}), -1);
}

}  // namespace
}  // namespace qorv
