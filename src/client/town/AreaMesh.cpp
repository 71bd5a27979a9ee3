#include "client/town/AreaMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "simulation/town/grid/TileSize.h"

namespace qorv {

namespace {

// Value of a tile. The lowest three bits: 0 is not part of an area, 1 is a square, 2 and higher is a tile that is
// rounded at corner number value - 2. The other bits: c_fill marks corners that are filled up to an arc,
// c_suppressedFill marks filled corners that are suppressed, and c_suppressedMask marks suppressed tiles.
constexpr int32_t c_baseTileMask = 7;
constexpr int32_t c_suppressedMask = 2048;
constexpr int32_t c_square = 1;
constexpr int32_t c_firstRounded = 2;

// Left and right refer to columns, top and bottom to rows.
enum Corner { TopLeft, TopRight, BottomLeft, BottomRight };
constexpr std::array<int32_t, 4> c_fill{512, 128, 32, 8};
constexpr std::array<int32_t, 4> c_suppressedFill{1024, 256, 64, 16};
constexpr Corner Opposite(int a_corner) {
  return static_cast<Corner>(3 - a_corner);
}
// First and last corner of the triangle fan of a tile, by its rounded corner.
constexpr std::array<Corner, 4> c_fanBegin{BottomLeft, TopLeft, BottomRight, TopRight};
constexpr std::array<Corner, 4> c_fanEnd{TopRight, BottomRight, TopLeft, BottomLeft};

constexpr int curveDivs = 4;
constexpr float c_tile = 11;
constexpr float c_half = 5.5f;
using Arc = std::array<Vector3, curveDivs + 1>;

Arc GenerateArcData(float a_radius, double a_startAngle, double a_endAngle) {
  Arc arc;
  for (int i = 0; i <= curveDivs; ++i) {
    const double angle = a_startAngle + (a_endAngle - a_startAngle) * i / curveDivs;
    arc[static_cast<size_t>(i)] = {static_cast<float>(std::sin(angle)) * a_radius, 0,
                                   static_cast<float>(std::cos(angle)) * a_radius};
  }
  return arc;
}
const Arc& ArcOf(int a_corner) {
  constexpr double c_quarter = std::numbers::pi / 2;
  static const std::array<Arc, 4> s_arcs{
      GenerateArcData(c_half, 3 * c_quarter, 4 * c_quarter), GenerateArcData(c_half, 0, c_quarter),
      GenerateArcData(c_half, 2 * c_quarter, 3 * c_quarter), GenerateArcData(c_half, c_quarter, 2 * c_quarter)};
  return s_arcs[static_cast<size_t>(a_corner)];
}

}  // namespace

struct AreaMesh::Tile {
  int32_t index;
  int32_t value;
  float x;  // position of the top left corner
  float z;
  std::array<uint32_t, 4> corners{};  // indices of the vertices; 0 if the corner is not used

