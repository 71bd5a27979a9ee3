// A wall of one tile. The template of its building determines the shape.
#pragma once

#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"

namespace qorv {

class TownInstance;

class WallTileOccupant : public BuildingTileOccupant {
  QORV_TYPE(WallTileOccupant, BuildingTileOccupant)
 public:
  static constexpr int32_t c_north = 0;
  static constexpr int32_t c_east = 1;
  static constexpr int32_t c_south = 2;
  static constexpr int32_t c_west = 3;

  WallTileOccupant() = default;
  // A negative a_rotation keeps the rotation of the building.
  WallTileOccupant(Ref<qorv::BuildingInstance> a_instance, IntVector2 a_gridPos, int32_t a_rotation);

  // Quarter turns; -1 without a building.
  int32_t RotationIndex() const;
  void SetRotationIndex(int32_t a_rotation);
  qorv::WallType WallType() const;  // NotAWall without a template
  bool IsStraightWall() const;      // also true for gates
  // Returns true if the wall covers this square of the 4 x 4 squares of its tile. i counts along x, j along z.
  bool Covers(int32_t i, int32_t j) const;

  std::string ToString() const override;
  int32_t Width() const override { return 1; }
  int32_t Height() const override { return 1; }
  void CreateMesh() override;
  Ref<TileOccupant> Clone() const override;
  bool EncodeTileValues(int32_t& a_wallValue, int32_t& a_roadValue) const override;

  virtual int32_t RoadValue() const { return ENCODING_UNASSIGNED; }
  // Adapts the shape to the adjacent walls.
  virtual void Update(GridData& a_grid);
  void ChangeShape(qorv::WallType a_type, TownInstance& a_town, int32_t a_rotation);

 protected:
  // Creates a wall of this shape with the appearance for the town's level.
  static Ref<qorv::BuildingInstance> CreateWall(qorv::WallType a_type, TownInstance& a_town);
};

}  // namespace qorv
