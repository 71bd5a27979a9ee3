// A gate: a wall that is crossed by a road.
#pragma once

#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/town/grid/WallTileOccupant.h"

namespace qorv {

class GateTileOccupant final : public WallTileOccupant {
  QORV_TYPE(GateTileOccupant, WallTileOccupant)
 public:
  GateTileOccupant() = default;
  // Creates a new gate in a_town.
  GateTileOccupant(IntVector2 a_gridPos, int32_t a_rotation, Ref<RoadTileOccupant> a_roadTile, TownInstance& a_town);
  GateTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos, int32_t a_rotation,
                   Ref<RoadTileOccupant> a_roadTile);

  RoadTileOccupant* RoadTile() const { return m_roadTile.Get(); }
  void SetRoadTile(Ref<RoadTileOccupant> a_roadTile);  // null or an empty plot: no road

  std::string ToString() const override;
  bool BlocksRoadPainting() const override { return false; }
  int32_t RoadValue() const override;
  void CreateMesh() override;
  void Destroy() override;
  void DestroyRoad();
  Ref<TileOccupant> Clone() const override;
  void ReplaceObject(InterfaceRef<BuildingView> a_object) override;
  void Update(GridData& a_grid) override;

 private:
  Ref<RoadTileOccupant> m_roadTile;
};

}  // namespace qorv