  bool IsSuppressed() const { return (value & c_suppressedMask) != 0; }
  int32_t Kind() const { return value & c_baseTileMask; }
};

AreaMesh& AreaMesh::Workspace() {
  static AreaMesh s_workspace;
  return s_workspace;
}

void AreaMesh::Clear(IntVector2 a_gridSize) {
  m_size = a_gridSize;
  m_stride = a_gridSize.X + 1;
  m_count = m_stride * (a_gridSize.Y + 1);
  const size_t needed = std::max(m_tiles.size(), static_cast<size_t>(m_count));
  m_tiles.assign(needed, 0);
  m_corners.assign(needed, -1);
}

void AreaMesh::AddTile(int32_t a_column, int32_t a_row, bool a_isSuppressed) {
  if (a_column < 0 || a_row < 0 || a_column >= m_size.X || a_row >= m_size.Y) return;
  int32_t& tile = m_tiles[static_cast<size_t>(a_column + a_row * m_stride)];
  if (!a_isSuppressed) {
    tile = c_square;
  } else if (tile == 0) {
    tile = c_square | c_suppressedMask;
  }
}

int32_t AreaMesh::At(int32_t a_tile) const {
  return a_tile < 0 || a_tile >= m_count ? 0 : m_tiles[static_cast<size_t>(a_tile)];
}
bool AreaMesh::IsSame(int32_t a_tile, int32_t a_class) const {
  const int32_t value = At(a_tile);
  return (value & c_baseTileMask) != 0 && (value & c_suppressedMask) == a_class;
}

// --- Classifying the tiles ---

// An empty tile between two normal ones gets a filled corner, so that the inner corner of the area looks round.
void AreaMesh::ClassifyEmpty(int32_t a_tile) {
  const bool up = IsSame(a_tile - m_stride, 0);
  const bool down = IsSame(a_tile + m_stride, 0);
  const bool left = IsSame(a_tile - 1, 0);
  const bool right = IsSame(a_tile + 1, 0);
  int32_t& value = m_tiles[static_cast<size_t>(a_tile)];
  if (up && left) value |= c_fill[TopLeft];
  if (up && right) value |= c_fill[TopRight];
  if (down && left) value |= c_fill[BottomLeft];
  if (down && right) value |= c_fill[BottomRight];
}

void AreaMesh::Classify(int32_t a_tile) {
  int32_t& value = m_tiles[static_cast<size_t>(a_tile)];
  if (value == 0) return ClassifyEmpty(a_tile);

  // A tile is rounded at a corner if none of the three tiles around this corner are of the same kind, but the tiles on
  // the two opposite sides are.
  const int32_t own = value & c_suppressedMask;
  const bool up = IsSame(a_tile - m_stride, own);
  const bool left = IsSame(a_tile - 1, own);
  if (up == IsSame(a_tile + m_stride, own) || left == IsSame(a_tile + 1, own)) return;
  const int corner = (up ? BottomLeft : TopLeft) + (left ? 1 : 0);
  const int32_t row = up ? m_stride : -m_stride;
  const int32_t column = left ? 1 : -1;
  const int32_t diagonal = a_tile + row + column;
  if (IsSame(diagonal, own)) return;
  value = own | (c_firstRounded + corner);

  // If there are tiles of the other kind around this corner, they fill the part that was cut off.
  const auto isArea = [&](int32_t a_other) { return (At(a_other) & c_baseTileMask) != 0; };
  if (!isArea(diagonal) || !isArea(a_tile + row) || !isArea(a_tile + column)) return;
  value |= c_fill[static_cast<size_t>(corner)];
  if (own == 0) value |= c_suppressedFill[static_cast<size_t>(corner)];
}

// --- Creating the mesh ---

void AreaMesh::Build(Color a_outerColor, Color a_innerColor) {
  m_outerColor = a_outerColor;
  m_vertices.clear();
  m_colors.clear();
  m_normalTriangles.clear();
  m_suppressedTriangles.clear();
  for (int32_t tile = m_stride * m_size.Y - 1; tile >= 0; --tile) Classify(tile);

  for (int32_t row = 0; row < m_size.Y; ++row) {
    for (int32_t column = 0; column < m_size.X; ++column) {
      const int32_t index = column + row * m_stride;
      Tile tile{index, At(index), static_cast<float>(column - m_size.X / 2) * c_tile,
                static_cast<float>(row - m_size.Y / 2) * c_tile};
      if (tile.value == 0) continue;
      AddCorners(tile);
      m_colors.resize(m_vertices.size(), a_innerColor);
      if (tile.Kind() == c_square) {
        AddSquare(tile);
        continue;
      }
      if (tile.Kind() >= c_firstRounded) AddRounded(tile, tile.Kind() - c_firstRounded);
      for (int corner = TopLeft; corner <= BottomRight; ++corner) {
        if (tile.value & c_fill[static_cast<size_t>(corner)]) FillInnerCorner(tile, corner);
      }
    }
  }
}

void AreaMesh::AddCorners(Tile& a_tile) {
  for (int corner = TopLeft; corner <= BottomRight; ++corner) {
    const bool isUsed = (a_tile.value & c_fill[static_cast<size_t>(corner)]) != 0 ||
                        (a_tile.Kind() != 0 && a_tile.Kind() != c_firstRounded + corner);
    if (!isUsed) continue;
    const int32_t right = corner & 1;
    const int32_t down = corner >> 1;
    int32_t& vertex = m_corners[static_cast<size_t>(a_tile.index + right + down * m_stride)];
    if (vertex < 0) {
      vertex = static_cast<int32_t>(m_vertices.size());
      m_vertices.emplace_back(a_tile.x + static_cast<float>(right) * c_tile, 0.0f,
                              a_tile.z + static_cast<float>(down) * c_tile);
    }
    a_tile.corners[static_cast<size_t>(corner)] = static_cast<uint32_t>(vertex);
  }
}

void AreaMesh::AddSquare(const Tile& a_tile) {
  const int32_t own = a_tile.value & c_suppressedMask;
  const bool up = IsSame(a_tile.index - m_stride, own);
  const bool down = IsSame(a_tile.index + m_stride, own);
  const bool left = IsSame(a_tile.index - 1, own);
  const bool right = IsSame(a_tile.index + 1, own);
  const std::array<bool, 4> isOuter{!up || !left, !up || !right, !down || !left, !down || !right};
  for (size_t corner = 0; corner < isOuter.size(); ++corner) {
    if (isOuter[corner]) m_colors[a_tile.corners[corner]] = m_outerColor;
  }

  // The direction of the diagonal determines how the colors of the corners are blended.
  const int32_t upRight = At(a_tile.index - m_stride + 1);
  const int32_t downLeft = At(a_tile.index + m_stride - 1);
  const bool isFilledBefore = (At(a_tile.index - m_stride - 1) & c_fill[BottomRight]) != 0;
  const bool isFilledBehind = (At(a_tile.index + m_stride + 1) & c_fill[TopLeft]) != 0;
  bool isCutFromTopLeft = true;
  if (!up || !down || !left || !right) {
    isCutFromTopLeft = (isFilledBefore && isFilledBehind) || !isOuter[TopLeft] || !isOuter[BottomRight];
  } else if (((upRight & c_baseTileMask) != 0 && (upRight & c_fill[BottomLeft]) == 0) ||
             ((downLeft & c_baseTileMask) != 0 && (downLeft & c_fill[TopRight]) == 0)) {
    isCutFromTopLeft = isFilledBefore != isFilledBehind;
  }

  const auto& [topLeft, topRight, bottomLeft, bottomRight] = a_tile.corners;
  std::vector<uint32_t>& triangles = Triangles(a_tile.IsSuppressed());
  if (isCutFromTopLeft) {
    triangles.insert(triangles.end(), {topLeft, bottomLeft, bottomRight, bottomRight, topRight, topLeft});
  } else {
    triangles.insert(triangles.end(), {topLeft, bottomLeft, topRight, bottomLeft, bottomRight, topRight});
  }
}

uint32_t AreaMesh::AddArc(const Tile& a_tile, int a_corner) {
  const auto first = static_cast<uint32_t>(m_vertices.size());
  for (Vector3 point : ArcOf(a_corner)) {
    m_vertices.emplace_back(a_tile.x + c_half + point.x, 0.0f, a_tile.z + c_half - point.z);
    m_colors.push_back(m_outerColor);
  }
  return first;
}

void AreaMesh::AddRounded(const Tile& a_tile, int a_corner) {
  const uint32_t arc = AddArc(a_tile, a_corner);
  const uint32_t middle = a_tile.corners[Opposite(a_corner)];
  const uint32_t begin = a_tile.corners[c_fanBegin[static_cast<size_t>(a_corner)]];
  const uint32_t end = a_tile.corners[c_fanEnd[static_cast<size_t>(a_corner)]];
  m_colors[begin] = m_colors[end] = m_outerColor;
  std::vector<uint32_t>& triangles = Triangles(a_tile.IsSuppressed());
  triangles.insert(triangles.end(), {middle, arc, begin});
  for (uint32_t i = 1; i <= curveDivs; ++i) triangles.insert(triangles.end(), {middle, arc + i, arc + i - 1});
  triangles.insert(triangles.end(), {middle, end, arc + curveDivs});
}

void AreaMesh::FillInnerCorner(const Tile& a_tile, int a_corner) {
  const uint32_t arc = AddArc(a_tile, a_corner);
  const uint32_t corner = a_tile.corners[static_cast<size_t>(a_corner)];
  m_colors[corner] = m_outerColor;
  std::vector<uint32_t>& triangles = Triangles((a_tile.value & c_suppressedFill[static_cast<size_t>(a_corner)]) != 0);
  for (uint32_t i = 0; i < curveDivs; ++i) triangles.insert(triangles.end(), {corner, arc + i, arc + i + 1});
}

}  // namespace qorv
