#include "simulation/town/grid/RoadTileOccupant.h"

#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/grid/GridData.h"

namespace qorv {

QORV_DESCRIBE(RoadTileOccupant) {
  type.Namespace("QorvSim.Common");
  type.Add("m_shape", &Self::m_shape).Private();
  type.Add("m_rot", &Self::m_rot).Private();
  type.Add("m_randomVariant", &Self::m_randomVariant).Private();
}
QORV_DESCRIBE_ENUM(RoadTileOccupant::Shape) {
  type.In<RoadTileOccupant>();
  QORV_MEMBERS(RoadTileOccupant::Shape, DeadEnd, Turn, Straight, Junction, Crossroad, Empty);
}

const std::array<std::array<uint8_t, 4>, 6> RoadTileOccupant::s_exitCodes{{
    {1, 2, 4, 8},
    {3, 6, 12, 9},
    {5, 10, 5, 10},
    {11, 7, 14, 13},
    {15, 15, 15, 15},
    {0, 0, 0, 0},
}};

using RoadShape = RoadTileOccupant::Shape;
const std::array<RoadShape, 16> RoadTileOccupant::s_shapeLookup{
    RoadShape::Empty,   RoadShape::DeadEnd,  RoadShape::DeadEnd,  RoadShape::Turn,
    RoadShape::DeadEnd, RoadShape::Straight, RoadShape::Turn,     RoadShape::Junction,
    RoadShape::DeadEnd, RoadShape::Turn,     RoadShape::Straight, RoadShape::Junction,
    RoadShape::Turn,    RoadShape::Junction, RoadShape::Junction, RoadShape::Crossroad};
const std::array<uint8_t, 16> RoadTileOccupant::s_rotLookup{0, 0, 1, 0, 2, 0, 1, 1, 3, 3, 1, 0, 2, 3, 2, 0};

// Seven of eight empty plots have the first variant, which has no decoration.
static int32_t DrawVariant(bool a_isEmpty, RandomManager& a_random) {
  if (!a_isEmpty) return a_random.NextInt(0, 4);
  return a_random.NextInt(0, 8) < 7 ? 0 : a_random.NextInt(1, 4);
}
static int32_t DrawVariant(RoadShape a_shape, const GameInstance* game) {
  // Without a game, use the first value of a new generator.
  static const int32_t c_plot = DrawVariant(true, *New<RandomManager>());
  static const int32_t c_road = DrawVariant(false, *New<RandomManager>());

  const bool isEmpty = a_shape == RoadShape::Empty;
  if (!game) game = Current::Game();
  if (game && game->Random) return DrawVariant(isEmpty, *game->Random);
  return isEmpty ? c_plot : c_road;
}

RoadTileOccupant::RoadTileOccupant() = default;
RoadTileOccupant::RoadTileOccupant(IntVector2 a_gridPos, Shape a_shape, int32_t a_rotation, int32_t a_variant,
                                   bool a_setShape, const GameInstance* a_game)
    : TileOccupant(a_gridPos),
      m_shape(a_shape),
      m_rot(a_rotation),
      m_randomVariant(a_variant < 0 ? DrawVariant(a_shape, a_game) : a_variant) {
  if (a_setShape) SetShape(a_shape);
}

void RoadTileOccupant::SetExitCodes(int32_t a_code) {
  if (a_code != ExitCodes()) Destroy();  // needed even if only the rotation changes
  m_rot = s_rotLookup[static_cast<size_t>(a_code & c_all)];
  SetShape(s_shapeLookup[static_cast<size_t>(a_code & c_all)]);
}
void RoadTileOccupant::SetExitCodesNonInstance(int32_t a_code) {
  m_rot = s_rotLookup[static_cast<size_t>(a_code & c_all)];
  m_shape = s_shapeLookup[static_cast<size_t>(a_code & c_all)];
}
bool RoadTileOccupant::ModifyExitCodes(int32_t a_code) {
  const int32_t before = ExitCodes();
  SetExitCodes(a_code);
  return ExitCodes() != before;
}

void RoadTileOccupant::SetShape(Shape a_shape) {
  if (a_shape != m_shape) Destroy();
  m_shape = a_shape;
  if (!ShapeValid() || TownViewPort::Get().EnvironmentType() != m_envType) UpdateShape();
}

void RoadTileOccupant::UpdateShape() {
  if (!TownViewPort::IsInstalled()) return;
  TownViewPort& view = TownViewPort::Get();
  if (ShapeValid()) Destroy();
  const Vector3 position = GridData::GridToWorldCoordinatesCentered(GridPos).ToVector();
  const float rotation = static_cast<float>(m_rot) * 90.0f;
  m_roadId = IsEmptyPlot() ? view.CreateRoadVariant(m_randomVariant - 1, position, rotation)
                           : view.CreateRoadShape(static_cast<int32_t>(m_shape), position, rotation);
  if (ShapeValid()) m_envType = view.EnvironmentType();
}

void RoadTileOccupant::Destroy() {
  TownViewPort::Get().RemoveShapeOrVariant(m_roadId);
  m_roadId = -1;
}

Ref<TileOccupant> RoadTileOccupant::Clone() const {
  return New<RoadTileOccupant>(*this);
}

bool RoadTileOccupant::EncodeTileValues(int32_t& /*a_wallValue*/, int32_t& a_roadValue) const {
  a_roadValue = ExitCodes() | m_rot << ENCODING_ROTOFFSET | m_randomVariant << ENCODING_VARIANTOFFSET;
  return true;
}

std::string RoadTileOccupant::ShapeName() const {
  return Value(m_shape).ToText();
}
std::string RoadTileOccupant::ToString() const {
  return "Road tile, " + ShapeName() + " @ " + GridPos.ToString();
}

}  // namespace qorv
