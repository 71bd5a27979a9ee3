// Tests pausing a fight with StopCombatAction.
#include "tutorial/staging/StopCombatAction.h"

#include "driver/TestClock.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {
namespace {

struct StopCombatTest : testing::Test {
  static constexpr int32_t c_arrival = 45;
  TestClock clock;
  TestPlayer fight;
  CombatManager& combat = *fight.game->Combat;
  Ref<StopCombatAction> step = New<StopCombatAction>();

  StopCombatTest() {
    fight.soldier.CombatSpawnDuration = c_arrival;
    fight.Load();
  }
  void StartFight() {
    fight.Start(Location::LOCATIONTYPE::OWNTOWN);
    fight.Deploy({150, 0, 0});
    Ticks(100);
  }
  // Runs ticks of the fight, with one frame for each.
  void Ticks(int32_t a_count) {
    for (int32_t i = 0; i < a_count; ++i) {
      fight.Tick();
      TestClock::Frames(1, 1.0f / 30);
    }
  }
  int32_t Frame() const { return fight.game->Logic->FrameNumber(); }
  // Describes everything that must not change while the fight is paused.
  std::string State() const {
    std::string state = std::to_string(combat.RemainingCombatTicks) + " " + combat.Goo.ToString();
    for (const auto& unit : fight.town->ActiveCombatUnits()) state += " " + unit->Position().ToString();
    for (const auto& building : fight.town->Buildings()) state += " " + std::to_string(building->HP);
    return state;
  }
};

}  // namespace

TEST_F(StopCombatTest, ResumesFightInSameState) {
  EXPECT_FALSE(step->CanStart()) << "there is no fight";
  StartFight();
  ASSERT_TRUE(step->CanStart());
  step->Start();
  const std::string state = State();
  Ticks(30);
  EXPECT_EQ(State(), state);
  EXPECT_EQ(step->CheckResult(nullptr), StatefulAction::Succeeded);
  EXPECT_TRUE(fight.game->Input->Recording()->m_adj);

  step->CleanUp();
  TestClock::Frames(3);
  EXPECT_EQ(State(), state);
  Ticks(2);
  EXPECT_NE(State(), state);
  EXPECT_TRUE(combat.UpdateCombatTimer() && combat.UpdateGooBar());
}

TEST_F(StopCombatTest, RestartsArrivalOfUnitsDeployedMeanwhile) {
  StartFight();
  step->Start();
  const int32_t time = combat.RemainingCombatTicks;
  Ticks(5);
  const int32_t sent = Frame();
  fight.Deploy({150, 0, 30});
  Ticks(5);
  step->CleanUp();
  ASSERT_EQ(fight.town->Attackers().size(), 2u);
  const Ref<UnitInstance> late = fight.town->Attackers().back();

  while (late->Paused() && Frame() < sent + 200) Ticks(1);
  EXPECT_GE(Frame(), sent + c_arrival);
  EXPECT_LE(Frame(), sent + c_arrival + 6);
  EXPECT_EQ(combat.RemainingCombatTicks, time);
  EXPECT_FALSE(late->HasSpawned());
  Ticks(c_arrival + 1);
  EXPECT_TRUE(late->HasSpawned());
}

TEST_F(StopCombatTest, SuccessiveStepsKeepFightPaused) {
  StartFight();
  step->Start();
  const std::string state = State();
  Ref<StopCombatAction> next = New<StopCombatAction>();
  for (int i = 0; i < 3; ++i) {
    step->CleanUp();
    next->Start();
    std::swap(next, step);
    Ticks(10);
    EXPECT_EQ(State(), state);
  }
  step->CleanUp();
  Ticks(5);
  EXPECT_NE(State(), state);
}

TEST_F(StopCombatTest, AllowsGivingUpPausedFight) {
  StartFight();
  step->Start();
  Ticks(5);
  combat.BailOutOfCombat = true;
  step->CheckResult(nullptr);
  Ticks(1);
  EXPECT_EQ(combat.CurrentStage, CombatManager::Stage::PostCombat);
  step->CleanUp();
  Ticks(5);
}

TEST_F(StopCombatTest, DoesNotResumeEndedFight) {
  StartFight();
  const Ref<UnitInstance> soldier = fight.town->Attackers().front();
  step->Start();
  combat.ShutdownCombat(true);
  EXPECT_FALSE(soldier->Paused()) << "it may come back in another fight";
  step->CleanUp();
  const FixedVector3 place = soldier->Position();
  Ticks(10);
  EXPECT_EQ(soldier->Position(), place) << "it is no process any more";
  EXPECT_FALSE(combat.InCombat());
}

}  // namespace qorv
