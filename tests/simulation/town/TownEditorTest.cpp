#include <fmt/format.h>
#include <gmock/gmock.h>

#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/town/grid/RoadBuilder.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "tests/simulation/combat/TestFight.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

struct TownEditorTest : testing::Test, TestFight {
  Ref<TownDataManager> levels = TestTownLevels(1, [](TownDataTemplate& a_level) {
    a_level.m_totalTowerPts = 5;
    a_level.m_totalConstructionPts = 9;
  });

  TownEditorTest() {
    BuildingTemplate& house = *manager->FindBuilding(House2);
    house.m_placementType = PlacementType::Construction;
    house.m_placementCost = 2;
    TowerDataTemplate& tower = AddTowerKind(50);
    tower.m_placementType = PlacementType::Tower;
    tower.m_placementCost = 3;
    RecordTower(50, {5, 5});
    Walls({{-5, -5}, {-4, -5}});
    data->Grid->m_autoRouteRoads = true;
    data->m_towerSlots = {50};
    data->DefenseSlotCount = 1;
    Load();
  }

  // Returns the positions of all buildings, the placement points and the first tower slot as text.
  std::string Layout() const {
    std::vector<std::string> buildings;
    for (const auto& building : data->Grid->GetBuildings(true)) {
      const IntVector2 tile = GridData::WorldToGridCoordinates(building->BuildingInstance()->Position());
      buildings.push_back(fmt::format("{} at {} {}, middle at {} {}", building->Template()->TemplateID,
                                      building->GridPos.X, building->GridPos.Y, tile.X, tile.Y));
    }
    std::ranges::sort(buildings);
    return fmt::format("{} of {} and {}, slot {}", fmt::join(buildings, ", "), town->ConstructPts(), town->TowerPts(),
                       town->GetDefenseTowerBySlotIndex(0));
  }
  void Move(IntVector2 a_from, IntVector2 a_to) {
    const Ref<BuildingInstance> building = BuildingAt(a_from);
    const Ref<BuildingTileOccupant> tile = building->Tile;
    town->RemoveBuilding(*tile, true, true);
    tile->GridPos = a_to;
    tile->SyncPositionToTile();
    town->AddBuilding(tile, true);
  }
};

TEST_F(TownEditorTest, ResetRestoresLayout) {
  const std::string before = Layout();
  EXPECT_EQ(town->ConstructPts(), 6);
  EXPECT_EQ(town->TowerPts(), 3);
  for (int round = 0; round < 2; ++round) {
    if (round == 0) town->TakeTownSnapshot();
    Move({-10, 0}, {-10, 4});
    Move({0, 0}, {0, 4});
    Move({10, 0}, {10, 4});
    EXPECT_NE(Layout(), before);
    town->SetTowerInSlot(0, -1);
    EXPECT_EQ(town->TowerPts(), 0);
    town->ResetTown();
    EXPECT_EQ(Layout(), before);
    EXPECT_EQ(town->Buildings().size(), 4u);
    EXPECT_EQ(town->Walls().size(), 2u);
  }
}

TEST_F(TownEditorTest, ResetRestoresShapeOfMovedWall) {
  const auto shape = [&](WallType a_type) { return manager->GetWallTemplate(a_type); };
  const Ref<BuildingInstance> wall = shape(WallType::Straight)->CreateInstance(game.Get());
  town->AddBuilding(New<WallTileOccupant>(wall, IntVector2(5, -9), 1), true);
  const std::string before = Layout();
  town->TakeTownSnapshot();
  wall->Data->SetTemplate(shape(WallType::Corner));  // moving a wall adapts its shape to the neighbours
  EXPECT_NE(Layout(), before);
  town->ResetTown();
  EXPECT_EQ(Layout(), before);
}

TEST_F(TownEditorTest, ResetEmptiesSlots) {
  data->m_towerSlots = {0, 0};
  data->DefenseSlotCount = 2;
  town->TakeTownSnapshot();
  town->SetTowerInSlot(0, 50);
  town->ResetTown();
  EXPECT_FALSE(town->IsTowerDeployed(50));
}

TEST_F(TownEditorTest, DeploymentZonesMoveWithBuildings) {
  BuildingTemplate& house = *manager->FindBuilding(House2);
  house.DeploymentDimesnion = {1, 1};
  house.DeploymentType = DeploymentType::Deployable;
  Move({-10, 0}, {-10, 4});
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(-11, 6), DeploymentType::Deployable);
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(-11, 0), DeploymentType::Invalid);

  town->TakeTownSnapshot();
  Move({-10, 4}, {-10, 10});
  town->ResetTown();
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(-11, 6), DeploymentType::Deployable);
  EXPECT_EQ(town->DeploymentGrid->GetDeploymentType(-11, 0), DeploymentType::Invalid);
}

TEST_F(TownEditorTest, CitizensUseNewRoads) {
  const auto ground = [&](IntVector2 a_tile) {
    return data->Grid->NavTree()->GetLeafNode(QuadPoint(Center(a_tile.X, a_tile.Y)))->LeafNodeType;
  };
  const auto isWalkedLikeARoad = [&](int32_t a_x, int32_t a_y) { return ground({a_x, a_y}) == LeafType::Road; };
  EXPECT_TRUE(isWalkedLikeARoad(-9, -5));
  town->TakeTownSnapshot();
  Move({-10, 0}, {-9, -5});
  RoadBuilder(*town).Build();
  town->ClearTownSnapShot();
  int roads = 0;
  for (const Ref<RoadTileOccupant>& tile : data->Grid->GetRoads()) {
    EXPECT_EQ(isWalkedLikeARoad(tile->GridPos.X, tile->GridPos.Y), !tile->IsEmptyPlot()) << tile->ToString();
    roads += !tile->IsEmptyPlot();
  }
  EXPECT_GT(roads, 100);
}

TEST_F(TownEditorTest, PlacementPointsLimitBuildings) {
  const TownDataTemplate& level = *levels->FindTownData(1);
  EXPECT_TRUE(town->CanAffordPlacementCost(PlacementType::Tower, 2, level));
  EXPECT_FALSE(town->CanAffordPlacementCost(PlacementType::Tower, 3, level));
  EXPECT_TRUE(town->CanAffordPlacementCost(PlacementType::None, 99, level));
  EXPECT_TRUE(town->CanAffordBuildingPlacementCost(*manager->FindBuilding(House2)));
  town->AddBuilding(
      New<BuildingTileOccupant>(manager->FindBuilding(House2)->CreateInstance(game.Get()), IntVector2(0, 8)), true);
  EXPECT_EQ(town->ConstructPts(), 8);
  EXPECT_FALSE(town->CanAffordBuildingPlacementCost(*manager->FindBuilding(House2)));
}

}  // namespace
}  // namespace qorv
