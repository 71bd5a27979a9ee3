// Arranges the children of its object in a grid of cells of the same size.
#pragma once

#include "engine/screen/LayoutGroup.h"

namespace qorv {

// What SetFixed sets to a fixed number. Free: as many columns as fit into the width or, with ColumnsFirst, as many rows
// as fit into the height.
enum class CellCount { Free, Columns, Rows };
QORV_ENUM(CellCount)

class CellLayout final : public LayoutGroup {
  QORV_TYPE(CellLayout, LayoutGroup)
 public:
  Vector2 CellSize() const { return m_cellSize; }
  void SetCellSize(Vector2 a_size);
  Vector2 Spacing() const { return m_spacing; }
  void SetSpacing(Vector2 a_spacing);
  // Fills the cells column by column instead of row by row.
  bool ColumnsFirst() const { return m_columnsFirst; }
  void SetColumnsFirst(bool a_columnsFirst);
  // Whether the number of columns or of rows is fixed, and that number.
  CellCount Fixed() const { return m_fixed; }
  int FixedCount() const { return m_fixedCount; }
  void SetFixed(CellCount a_fixed, int a_count);

 protected:
  void OnResized(bool a_width, bool a_height) override;
  bool Drives(Axis) const override { return true; }
  RequiredSize MeasureItems(Axis a_axis) const override;
  void Arrange(Axis a_axis) override;

 private:
  struct Counts {
    int columns;
    int rows;
  };
  Counts CountCells() const;
  // The length of a_cells adjacent cells, including the spacing between them.
  float Length(Axis a_axis, int a_cells) const;
  int FittingInto(Axis a_axis) const;

  Vector2 m_cellSize{100, 100};
  Vector2 m_spacing;
  bool m_columnsFirst = false;
  CellCount m_fixed = CellCount::Free;
  int m_fixedCount = 2;
};

}  // namespace qorv
