// Checks that the numbers in the shipped content lead to the intended fights. If one of these tests fails, adjust the
// manifests. The tool qorv_battle shows each fight.
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "foundation/json/Json.h"
#include "server/battle/Battle.h"
#include "server/battle/FightAverages.h"
#include "server/battle/RandomBattles.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {
namespace {

using enum AttackStrategy::Powers;
using enum AttackStrategy::Side;

double StarsOf(const TownDefinition& a_town, const AttackStrategy& a_strategy, int32_t a_fights = 2) {
  return SimulateFights(a_town, a_strategy, a_town.Attackers(), a_town.AttackersLevel(), a_fights).stars;
}

// Checks every point of interest, with the units that the player has by then.
TEST(AuthoredBattles, ThoughtfulPlayWinsAndCarelessPlayLoses) {
  Battle::StartManagers("content");
  for (const std::string& name : TownDefinition::Names("content")) {
    const TownDefinition town = TownDefinition::Load("content", name);
    if (!town.IsPoint() || town.IsForNewcomers()) continue;
    EXPECT_GE(StarsOf(town, {}), 1.2) << name;
    EXPECT_LE(StarsOf(town, AttackStrategy::Careless(), 1), 1) << name;
  }
}

// The first fight uses lent units, the second one the units that every player has.
TEST(AuthoredBattles, NobodyLosesFirstTwoFights) {
  Battle::StartManagers("content");
  const TownDefinition first = TownDefinition::Load("content", "NewBarony");
  for (const AttackStrategy& strategy : {AttackStrategy::Newcomer(), AttackStrategy::Careless()}) {
    EXPECT_EQ(SimulateFights(first, strategy, first.Attackers(), first.AttackersLevel(), 5).won, 100) << strategy.name;
  }
  EXPECT_EQ(SimulateFights(TownDefinition::Load("content", "Hamlet"), AttackStrategy::Newcomer(), {1, 3}, 1, 5).won,
            100);
}

// Tests each of the three in a town that was designed for it.
TEST(AuthoredBattles, PowersGroupsAndMixedArmiesWinStars) {
  Battle::StartManagers("content");
  const TownDefinition ford = TownDefinition::Load("content", "Ford");
  const double thoughtful = StarsOf(ford, {}, 4);
  EXPECT_GT(thoughtful, StarsOf(ford, {"", Weak, true, Wasted}, 8));
  EXPECT_GT(thoughtful, StarsOf(ford, {"", Weak, true, None}));
  const TownDefinition orchard = TownDefinition::Load("content", "Orchard");
  EXPECT_GT(StarsOf(orchard, {}), StarsOf(orchard, {"", Weak, false}));
  const TownDefinition quarry = TownDefinition::Load("content", "Quarry");
  for (const int32_t unit : quarry.Attackers()) {
    EXPECT_GT(StarsOf(quarry, {}), StarsOf(quarry, {"", Weak, true, WellPlaced, {unit}})) << unit;
  }
}

// For each kind of tower, one unit destroys it easily and another one struggles.
TEST(AuthoredBattles, EveryTowerHasUnitThatBeatsIt) {
  Battle::StartManagers("content");
  constexpr int32_t c_brawler = 1, c_caller = 2, c_marksman = 3, c_kite = 4, c_runner = 5, c_strider = 8, c_parasol = 9,
                    c_catapult = 10;
  constexpr int32_t c_repeater = 1101, c_mortar = 1102, c_chiller = 1103, c_coil = 1104, c_gong = 1105, c_lurker = 1106,
                    c_walls = 0;
  const auto fight = [](int32_t a_unit, int32_t a_tower) {
    return SimulateFights(CreateTestTown(a_tower), {"", Weak, true, None}, {a_unit}, 1, 3);
  };
  for (const auto& [tower, master, victim] : {std::tuple{c_repeater, c_caller, c_kite},
                                              {c_mortar, c_kite, c_caller},
                                              {c_chiller, c_marksman, c_caller},
                                              {c_coil, c_catapult, c_caller},
                                              {c_gong, c_strider, c_parasol},
                                              {c_lurker, c_marksman, c_runner},
                                              {c_walls, c_brawler, c_marksman}}) {
    const FightAverages won = fight(master, tower), lost = fight(victim, tower);
    EXPECT_EQ(won.won, 100) << tower;
    EXPECT_LE(won.losses, 10) << tower;
    EXPECT_GT(lost.seconds, won.seconds + 15) << tower;
  }
}

TEST(AuthoredBattles, UnitsWalkThroughNearbyGapInWall) {
  Battle::StartManagers("content");
  // `a_distance` is the number of tiles between the gap and the straight way to the hall.
  const auto makeTown = [](size_t a_distance) {
    Json map = Json::Array();
    for (int32_t line = 0; line < 32; ++line) {
      std::string signs(32, line == 10 ? '#' : '.');
      if (line == 10) signs.replace(16 + a_distance, 2, "..");
      if (line >= 16 && line <= 18) signs.replace(15, 3, "TTT");
      map.Add(signs);
    }
    const Json legend = Json::Object({{"T", Json::Object({{"building", 1201}, {"star", 1}})}});
    const Json zones = Json::Object({{"North", Json::Array({0, 0, 32, 4})}});
    return TownDefinition(
        Json::Object({{"name", "Gap"}, {"legend", legend}, {"zones", zones}, {"map", std::move(map)}}));
  };
  constexpr int32_t c_brawler = 1;  // breaks a wall sooner than it would reach a distant gap
  for (const int32_t unit : ScriptedAttacker::AllUnits()) {
    const TownDefinition town = makeTown(unit == c_brawler ? 5 : 8);
    Battle battle(town, Battle::Place::Point, std::vector{unit});
    battle.Visit(1);
    battle.Start();
    battle.Deploy(unit, GridData::GridToWorldCoordinatesCentered({0, 12}));
    const BuildingInstance& hall = *battle.Town().Buildings().front();
    while (battle.IsRunning() && hall.HP == hall.MaxHP()) battle.Tick();
    EXPECT_LT(hall.HP, hall.MaxHP()) << unit;
    EXPECT_TRUE(std::ranges::all_of(battle.Town().Walls(), [](const Ref<BuildingInstance>& a_wall) {
      return a_wall->HP == a_wall->MaxHP();
    })) << unit;
  }
}

// Units attack the nearest building, even behind a wall. Houses outside would lure them out of the town while there are
// still stars to win inside.
TEST(AuthoredBattles, WalledTownsHaveNoHousesOutside) {
  Battle::StartManagers("content");
  for (const std::string& name : TownDefinition::Names("content")) {
    const TownDefinition town = TownDefinition::Load("content", name);
    if (!town.IsPoint() || name == "Rival") continue;  // opponents may have houses anywhere
    Battle battle(town, Battle::Place::Point, town.Attackers());
    battle.Visit(1);
    const TownInstance::BuildingList& walls = battle.Town().Walls();
    if (walls.empty()) continue;
    const auto x = [](const Ref<BuildingInstance>& a_building) { return a_building->Position().x; };
    const auto z = [](const Ref<BuildingInstance>& a_building) { return a_building->Position().z; };
    const auto columns = std::ranges::minmax(walls, {}, x), rows = std::ranges::minmax(walls, {}, z);
    int32_t starsOutside = 0, housesOutside = 0;
    for (const Ref<BuildingInstance>& building : battle.Town().Buildings()) {
      if (x(building) > x(columns.min) && x(building) < x(columns.max) && z(building) > z(rows.min) &&
          z(building) < z(rows.max)) {
        continue;
      }
      starsOutside += building->Data->StarBuilding();
      housesOutside += building->Template()->IsFodderBuilding();
    }
    EXPECT_TRUE(starsOutside > 0 || housesOutside == 0) << name;
  }
}

// This must also hold if a deployment zone opens late, where buildings are still standing.
TEST(AuthoredBattles, UnitsAreNotPlacedInsideBuildings) {
  Battle::StartManagers("content");
  const TownDefinition hamlet = TownDefinition::Load("content", "Hamlet");
  Battle battle(hamlet, Battle::Place::Point, hamlet.Attackers());
  battle.Visit(1);
  battle.Start();
  battle.Town().AddActiveDeploymentZone(
      New<DeploymentZone>(IntVector2(0, 0), IntVector2(31, 31), DeploymentType::Deployable, 100, 99));
  const BuildingInstance& building = *battle.Town().Buildings().front();
  EXPECT_FALSE(battle.IsOpen(building.Data->GridPos()));
  EXPECT_TRUE(battle.IsOpen({14, 3}));
  battle.End();
}

TEST(AuthoredBattles, RandomBattlesCanBeReplayed) {
  Battle::StartManagers("content");
  const RandomBattles battles("content");
  for (int32_t number = 1; number <= 5; ++number) EXPECT_NO_THROW(battles.Verify(number)) << number;
}

// The leak check at the end of the process reports anything that is left.
TEST(AuthoredBattles, AbortedBattlesLeaveNothingBehind) {
  Battle::StartManagers("content");
  const RandomBattles battles("content");
  for (const int32_t number : {3, 6, 7, 8}) battles.Interrupt(number);
}

}  // namespace
}  // namespace qorv
