// Checks that the neighbours' towns could have been built by any player of the same level.
#include "server/battle/TownPlan.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

#include "foundation/files/Files.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/FightAverages.h"
#include "server/battle/TownDefinition.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"

namespace qorv {
namespace {

struct TownPlanTest : testing::Test, TownViewPort {
  TownPlanTest() { Battle::StartManagers("content"); }

  static std::vector<TownPlan> Neighbours() {
    const Json content = Json::Parse(Files::Read("content/server/Neighbours.json"));
    std::vector<TownPlan> neighbours;
    for (const Json& person : content["people"].Items()) neighbours.emplace_back(person);
    std::ranges::sort(neighbours, {}, &TownPlan::Trophies);
    return neighbours;
  }
  // Loads the town as if it belonged to the player.
  TownInstance& Enter(const Json& a_town) {
    const auto town = SerializerBridge::FromJson(Json::Object({{"Obj", a_town}}).ToText()).GetObject<TownData>();
    town->Grid->m_autoRouteRoads = true;
    town->Grid->CreateGrid(*town);
    TownInstance::LoadNewTown(*game, town);
    return *game->CurrentTown;
  }
  TownMode Mode() const override { return TownMode::Home; }

  Ref<GameInstance> game = BattleHud::NewGame();
  const TownViewPort::Installation townViewPort{*this};
};

}  // namespace

TEST_F(TownPlanTest, PlayersOfSameLevelCanBuildThem) {
  for (const TownPlan& plan : Neighbours()) {
    SCOPED_TRACE(plan.Name());
    TownInstance& town = Enter(TownDefinition(plan.Draw()).PlayerTown());
    const GridData& grid = *town.Data->Grid;
    size_t towers = 0;
    std::map<int32_t, int32_t> houses;
    for (const Ref<BuildingTileOccupant>& building : grid.GetBuildings(false)) {
      const BuildingTemplate& kind = *building->Template();
      kind.RequiresTowerDeploymentArea() ? ++towers : ++houses[kind.TemplateID];
      EXPECT_TRUE(grid.IsWithinGridPlacementBounds(building->GridPos, kind.Dimension.X, kind.Dimension.Y));
    }
    EXPECT_EQ(towers, plan.Towers().size());  // at home, towers outside of their area would be missing
    int32_t walls = 0;
    for (int32_t level = 1; level <= town.TownLevel(); ++level) {
      const TownDataTemplate& gains = *TownDataManager::Get().FindTownData(level);
      walls += gains.m_additionalWallPieces + gains.m_additionalGatePieces;
      for (const auto& gain : gains.m_buildingTemplateDatas) {
        houses[gain->BuildingTemplateId] -= gain->BuildingTemplateIndex;
      }
    }
    for (const int32_t kind : {1, 2, 3}) EXPECT_LE(houses[kind], 0) << kind;
    for (const int32_t kind : {1201, 1202, 1203}) EXPECT_EQ(houses[kind], 1) << kind;
    EXPECT_LE(grid.GetWalls().size(), static_cast<size_t>(walls));
    town.TakeTownSnapshot();
    const TownDataTemplate& level = *TownDataManager::Get().FindTownData(town.TownLevel());
    EXPECT_LE(town.TowerPts(), level.m_totalTowerPts);
    EXPECT_LE(town.ConstructPts(), level.m_totalConstructionPts);
  }
}

TEST_F(TownPlanTest, TownsDifferAndTrophiesAddTowers) {
  const std::vector<TownPlan> neighbours = Neighbours();
  std::set<std::string> towns;
  for (const TownPlan& plan : neighbours) towns.insert(plan.Draw()["map"].ToText());
  EXPECT_EQ(towns.size(), neighbours.size());
  EXPECT_TRUE(std::ranges::is_sorted(neighbours, {}, [](const TownPlan& a_plan) { return a_plan.Towers().size(); }));
  EXPECT_TRUE(std::ranges::is_sorted(neighbours, {}, [](const TownPlan& a_plan) {
    int32_t levels = 0;
    for (const int32_t tower : a_plan.Towers()) levels += a_plan.LevelOf(tower);
    return levels;
  }));
  EXPECT_GE(neighbours.back().Towers().size(), 3 * neighbours.front().Towers().size());
  EXPECT_EQ(neighbours.front().Draw(), neighbours.front().Draw());
}

// Uses the units that everybody has, in the towns that a new player meets first.
TEST_F(TownPlanTest, NewcomersWinFirstDuels) {
  constexpr int32_t c_first = 1000, c_reach = 200;
  FightAverages sum;
  int32_t count = 0;
  for (const TownPlan& plan : Neighbours()) {
    if (std::abs(plan.Trophies() - c_first) > c_reach) continue;
    sum += SimulateFights(TownDefinition(plan.Draw()), AttackStrategy::Newcomer(), {1, 3, 4}, 1, 3,
                          Battle::Place::PlayerTown);
    ++count;
  }
  ASSERT_GT(count, 4);
  EXPECT_GE((sum / count).won, 70);
}

}  // namespace qorv
