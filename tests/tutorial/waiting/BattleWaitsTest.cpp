// Tests steps that wait for something in a fight.
#include "tutorial/waiting/BattleWaits.h"

#include "driver/TestClock.h"
#include "tests/simulation/combat/TestPlayer.h"
#include "tests/tutorial/Authored.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

using enum StatefulAction::ActionResult;

struct BattleWaitsTest : testing::Test {
  static constexpr int32_t c_arrival = 45;
  TestClock clock;
  TestPlayer fight;

  BattleWaitsTest() {
    fight.soldier.CombatSpawnDuration = c_arrival;
    fight.Load();
  }
  void StartFight() { fight.Start(Location::LOCATIONTYPE::OWNTOWN); }
};

}  // namespace

TEST_F(BattleWaitsTest, WaitsForUnitUntilArrivedOrRemoved) {
  StartFight();
  const auto step = Authored<WaitForUnitSpawnAction>(R"({"m_unitID": 1})");
  EXPECT_FALSE(step->CanStart()) << "nobody was sent";
  fight.Deploy({150, 0, 0});
  fight.Ticks(10);
  ASSERT_TRUE(step->CanStart());
  step->Start();
  EXPECT_EQ(step->CheckResult(nullptr), InProgress);
  fight.Ticks(c_arrival);
  EXPECT_EQ(step->CheckResult(nullptr), Succeeded);

  fight.Deploy({150, 0, 30});
  fight.Ticks(5);
  fight.town->Attackers().front()->RemoveFromWorld();
  EXPECT_EQ(step->CheckResult(nullptr), Succeeded);
  step->CleanUp();
}

TEST_F(BattleWaitsTest, WaitsForEachStarBuilding) {
  const auto step = Authored<StarBuildingDestroyedAction>("{}");
  EXPECT_FALSE(step->CanStart()) << "there is no fight";
  StartFight();
  for (const size_t star : {0, 1}) {
    ASSERT_TRUE(step->CanStart());
    step->Start();
    EXPECT_EQ(step->CheckResult(nullptr), InProgress);
    fight.DestroyStar(star);
    EXPECT_EQ(step->CheckResult(nullptr), Succeeded);
    step->CleanUp();
  }
}

TEST_F(BattleWaitsTest, IgnoresSummaryClosedBeforeStart) {
  const auto step = Authored<ListenForWonLostDisplaysClosedAction>("{}");
  QorvUICentralizer::OnWonLostDisplaysClosed.Raise();
  step->Start();
  EXPECT_EQ(step->CheckResult(nullptr), InProgress);
  QorvUICentralizer::OnWonLostDisplaysClosed.Raise();
  EXPECT_EQ(step->CheckResult(nullptr), Succeeded);
  step->CleanUp();
  EXPECT_EQ(step->CheckResult(nullptr), InProgress);
}

}  // namespace qorv
