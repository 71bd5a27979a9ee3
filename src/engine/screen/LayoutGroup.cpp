#include "engine/screen/LayoutGroup.h"

#include <algorithm>

#include "engine/screen/Display.h"
#include "engine/screen/Layout.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Align) {
  type.Namespace("Engine");
  QORV_MEMBERS(Align, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter,
               LowerRight);
}

QORV_DESCRIBE_STRUCT(Insets) {
  type.Namespace("Engine");
  QORV_FIELDS(left, right, top, bottom);
}

QORV_DESCRIBE(LayoutGroup) {
  type.Namespace("Engine");
  type.Add("padding", &Self::m_padding).Then<&ScreenPart::FieldWasWritten>();
  type.Add("alignment", &Self::m_alignment).Then<&ScreenPart::FieldWasWritten>();
}

QORV_DESCRIBE(LineLayout) {
  type.Namespace("Engine");
  type.Add("spacing", &Self::m_spacing).Then<&ScreenPart::FieldWasWritten>();
  type.Add("drivesWidth", &Self::m_drivesWidth).Then<&ScreenPart::FieldWasWritten>();
  type.Add("drivesHeight", &Self::m_drivesHeight).Then<&ScreenPart::FieldWasWritten>();
  type.Add("turns", &Self::m_turns).Then<&ScreenPart::FieldWasWritten>();
}
QORV_DESCRIBE(RowLayout) {
  type.Namespace("Engine");
}
QORV_DESCRIBE(ColumnLayout) {
  type.Namespace("Engine");
}

float ShareBefore(Align a_align, Axis a_axis) {
  const int place = static_cast<int>(a_align);
  return static_cast<float>(a_axis == Axis::Horizontal ? place % 3 : place / 3) / 2;
}

void LayoutGroup::OnAttached() {
  ScreenPart::OnAttached();
  Place().m_group = this;
}

void LayoutGroup::OnEnabled() {
  ScreenPart::OnEnabled();
  ItemsChanged();
}

void LayoutGroup::OnDisabled() {
  ScreenPart::OnDisabled();
  // Without the group, each child is arranged on its own.
  for (int i = 0; i < Owner().ChildCount(); ++i) {
    if (ScreenRect* child = Owner().Child(i)->Rect()) Layout::MarkForRebuild(*child);
  }
}

void LayoutGroup::SetPadding(const Insets& a_padding) {
  if (m_padding == a_padding) return;
  m_padding = a_padding;
  MarkArrangement();
}

void LayoutGroup::SetAlignment(Align a_alignment) {
  if (m_alignment == a_alignment) return;
  m_alignment = a_alignment;
  MarkArrangement();
}

void LayoutGroup::MarkArrangement() {
  for (Along& along : m_along) along.sizesChanged = along.placesChanged = along.allChanged = true;
  MarkLayout();
}

void LayoutGroup::OnResized(bool a_width, bool a_height) {
  m_along[0].placesChanged |= a_width;
  m_along[1].placesChanged |= a_height;
  // Another width may change the line breaks of texts and the number of cells, and therefore the height.
  m_along[1].sizesChanged |= a_width;
  Layout::Mark(Place(),
               a_width ? Layout::ArrangeWidth | Layout::MeasureHeight | Layout::ArrangeHeight : Layout::ArrangeHeight);
}

void LayoutGroup::ItemsChanged() {
  for (ScreenRect* child : m_changed) child->m_work &= ~Layout::Listed;
  m_changed.clear();
  m_itemsChanged = true;
  MarkArrangement();
}

void LayoutGroup::ListChild(ScreenRect& a_child) {
  if (m_itemsChanged || a_child.m_work & Layout::Listed) return;
  a_child.m_work |= Layout::Listed;
  m_changed.push_back(&a_child);
}

void LayoutGroup::ChildWasResized(ScreenRect& a_child, bool a_width, bool a_height) {
  // If the group controls this size, it is restored.
  m_along[0].placesChanged |= a_width;
  m_along[1].placesChanged |= a_height;
  uint8_t work = (a_width ? Layout::ArrangeWidth : 0) | (a_height ? Layout::ArrangeHeight : 0);
  if (a_width && !Drives(Axis::Horizontal)) work |= Layout::MeasureWidth;
  if (a_height && !Drives(Axis::Vertical)) work |= Layout::MeasureHeight;
  Layout::Mark(a_child, work);
}

void LayoutGroup::CollectItems() {
  m_itemsChanged = false;
  m_items.clear();
  const SceneObject& owner = Owner();
  for (int i = 0; i < owner.ChildCount(); ++i) {
    ScreenRect* rect = owner.Child(i)->Rect();
    if (!rect || !rect->TakesPartInLayout()) continue;
    m_items.push_back({.rect = rect, .required = {}});
    rect->m_work &= ~Layout::Listed;
    if (rect->m_work & Layout::All) ListChild(*rect);
  }
}

void LayoutGroup::UpdateItem(Item& a_item, Axis a_axis) {
  Layout::Measure(*a_item.rect, a_axis);
  RequiredSize need = a_item.rect->m_required[static_cast<int>(a_axis)];
  if (!Drives(a_axis)) {
    Layout::FitAlong(*a_item.rect, a_axis);
    const float size = a_axis == Axis::Horizontal ? a_item.rect->Width() : a_item.rect->Height();
    need = {size, size, 0};
  }
  RequiredSize& known = a_item.required[static_cast<int>(a_axis)];
  if (need == known) return;
  known = need;
  m_along[static_cast<int>(a_axis)].sizesChanged = true;
}

