#include "ui/base/layout/ScrollRectUtils.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "engine/screen/ScrollView.h"
#include "foundation/time/Clock.h"

namespace qorv {

namespace {

constexpr Vector2 c_topCenter{0.5f, 1};
constexpr Vector2 c_rightCenter{1, 0.5f};
constexpr Vector2 c_center{0.5f, 0.5f};

// Converts a relative point of a rectangle (0 to 1 on both axes) to the local space of the list.
Vector2 PointOf(const ScreenRect& a_rect, Vector2 a_share, const ScrollView& a_scroll) {
  const auto corners = a_rect.Corners();
  const Vector3 low = a_scroll.Owner().PointToLocal(corners[0]);
  const Vector3 high = a_scroll.Owner().PointToLocal(corners[2]);
  return {low.x + (high.x - low.x) * a_share.x, low.y + (high.y - low.y) * a_share.y};
}

// Scrolls until the point a_share of the item is at the point a_share of the view, minus the padding.
void ScrollTo(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item, Vector2 a_share, Vector2 a_padding,
              float a_seconds) {
  if (!a_scroll || !a_scroll->Content() || !a_item) return;
  const ScreenRect& view = a_scroll->View();
  const Vector2 missing = PointOf(view, a_share, *a_scroll) - PointOf(*a_item, a_share, *a_scroll) - a_padding;
  const Vector2 room = a_scroll->Content()->Size() - view.Size();
  Vector2 target = a_scroll->Position();
  if (a_scroll->horizontal && room.x > 0) target.x -= missing.x / room.x;
  if (a_scroll->vertical && room.y > 0) target.y -= missing.y / room.y;
  if (a_scroll->movement != ScrollMovement::Free) {
    target = {std::clamp(target.x, 0.0f, 1.0f), std::clamp(target.y, 0.0f, 1.0f)};
  }
  if (a_seconds <= 0 || !a_scroll->Owner().Shown()) {
    a_scroll->SetPosition(target);
  } else {
    a_scroll->Start(ScrollRectUtils::SmoothScrollToPosition(a_scroll, target, a_seconds));
  }
}

bool IsTouched() {
  return InputManager::HasInstance() && InputManager::Instance()->IsTouchingScreen();
}

}  // namespace

void ScrollRectUtils::ScrollRectToTopCenterItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                                float a_topPadding, float a_scrollTimeSecs) {
  ScrollTo(a_scrollRect, a_item, c_topCenter, {0, a_topPadding}, a_scrollTimeSecs);
}
void ScrollRectUtils::ScrollRectToRightCenterItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                                  float a_rightPadding, float a_scrollTimeSecs) {
  ScrollTo(a_scrollRect, a_item, c_rightCenter, {a_rightPadding, 0}, a_scrollTimeSecs);
}
void ScrollRectUtils::CenterScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                             float a_scrollTimeSecs) {
  ScrollTo(a_scrollRect, a_item, c_center, {}, a_scrollTimeSecs);
}

Routine ScrollRectUtils::SmoothScrollToPosition(Ref<ScrollView> a_scrollRect, Vector2 a_position,
                                                float a_scrollTimeSecs) {
  co_await While(&IsTouched);
  const double begin = Clock::Game();
  const Vector2 start = a_scrollRect->Position();
  for (float progress = 0; progress < 1;) {
    const float t = std::clamp(static_cast<float>(Clock::Game() - begin) / a_scrollTimeSecs, 0.0f, 1.0f);
    progress = t * t * (3 - 2 * t);
    a_scrollRect->SetPosition(start + (a_position - start) * progress);
    co_await NextFrame();
  }
  a_scrollRect->SetPosition(a_position);
}

Vector3 ScrollRectUtils::EaseInCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration) {
  const float u = std::clamp(a_fT, 0.0f, a_fDuration) / a_fDuration;
  return a_fStart + a_fDelta * (u * u * u);
}

}  // namespace qorv
