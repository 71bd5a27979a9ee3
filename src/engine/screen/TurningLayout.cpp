#include "engine/screen/TurningLayout.h"

#include <algorithm>

#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TurningLayout) {
  type.Namespace("Engine");
  type.Add("spacing", &Self::m_spacing).Then<&ScreenPart::FieldWasWritten>();
  type.Add("columns", &Self::m_columns).Then<&ScreenPart::FieldWasWritten>();
  type.Add("uprightColumns", &Self::m_uprightColumns).Then<&ScreenPart::FieldWasWritten>();
}

size_t TurningLayout::CountAlong(Axis a_axis) const {
  const size_t cells = std::max(m_items.size(), static_cast<size_t>(std::max(m_columns, 1)));
  const size_t columns = Display::IsUpright() ? static_cast<size_t>(std::max(m_uprightColumns, 1)) : cells;
  return a_axis == Axis::Horizontal ? columns : (cells + columns - 1) / columns;
}

void TurningLayout::OnResized(bool a_width, bool a_height) {
  LayoutGroup::OnResized(a_width, a_height);
  MarkArrangement();  // the orientation of the display may have changed
}

RequiredSize TurningLayout::MeasureItems(Axis a_axis) const {
  RequiredSize need{0, 0, 1};
  for (const Item& item : m_items) {
    need.minimum = std::max(need.minimum, item.Required(a_axis).minimum);
    need.preferred = std::max(need.preferred, item.Required(a_axis).preferred);
  }
  const auto count = static_cast<float>(CountAlong(a_axis));
  const float frame = Padding().Along(a_axis) + m_spacing * (count - 1);
  return {need.minimum * count + frame, need.preferred * count + frame, 1};
}

void TurningLayout::Arrange(Axis a_axis) {
  const auto count = static_cast<float>(CountAlong(a_axis));
  const size_t columns = CountAlong(Axis::Horizontal);
  const float size = (SizeAlong(a_axis) - Padding().Along(a_axis) - m_spacing * (count - 1)) / count;
  for (size_t i = 0; i < m_items.size(); ++i) {
    const size_t cell = a_axis == Axis::Horizontal ? i % columns : i / columns;
    Put(m_items[i], a_axis, Padding().Before(a_axis) + static_cast<float>(cell) * (size + m_spacing), size);
  }
}

}  // namespace qorv
