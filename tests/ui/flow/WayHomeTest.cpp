/*
 * Checks the way from a finished combat back to the map, to a retry or to a follow-up screen.
 * Fought puts the CombatManager into PostCombat at a location, CloseWonLostDisplays starts the way
 * back, and ConcludeCombat lets it continue. A return home waits behind the loading screen for
 * that last stage, while a retry does not. The tests advance single frames to see the order, and
 * count OnWonLostDisplaysClosed events.
 */
#include "client/world/RegionCompletedUI.h"
#include "simulation/world/RegionData.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatSummaryUI.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

struct WayHomeTest : testing::Test {
  TestFlow test;
  int32_t closed = 0;

  WayHomeTest() {
    QorvUICentralizer::OnWonLostDisplaysClosed.Add(nullptr, [this] { ++closed; });
  }
  // Sets the location before the stage, so that whatever reacts to PostCombat already finds the
  // new location.
  void Fought(Location::LOCATIONTYPE a_type) {
    Location location;
    location.Type = a_type;
    test.Combat().SetLocation(location);
    test.Combat().SetStage(CombatManager::Stage::PostCombat);
  }
  void ConcludeCombat() { test.Combat().SetStage(CombatManager::Stage::OutOfCombat); }
};

}  // namespace

TEST_F(WayHomeTest, ShowsNewRegionAfterLoadingScreen) {
  test.AddScreen<RegionCompletedUI>("m_regionCompletedUITID");
  const auto region = New<RegionData>();
  // An unlocked region is what the flow has to announce with the RegionCompletedUI once the player
  // is back.
  region->SetIsUnlocked(true);
  test.fight.player->MapData->RegionsData = {region};
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);

  test.flow->CloseWonLostDisplays(false, CombatMode::SUPPLYRUN);
  EXPECT_TRUE(LoadingScreen::IsShown());
  TestClock::Frames(3);
  EXPECT_EQ(closed, 0);  // the combat is not concluded yet
  ConcludeCombat();
  TestClock::Frames(1);
  EXPECT_EQ(closed, 1);
  // The displays count as closed while the loading screen still covers the scene. The new region
  // must wait until the screen is gone, or the player would not see it appear.
  EXPECT_TRUE(LoadingScreen::IsShown());
  EXPECT_FALSE(TestFlow::Shown<RegionCompletedUI>());
  TestClock::Frames(3);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_TRUE(TestFlow::Shown<RegionCompletedUI>());
}

TEST_F(WayHomeTest, ReturnsHomeWithoutTargetToRetry) {
  Fought(Location::LOCATIONTYPE::PVPTOWNS);
  test.flow->SetPVPTown(test.fight.data);
  // Without a town the wish to retry, passed as true below, cannot be met, so the flow must take
  // the normal way home.
  test.flow->ClearPvPTown();
  test.flow->CloseWonLostDisplays(true, CombatMode::PVP_ATTACKER);
  EXPECT_FALSE(test.Combat().IsRetrying);
  ConcludeCombat();
  TestClock::Frames(4);
  EXPECT_EQ(closed, 1);
  EXPECT_TRUE(LoadingScreen::IsHidden());
  EXPECT_EQ(test.flow->CombatLocation().Type, Location::LOCATIONTYPE::NONE);
}

TEST_F(WayHomeTest, RetryStartsBeforeCombatConcludes) {
  Fought(Location::LOCATIONTYPE::PVPTOWNS);
  test.flow->SetPVPTown(test.fight.data);
  test.flow->CloseWonLostDisplays(true, CombatMode::PVP_ATTACKER);
  EXPECT_TRUE(test.Combat().IsRetrying);
  // No frame has passed and the combat is still in PostCombat, so a retry closes the displays at
  // once. The location must survive, because the next attempt uses it.
  EXPECT_EQ(closed, 1);
  EXPECT_EQ(test.flow->CombatLocation().Type, Location::LOCATIONTYPE::PVPTOWNS);
}

TEST_F(WayHomeTest, ShowsAndClosesSummary) {
  test.AddScreen<CombatSummaryUI>("m_combatSummaryUITID");
  CombatCompletionState state;
  state.Win = true;
  Fought(Location::LOCATIONTYPE::SUPPLYRUN);
  test.flow->DisplayCombatResults(state);
  EXPECT_TRUE(test.flow->IsSummaryActive());
  test.flow->CloseWonLostDisplays(false, CombatMode::SUPPLYRUN);
  ConcludeCombat();
  // One frame to notice the end of the combat and three for the loading screen, as in the first
  // test.
  TestClock::Frames(4);
  EXPECT_FALSE(test.flow->IsSummaryActive());
}

TEST_F(WayHomeTest, SkipsFadeCallbackForOwnTown) {
  using enum Location::LOCATIONTYPE;
  std::vector<Location::LOCATIONTYPE> placed;
  for (const Location::LOCATIONTYPE type : {SUPPLYRUN, OWNTOWN, REPLAY}) {
    Location location;
    location.Type = type;
    test.flow->SetCombatLocation(location);
    // No frame passes between the calls and the check, so a callback that runs has to do so before
    // the call returns.
    test.flow->WaitForCombatSummaryPanelFade([&] { placed.push_back(type); });
  }
  EXPECT_THAT(placed, testing::ElementsAre(SUPPLYRUN, REPLAY));
}

TEST_F(WayHomeTest, OpensDefenseLogAfterRevenge) {
  test.AddScreen<DefenseRewardsUI>("m_defenseRewardsTID");
  SceneObject::New("TopBar")->Add<WorldRegionTownNameHUDUI>();
  // The case without revenge comes first, because a log opened by the other case could still be on
  // the canvas and be found here.
  for (const bool isRevenge : {false, true}) {
    Fought(Location::LOCATIONTYPE::PVPTOWNS);
    test.Combat().IsRevenge = isRevenge;
    test.flow->CloseWonLostDisplays(false, CombatMode::PVP_ATTACKER);
    ConcludeCombat();
    TestClock::Frames(4);
    EXPECT_EQ(TestFlow::Shown<DefenseRewardsUI>() != nullptr, isRevenge);
  }
}

}  // namespace qorv
