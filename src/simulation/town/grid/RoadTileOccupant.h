// A road tile or an empty plot. An empty plot has the shape Empty and can have one of three decorations.
//
// Exits are bit flags: 1 to y + 1, 2 to x + 1, 4 to y - 1, 8 to x - 1.
#pragma once

#include <array>

#include "foundation/types/Enums.h"
#include "simulation/town/grid/TileOccupant.h"

namespace qorv {

class GameInstance;

class RoadTileOccupant final : public TileOccupant {
  QORV_TYPE(RoadTileOccupant, TileOccupant)
 public:
  enum class Shape : int32_t { DeadEnd, Turn, Straight, Junction, Crossroad, Empty };

  static constexpr int32_t c_none = 0;
  static constexpr int32_t c_north = 1;
  static constexpr int32_t c_east = 2;
  static constexpr int32_t c_south = 4;
  static constexpr int32_t c_west = 8;
  static constexpr int32_t c_all = 15;
  static constexpr std::array<IntVector2, 4> s_dirOffset{IntVector2(0, 1), {1, 0}, {0, -1}, {-1, 0}};
  static const std::array<std::array<uint8_t, 4>, 6> s_exitCodes;  // by shape and rotation
  static const std::array<Shape, 16> s_shapeLookup;                // by exits
  static const std::array<uint8_t, 16> s_rotLookup;

  RoadTileOccupant();
  // A negative a_variant chooses a random one, with the generator of a_game or of the client's game. a_setShape:
  // creates the mesh.
  RoadTileOccupant(IntVector2 a_gridPos, Shape a_shape, int32_t a_rotation, int32_t a_variant, bool a_setShape,
                   const GameInstance* a_game = nullptr);

  Shape OccupantShape() const { return m_shape; }
  std::string ShapeName() const;
  bool IsEmptyPlot() const { return m_shape == Shape::Empty; }
  int32_t Rotation() const { return m_rot; }

  int32_t ExitCodes() const { return s_exitCodes[static_cast<size_t>(m_shape)][m_rot & ENCODING_ROTMASK]; }
  void SetExitCodes(int32_t a_code);
  void SetExitCodesNonInstance(int32_t a_code);  // without changing the mesh
  bool ModifyExitCodes(int32_t a_code);          // returns true if they changed
  void SetShape(Shape a_shape);
  void UpdateShape();
  bool ShapeValid() const { return m_roadId >= 0; }

  std::string ToString() const override;
  void Destroy() override;
  bool NeedCreateMesh() const override { return ShapeValid(); }
  void CreateMesh() override {}
  Ref<TileOccupant> Clone() const override;
  bool EncodeTileValues(int32_t& a_wallValue, int32_t& a_roadValue) const override;

 private:
  Shape m_shape = Shape::Empty;
  int32_t m_rot = 0;
  int32_t m_randomVariant = 0;
  int32_t m_roadId = -1;
  Enums::ENVITYPE m_envType = Enums::ENVITYPE::UNKNOWN;
};

QORV_ENUM(RoadTileOccupant::Shape)

}  // namespace qorv
