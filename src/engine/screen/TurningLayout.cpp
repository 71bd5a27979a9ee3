#include "engine/screen/TurningLayout.h"

#include <algorithm>

#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TurningLayout) {
  type.Namespace("Engine");
  type.Add("spacing", &Self::m_spacing).Then<&ScreenPart::FieldWasWritten>();
}

static bool IsAlong(Axis a_axis) {
  return (a_axis == Axis::Vertical) == (Display::Height() > Display::Width());
}

void TurningLayout::OnResized(bool a_width, bool a_height) {
  LayoutGroup::OnResized(a_width, a_height);
  MarkArrangement();  // the display may have turned
}

SizeNeed TurningLayout::NeedOfItems(Axis a_axis) const {
  SizeNeed need{0, 0, 1};
  for (const Item& item : m_items) {
    need.minimum = std::max(need.minimum, item.Need(a_axis).minimum);
    need.preferred = std::max(need.preferred, item.Need(a_axis).preferred);
  }
  const float count = IsAlong(a_axis) ? static_cast<float>(m_items.size()) : 1;
  const float frame = Padding().Along(a_axis) + m_spacing * std::max(count - 1, 0.0f);
  return {need.minimum * count + frame, need.preferred * count + frame, 1};
}

void TurningLayout::Arrange(Axis a_axis) {
  const float count = IsAlong(a_axis) ? static_cast<float>(m_items.size()) : 1;
  const float size = (SizeAlong(a_axis) - Padding().Along(a_axis) - m_spacing * (count - 1)) / count;
  float start = Padding().Before(a_axis);
  for (const Item& item : m_items) {
    Put(item, a_axis, start, size);
    if (IsAlong(a_axis)) start += size + m_spacing;
  }
}

}  // namespace qorv
