#include "simulation/units/CitizenInstance.h"

#include <gtest/gtest.h>

#include "simulation/ports/TownViewPort.h"
#include "tests/simulation/combat/TestFight.h"

namespace qorv {
namespace {

struct CitizenInstanceTest : testing::Test, TestFight, TownViewPort {
  TownMode mode = TownMode::Home;

  CitizenInstanceTest() {
    soldier.IsCitizen = true;
    soldier.TownPrefabID = 70;
    soldier.CombatPrefabID = 71;
    soldier.TownMoveSpeed = FixedValue(11);
    data->Grid->m_autoRouteRoads = true;
  }
  ~CitizenInstanceTest() override { town->RemoveActiveCitizens(); }
  TownMode Mode() const override { return mode; }
  const TownViewPort::Installation townViewPort{*this};
};

TEST_F(CitizenInstanceTest, UsesTemplateIdWithoutInstanceId) {
  const auto walker = New<CitizenInstance>(squad[0], *game, -1, false);
  EXPECT_EQ(walker->InstanceID(), c_soldier);
  EXPECT_EQ(walker->GenerateDebugName(), "");
  const auto fighter = New<CitizenInstance>(squad[0], *game, 300, false);
  EXPECT_EQ(fighter->InstanceID(), 300);
  EXPECT_EQ(fighter->GenerateDebugName(), " [44]");
}

TEST_F(CitizenInstanceTest, UsesTownModelOnlyAtHome) {
  Load();
  const auto citizen = New<CitizenInstance>(squad[0], *game, -1, false);
  EXPECT_EQ(citizen->ChooseModel(soldier, false, false), 70);
  StartCombat();
  EXPECT_EQ(citizen->ChooseModel(soldier, false, false), 71);
  EXPECT_EQ(citizen->ChooseModel(soldier, true, false), 70);
  EndCombat();
  mode = TownMode::PvP;
  EXPECT_EQ(citizen->ChooseModel(soldier, false, false), 71);
  soldier.IsCitizen = false;
  EXPECT_EQ(citizen->ChooseModel(soldier, false, false), 0);
}

TEST_F(CitizenInstanceTest, TurnsTheShortWayAfterManyTurns) {
  Load();
  town->RefreshActiveCitizens(false);
  const Ref<CitizenInstance> citizen = town->ActiveCitizens().at(0);
  citizen->SetRotation(3 * FixedMath::c_divsPerCircle);
  ASSERT_GT(TicksUntil([&] { return citizen->MovingToLocation(); }), 0);
  const FixedVector3 start = citizen->Position();
  const int32_t halfTurn = FixedMath::c_halfCircle / citizen->Template()->MaxStationaryTurnPerFrame().ToInt();
  const int32_t ticks = TicksUntil([&] { return citizen->Position() != start; });
  EXPECT_GT(ticks, 0);
  EXPECT_LE(ticks, halfTurn + 2);
}

TEST_F(CitizenInstanceTest, RestsForTwentySecondsAtEachRoad) {
  Load();
  town->RefreshActiveCitizens(false);
  ASSERT_EQ(town->ActiveCitizens().size(), 1u);
  const Ref<CitizenInstance> citizen = town->ActiveCitizens()[0];
  std::vector<int32_t> rests;
  int32_t still = 0;
  for (int32_t tick = 0; tick < 6000; ++tick) {
    const FixedVector3 before = citizen->Position();
    Tick();
    if (citizen->Position() == before) {
      ++still;
    } else {
      if (still > 100) rests.push_back(still);
      still = 0;
    }
  }
  ASSERT_GE(rests.size(), 2u);
  for (const int32_t rest : rests) {
    EXPECT_GE(rest, 600);
    EXPECT_LT(rest, 640);
  }
}

}  // namespace
}  // namespace qorv
