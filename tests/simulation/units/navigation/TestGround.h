// A navigation tree created from text, with one letter per tile: . open, r road, B building, W wall, G gate. The first
// row has the largest y, and the middle of the text is the centre of the town.
#pragma once

#include <string_view>
#include <vector>

#include "simulation/town/grid/TileSize.h"
#include "simulation/units/navigation/QuadNavTree.h"

namespace qorv {

class TestGround : public QuadNavTree {
 public:
  explicit TestGround(const std::vector<std::string_view>& a_rows) {
    const auto height = static_cast<int32_t>(a_rows.size());
    const auto width = static_cast<int32_t>(a_rows[0].size());
    const FixedValue side = FixedValue(std::max(width, height)) * TILE_SIZE;
    Initialize(QuadBounds({}, {side, side}), false, QUARTER_TILE_SIZE, 4 * width, 4 * height);
    for (int32_t row = 0; row < height; ++row) {
      for (int32_t column = 0; column < width; ++column) {
        Set(column - width / 2, height - 1 - row - height / 2, TypeOf(a_rows[static_cast<size_t>(row)][column]));
      }
    }
    Root->EnsureMerged();
    PostInitialize();
  }

  void Set(int32_t a_x, int32_t a_y, LeafType a_type) {
    for (int32_t i = 0; i < 4; ++i) {
      for (int32_t j = 0; j < 4; ++j) {
        Root->InsertTile(
            {FixedValue(4 * a_x + i) * QuadSize + HalfQuadSize, FixedValue(4 * a_y + j) * QuadSize + HalfQuadSize},
            a_type, false);
      }
    }
  }
  // Changes a tile and updates the tree as the town does.
  void Change(int32_t a_x, int32_t a_y, LeafType a_type) {
    Set(a_x, a_y, a_type);
    Root->EnsureMerged();
    RebuildZones();
  }

  static QuadPoint Center(int32_t a_x, int32_t a_y) {
    return {FixedValue(a_x) * TILE_SIZE + HALF_TILE_SIZE, FixedValue(a_y) * TILE_SIZE + HALF_TILE_SIZE};
  }
  QuadNode& Leaf(int32_t a_x, int32_t a_y) const { return *GetLeafNode(Center(a_x, a_y)); }

 private:
  static LeafType TypeOf(char a_letter) {
    switch (a_letter) {
      case 'r':
        return LeafType::Road;
      case 'B':
        return LeafType::Building;
      case 'W':
        return LeafType::Wall;
      case 'G':
        return LeafType::Gate;
      default:
        return LeafType::Empty;
    }
  }
};

}  // namespace qorv