void LayoutGroup::UpdateItems(Axis a_axis) {
  if (m_itemsChanged) CollectItems();
  Along& along = m_along[static_cast<int>(a_axis)];
  // Above this number, updating all items is faster than searching for the changed ones.
  constexpr size_t c_fewChanges = 16;
  if (along.allChanged || m_changed.size() > c_fewChanges) {
    for (Item& item : m_items) UpdateItem(item, a_axis);
  } else {
    for (size_t i = 0; i < m_changed.size(); ++i) {
      const auto item =
          std::find_if(m_items.begin(), m_items.end(), [&](const Item& a_item) { return a_item.rect == m_changed[i]; });
      if (item != m_items.end()) UpdateItem(*item, a_axis);
    }
  }
  along.allChanged = false;
  if (!along.sizesChanged) return;
  along.sizesChanged = false;
  along.placesChanged = true;
  along.required = MeasureItems(a_axis);
}

void LayoutGroup::UpdatePlaces(Axis a_axis) {
  Along& along = m_along[static_cast<int>(a_axis)];
  if (along.placesChanged) Arrange(a_axis);
  along.placesChanged = false;
  // Children that were resized above are in the list as well.
  for (size_t i = 0; i < m_changed.size(); ++i) Layout::Arrange(*m_changed[i], a_axis);
  if (a_axis == Axis::Horizontal) return;
  std::erase_if(m_changed, [](ScreenRect* a_child) {
    if (a_child->m_work & Layout::All) return false;
    a_child->m_work &= ~Layout::Listed;
    return true;
  });
}

void LayoutGroup::Put(const Item& a_item, Axis a_axis, float a_start, float a_size) {
  a_item.rect->PutAlong(a_axis, a_start, a_size);
}

void LineLayout::SetSpacing(float a_spacing) {
  if (m_spacing == a_spacing) return;
  m_spacing = a_spacing;
  MarkArrangement();
}

void LineLayout::SetDrivesWidth(bool a_drives) {
  if (m_drivesWidth == a_drives) return;
  m_drivesWidth = a_drives;
  MarkArrangement();
}

void LineLayout::SetDrivesHeight(bool a_drives) {
  if (m_drivesHeight == a_drives) return;
  m_drivesHeight = a_drives;
  MarkArrangement();
}

Axis LineLayout::Direction() const {
  if (!m_turns || !Display::IsUpright()) return m_direction;
  return m_direction == Axis::Horizontal ? Axis::Vertical : Axis::Horizontal;
}
void LineLayout::OnResized(bool a_width, bool a_height) {
  LayoutGroup::OnResized(a_width, a_height);
  if (m_turns) MarkArrangement();  // the orientation of the display may have changed
}

RequiredSize LineLayout::MeasureItems(Axis a_axis) const {
  RequiredSize sum{0, 0, 0};
  for (const Item& item : m_items) {
    const RequiredSize& need = item.Required(a_axis);
    if (a_axis == Direction()) {
      sum.minimum += need.minimum;
      sum.preferred += need.preferred;
      sum.flexible += need.flexible;
    } else {
      sum.minimum = std::max(sum.minimum, need.minimum);
      sum.preferred = std::max(sum.preferred, need.preferred);
      sum.flexible = std::max(sum.flexible, need.flexible);
    }
  }
  const float frame = Padding().Along(a_axis) + (a_axis == Direction() ? Gaps() : 0);
  sum.minimum += frame;
  sum.preferred += frame;
  return sum;
}

float LineLayout::Gaps() const {
  return m_items.empty() ? 0 : m_spacing * static_cast<float>(m_items.size() - 1);
}

void LineLayout::Arrange(Axis a_axis) {
  if (a_axis == Direction()) {
    ArrangeAlong(a_axis);
  } else {
    ArrangeAcross(a_axis);
  }
}

void LineLayout::ArrangeAlong(Axis a_axis) {
  RequiredSize sum{0, 0, 0};
  for (const Item& item : m_items) {
    sum.minimum += item.Required(a_axis).minimum;
    sum.preferred += item.Required(a_axis).preferred;
    sum.flexible += item.Required(a_axis).flexible;
  }
  const float room = SizeAlong(a_axis) - Padding().Along(a_axis) - Gaps();
  float share = 1;  // from the minimum (0) to the preferred size (1)
  if (sum.preferred > sum.minimum) {
    share = std::clamp((room - sum.minimum) / (sum.preferred - sum.minimum), 0.0f, 1.0f);
  }
  const float rest = room - (sum.minimum + (sum.preferred - sum.minimum) * share);  // negative if the items do not fit
  const bool fills = rest > 0 && sum.flexible > 0;

  float start = Padding().Before(a_axis);
  if (!fills) start += rest * ShareBefore(Alignment(), a_axis);
  for (const Item& item : m_items) {
    const RequiredSize& need = item.Required(a_axis);
    float size = need.minimum + (need.preferred - need.minimum) * share;
    if (fills) size += rest * need.flexible / sum.flexible;
    Put(item, a_axis, start, size);
    start += size + m_spacing;
  }
}

void LineLayout::ArrangeAcross(Axis a_axis) {
  const float room = SizeAlong(a_axis) - Padding().Along(a_axis);
  for (const Item& item : m_items) {
    const RequiredSize& need = item.Required(a_axis);
    float size = need.preferred;  // the current size of the child if the group does not control it
    if (Drives(a_axis)) size = std::max(need.flexible > 0 ? room : std::min(need.preferred, room), need.minimum);
    Put(item, a_axis, Padding().Before(a_axis) + (room - size) * ShareBefore(Alignment(), a_axis), size);
  }
}

}  // namespace qorv
