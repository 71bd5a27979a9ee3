#include "analytics/events/GameReports.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "server/battle/Battle.h"
#include "server/battle/TownDefinition.h"
#include "simulation/player/AnalyticsData.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {
namespace {

TEST(GameReports, CountUnitsAndTowersOfBattle) {
  const TestClock clock;
  GameReports reports;
  const AnalyticsPort::Installation installed(reports);
  Battle::StartManagers("content");
  const TownDefinition hamlet = TownDefinition::Load("content", "Hamlet");
  Battle battle(hamlet, Battle::Place::Point, {1, 3}, 8);
  battle.Visit(1);
  battle.Start();
  const size_t towers = reports.Towers().size();
  EXPECT_GT(towers, 0U);
  for (const int32_t unit : {1, 3, 1, 1, 3}) {
    while (battle.IsRunning() && !battle.CanPay(unit)) battle.Tick();
    battle.Deploy(unit, GridData::GridToWorldCoordinatesCentered({-14, 0}));
    battle.Tick();
  }
  while (battle.IsRunning()) battle.Tick();
  battle.End();

  const std::vector<TroopEntry> troops = reports.Troops();
  ASSERT_EQ(troops.size(), 2U);
  EXPECT_EQ(troops[0].quantity, 3);
  EXPECT_EQ(troops[1].quantity, 2);
  EXPECT_EQ(troops[0].rank, 8);
  EXPECT_GT(troops[0].totalDamage + troops[1].totalDamage, 0);
  EXPECT_EQ(reports.Towers().size(), towers);
}

TEST(AnalyticsData, RemembersChangeOfRecommendedArmy) {
  AnalyticsData counts;
  counts.LogArmySwap();
  EXPECT_EQ(counts.m_usedRecommeded, 0);
  counts.UseRecommendedArmy();
  counts.LogArmySwap();
  counts.LogArmySwap();
  EXPECT_EQ(counts.m_usedRecommeded, 2);
  EXPECT_EQ(counts.m_armySwaps, 3);
}

}  // namespace
}  // namespace qorv
