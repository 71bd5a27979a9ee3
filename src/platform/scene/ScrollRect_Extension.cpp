#include "platform/scene/ScrollRect_Extension.h"

#include <algorithm>

#include "engine/screen/LayoutGroup.h"
#include "engine/screen/ScrollView.h"

namespace qorv {

namespace {

struct Corners {
  Vector2 min, max;
};

// Returns the corners in the coordinates of the scroll view.
Corners CornersOf(const ScreenRect& a_rect, const ScrollView& a_scroll) {
  const auto corners = a_rect.Corners();
  const Vector3 min = a_scroll.Owner().PointToLocal(corners[0]), max = a_scroll.Owner().PointToLocal(corners[2]);
  return {{min.x, min.y}, {max.x, max.y}};
}

// Moves the content by that distance, within its limits unless the view scrolls freely.
void MoveBy(ScrollView& a_scroll, Vector2 a_by) {
  const Vector2 room = a_scroll.Content()->Size() - a_scroll.Place().Size();
  Vector2 position = a_scroll.Position();
  if (a_scroll.horizontal && room.x > 0) position.x -= a_by.x / room.x;
  if (a_scroll.vertical && room.y > 0) position.y -= a_by.y / room.y;
  if (a_scroll.movement != ScrollMovement::Free) {
    position = {std::clamp(position.x, 0.0f, 1.0f), std::clamp(position.y, 0.0f, 1.0f)};
  }
  a_scroll.SetPosition(position);
}

}  // namespace

void ScrollRect_Extension::CenterToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item) {
  if (!a_scroll || !a_scroll->Content() || !a_item) return;
  const Corners item = CornersOf(*a_item, *a_scroll), view = CornersOf(a_scroll->Place(), *a_scroll);
  MoveBy(*a_scroll, (view.min + view.max - item.min - item.max) * 0.5f);
}

void ScrollRect_Extension::MoveToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item) {
  if (!a_scroll || !a_scroll->Content() || !a_item) return;
  const Corners item = CornersOf(*a_item, *a_scroll), view = CornersOf(a_scroll->Place(), *a_scroll);
  Vector2 low = view.min - item.min;   // positive if the item extends beyond the left or lower edge
  Vector2 high = view.max - item.max;  // negative if it extends beyond the right or upper edge
  const SceneObject* list = a_item->Owner().Parent();
  if (const LayoutGroup* group = list ? list->Get<LayoutGroup>() : nullptr) {
    const Insets& padding = group->Padding();
    low = {low.x + padding.left, low.y + padding.bottom};
    high = {high.x - padding.right, high.y - padding.top};
  }
  if (!a_scroll->horizontal) low.x = high.x = 0;
  if (!a_scroll->vertical) low.y = high.y = 0;
  if (low.x <= 0 && low.y <= 0 && high.x >= 0 && high.y >= 0) return;
  MoveBy(*a_scroll, low.SqrMagnitude() < high.SqrMagnitude() ? low : high);
}

}  // namespace qorv
