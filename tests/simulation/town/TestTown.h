// A town for tests with its own buildings: houses of 1, 2 and 3 tiles (the id is the size), a house of 3 tiles with a
// skirt, a town hall, and all shapes of walls. It is the game's current town.
//
//   TestTown town(32, 32);
//   town.Record(TestTown::House3, {0, 0});
//   town.Walls({{5, 5}, {6, 5}});
//   town.Load();
#pragma once

#include <set>
#include <string>
#include <vector>

#include "serialization/BitStream.h"
#include "server/battle/BattleHud.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/WallTileOccupant.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

class TestTown {
 public:
  enum Kind : int32_t { House1 = 1, House2, House3, Skirted3, TownHall, FirstWall = 100 };

  Ref<BuildingManager> manager;
  Ref<GameInstance> game;
  Ref<TownData> data;
  Ref<TownInstance> town;

  explicit TestTown(int32_t a_columns = 32, int32_t a_rows = 32, bool a_autoRoads = false);

  BuildingTemplate& AddKind(int32_t a_id, int32_t a_size, const std::string& a_identifier);

  // --- Before Load ---
  Ref<BuildingData> Record(int32_t a_kind, IntVector2 a_tile);
  void Walls(const std::vector<IntVector2>& a_tiles);
  // Adds walls along the edge of a rectangle. Both corners are included.
  void WallRing(IntVector2 a_from, IntVector2 a_to);
  void Load();

  // --- After Load ---
  GridData& Grid() const { return *data->Grid; }
  Ref<BuildingInstance> Place(int32_t a_kind, IntVector2 a_tile);
  template <class T>
  T* At(int32_t a_x, int32_t a_y) const {
    return As<T>(Grid().GetOccupant(a_x, a_y));
  }
  static FixedVector3 Center(int32_t a_x, int32_t a_y) { return GridData::GridToWorldCoordinatesCentered(a_x, a_y); }

 private:
  std::set<std::pair<int32_t, int32_t>> m_walls;  // row and column
};

}  // namespace qorv
