// A town to try things in, with a few kinds of buildings of its own: houses of 1, 2 and 3 tiles (their ids are their
// sizes), one of 3 tiles with a skirt, a tower, and all wall shapes. It is the game's current town.
//
//   TestTown town(32, 32);
//   town.Record(TestTown::House3, {0, 0});
//   town.Walls({{5, 5}, {6, 5}});
//   town.Load();
#pragma once

#include <set>
#include <string>
#include <vector>

#include "battle/BattleHud.h"
#include "serialization/BitStream.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/InputRecorder.h"
#include "simulation/state/BuildingAppearanceTemplate.h"
#include "simulation/state/BuildingData.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/state/BuildingManager.h"
#include "simulation/state/BuildingTileOccupant.h"
#include "simulation/state/GameInstance.h"
#include "simulation/state/GridData.h"
#include "simulation/state/RandomManager.h"
#include "simulation/state/TownData.h"
#include "simulation/state/TownInstance.h"
#include "simulation/state/WallTileOccupant.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

class TestTown {
 public:
  enum Kind : int32_t { House1 = 1, House2, House3, Skirted3, TownHall, FirstWall = 100 };

  Ref<BuildingManager> manager = New<BuildingManager>();
  Ref<GameInstance> game = BattleHud::NewGame();
  Ref<TownData> data;
  Ref<TownInstance> town;

  explicit TestTown(int32_t a_columns = 32, int32_t a_rows = 32, bool a_autoRoads = false)
      : data(New<TownData>(a_rows, a_columns, false)) {
    manager->Manifest = New<BuildingManifest>();
    manager->m_towerdataManifest = New<TowerDataManifest>();
    manager->m_appearanceManifest = New<BuildingAppearanceManifest>();
    manager->Manifest->NodeBlocks = {New<NodeBlock>()};
    AddKind(House1, 1, "House");
    AddKind(House2, 2, "House");
    AddKind(House3, 3, "House");
    AddKind(Skirted3, 3, "House").m_hasSkirt = true;
    AddKind(TownHall, 3, "TownHall");
    for (const WallType shape :
         {WallType::Straight, WallType::Corner, WallType::Cross, WallType::Tee, WallType::Gate}) {
      AddKind(FirstWall + static_cast<int32_t>(shape), 1, "Wall").m_WallType = shape;
    }

    data->Grid = New<GridData>();
    data->Grid->m_autoRouteRoads = a_autoRoads;
    data->Grid->m_roadGridX = a_columns;
    data->Grid->m_roadGridY = a_rows;
    town = New<TownInstance>(data, game.Get());
    game->CurrentTown = game->PlayerTown = town;
    data->Grid->CreateGrid(*data);
  }

  BuildingTemplate& AddKind(int32_t a_id, int32_t a_size, const std::string& a_identifier) {
    const auto kind = New<BuildingTemplate>();
    kind->TemplateID = a_id;
    kind->DefaultAppearanceID = a_id;
    kind->m_buildingIdentifier = a_identifier;
    kind->Function = "Fodder";
    kind->Dimension = {a_size, a_size};
    kind->HealthProgression = {100, 200};
    kind->DebugName = a_identifier;
    manager->Manifest->BuildingTemplates.push_back(kind);
    const auto look = New<BuildingAppearanceTemplate>();
    look->m_templateID = look->m_buildingTemplateID = a_id;
    manager->m_appearanceManifest->AppearanceTemplates.push_back(look);
    return *kind;
  }

  // --- Before Load ---
  Ref<BuildingData> Record(int32_t a_kind, IntVector2 a_tile) {
    const auto record = New<BuildingData>();
    record->m_templateId = a_kind;
    record->SetGridPos(a_tile);
    Grid().Buildings.push_back(record);
    return record;
  }
  void Walls(const std::vector<IntVector2>& a_tiles) {
    for (const IntVector2 tile : a_tiles) m_walls.insert({tile.Y + data->Rows() / 2, tile.X + data->Columns() / 2});
    BitStream bits;
    for (int32_t row = 0; row < data->Rows(); ++row) {
      for (int32_t column = 0; column < data->Columns(); ++column) bits.WriteBit(m_walls.count({row, column}) != 0);
    }
    Grid().BitEncodedWalls = bits.EncodedString();
  }
  // The edge of a rectangle of tiles; both corners belong to it.
  void WallRing(IntVector2 a_from, IntVector2 a_to) {
    std::vector<IntVector2> tiles;
    for (int32_t x = a_from.X; x <= a_to.X; ++x) {
      for (int32_t y = a_from.Y; y <= a_to.Y; ++y) {
        if (x == a_from.X || x == a_to.X || y == a_from.Y || y == a_to.Y) tiles.push_back({x, y});
      }
    }
    Walls(tiles);
  }
  void Load() { Grid().LoadGrid(*town); }

  // --- After Load ---
  GridData& Grid() const { return *data->Grid; }
  Ref<BuildingInstance> Place(int32_t a_kind, IntVector2 a_tile) {
    const Ref<BuildingInstance> building = manager->FindBuilding(a_kind)->CreateInstance(game.Get());
    const auto occupant = building->IsWall() ? Ref<BuildingTileOccupant>(New<WallTileOccupant>(building, a_tile, 0))
                                             : New<BuildingTileOccupant>(building, a_tile);
    Grid().AddOccupant(occupant, true, true);
    return building;
  }
  template <class T>
  T* At(int32_t a_x, int32_t a_y) const {
    return As<T>(Grid().GetOccupant(a_x, a_y));
  }
  static FixedVector3 Center(int32_t a_x, int32_t a_y) { return GridData::GridToWorldCoordinatesCentered(a_x, a_y); }

 private:
  std::set<std::pair<int32_t, int32_t>> m_walls;  // by row and column
};

}  // namespace qorv
