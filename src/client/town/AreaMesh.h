// Creates the flat mesh of an AreaDrawerComponent from tiles of a grid. Corners are rounded, and edges have their own
// color. Normal and suppressed tiles share their vertices.
//
// All drawers use the same instance, so that its memory is reused.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class AreaMesh {
 public:
  static AreaMesh& Workspace();

  void Clear(IntVector2 a_gridSize);
  // Does nothing if the position is outside the grid. A tile that was added as normal is never changed to suppressed.
  void AddTile(int32_t a_column, int32_t a_row, bool a_isSuppressed);
  void Build(Color a_outerColor, Color a_innerColor);

  const std::vector<Vector3>& Vertices() const { return m_vertices; }
  const std::vector<Color>& Colors() const { return m_colors; }
  const std::vector<uint32_t>& NormalTriangles() const { return m_normalTriangles; }
  const std::vector<uint32_t>& SuppressedTriangles() const { return m_suppressedTriangles; }

 private:
  struct Tile;

  int32_t At(int32_t a_tile) const;
  bool IsSame(int32_t a_tile, int32_t a_class) const;
  void Classify(int32_t a_tile);
  void ClassifyEmpty(int32_t a_tile);
  void AddCorners(Tile& a_tile);
  void AddSquare(const Tile& a_tile);
  void AddRounded(const Tile& a_tile, int a_corner);
  void FillInnerCorner(const Tile& a_tile, int a_corner);
  uint32_t AddArc(const Tile& a_tile, int a_corner);
  std::vector<uint32_t>& Triangles(bool a_isSuppressed) {
    return a_isSuppressed ? m_suppressedTriangles : m_normalTriangles;
  }

  IntVector2 m_size;
  int32_t m_stride = 0;
  int32_t m_count = 0;             // number of tiles, including an empty column and an empty row
  std::vector<int32_t> m_tiles;    // values are explained in AreaMesh.cpp
  std::vector<int32_t> m_corners;  // index of the vertex at each corner of a tile; -1: not created yet

  Color m_outerColor;
  std::vector<Vector3> m_vertices;
  std::vector<Color> m_colors;
  std::vector<uint32_t> m_normalTriangles;
  std::vector<uint32_t> m_suppressedTriangles;
};

}  // namespace qorv
