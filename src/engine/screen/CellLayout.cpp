#include "engine/screen/CellLayout.h"

#include <algorithm>
#include <cmath>

#include "foundation/types/Describe.h"

namespace qorv {

namespace {

float PartOf(Vector2 a_v, Axis a_axis) {
  return a_axis == Axis::Horizontal ? a_v.x : a_v.y;
}

int DivideUp(int a_count, int a_by) {
  return (a_count + a_by - 1) / a_by;
}

}  // namespace

QORV_DESCRIBE_ENUM(CellCount) {
  type.Namespace("Engine");
  QORV_MEMBERS(CellCount, Free, Columns, Rows);
}

QORV_DESCRIBE(CellLayout) {
  type.Namespace("Engine");
  type.Add("cellSize", &Self::m_cellSize).Then<&ScreenPart::FieldWasWritten>();
  type.Add("spacing", &Self::m_spacing).Then<&ScreenPart::FieldWasWritten>();
  type.Add("columnsFirst", &Self::m_columnsFirst).Then<&ScreenPart::FieldWasWritten>();
  type.Add("fixed", &Self::m_fixed).Then<&ScreenPart::FieldWasWritten>();
  type.Add("fixedCount", &Self::m_fixedCount).Then<&ScreenPart::FieldWasWritten>();
}

void CellLayout::SetCellSize(Vector2 a_size) {
  if (m_cellSize == a_size) return;
  m_cellSize = a_size;
  MarkArrangement();
}

void CellLayout::SetSpacing(Vector2 a_spacing) {
  if (m_spacing == a_spacing) return;
  m_spacing = a_spacing;
  MarkArrangement();
}

void CellLayout::SetColumnsFirst(bool a_columnsFirst) {
  if (m_columnsFirst == a_columnsFirst) return;
  m_columnsFirst = a_columnsFirst;
  MarkArrangement();
}

void CellLayout::SetFixed(CellCount a_fixed, int a_count) {
  if (m_fixed == a_fixed && m_fixedCount == a_count) return;
  m_fixed = a_fixed;
  m_fixedCount = a_count;
  MarkArrangement();
}

void CellLayout::OnResized(bool a_width, bool a_height) {
  LayoutGroup::OnResized(a_width, a_height);
  // The number of columns depends on the height, which is set after the width was measured, so a second pass is needed.
  if (a_height && m_fixed == CellCount::Free && m_columnsFirst) MarkArrangement();
}

float CellLayout::Length(Axis a_axis, int a_cells) const {
  if (a_cells <= 0) return 0;
  const float spacing = PartOf(m_spacing, a_axis);
  return static_cast<float>(a_cells) * (PartOf(m_cellSize, a_axis) + spacing) - spacing;
}

int CellLayout::FittingInto(Axis a_axis) const {
  const float spacing = PartOf(m_spacing, a_axis);
  const float step = PartOf(m_cellSize, a_axis) + spacing;
  if (!(step > 0)) return 1;
  constexpr float c_rounding = 0.001f;  // tolerance, so that a width calculated for n cells has room for n cells
  const float room = SizeAlong(a_axis) - Padding().Along(a_axis) + spacing + c_rounding;
  return static_cast<int>(std::clamp(std::floor(room / step), 1.0f, 1e6f));
}

CellLayout::Counts CellLayout::CountCells() const {
  const int count = static_cast<int>(m_items.size());
  const int fixed = std::max(m_fixedCount, 1);
  if (m_fixed == CellCount::Columns || (m_fixed == CellCount::Free && !m_columnsFirst)) {
    const int columns = m_fixed == CellCount::Free ? FittingInto(Axis::Horizontal) : fixed;
    return {std::min(columns, count), DivideUp(count, columns)};
  }
  const int rows = m_fixed == CellCount::Free ? FittingInto(Axis::Vertical) : fixed;
  return {DivideUp(count, rows), std::min(rows, count)};
}

RequiredSize CellLayout::MeasureItems(Axis a_axis) const {
  const int count = static_cast<int>(m_items.size());
  const float frame = Padding().Along(a_axis);
  // In the direction of its lines, a layout with CellCount::Free requires one cell and prefers enough cells for a
  // square.
  const Axis across = m_columnsFirst ? Axis::Vertical : Axis::Horizontal;
  if (m_fixed == CellCount::Free && a_axis == across) {
    const int square = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
    return {frame + Length(a_axis, std::min(count, 1)), frame + Length(a_axis, square), 0};
  }
  const Counts counts = CountCells();
  const float length = frame + Length(a_axis, a_axis == Axis::Horizontal ? counts.columns : counts.rows);
  return {length, length, 0};
}

void CellLayout::Arrange(Axis a_axis) {
  const Counts counts = CountCells();
  const int lines = a_axis == Axis::Horizontal ? counts.columns : counts.rows;
  const float size = PartOf(m_cellSize, a_axis);
  const float step = size + PartOf(m_spacing, a_axis);
  const float room = SizeAlong(a_axis) - Padding().Along(a_axis) - Length(a_axis, lines);
  const float start = Padding().Before(a_axis) + room * ShareBefore(Alignment(), a_axis);
  for (size_t i = 0; i < m_items.size(); ++i) {
    const int index = static_cast<int>(i);
    const int column = m_columnsFirst ? index / counts.rows : index % counts.columns;
    const int row = m_columnsFirst ? index % counts.rows : index / counts.columns;
    Put(m_items[i], a_axis, start + static_cast<float>(a_axis == Axis::Horizontal ? column : row) * step, size);
  }
}

}  // namespace qorv
