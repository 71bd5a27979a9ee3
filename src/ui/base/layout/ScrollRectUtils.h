// Scrolls a list until one of its items rests at the top, at the right edge or in the middle of the view: at once, or
// smoothly over so many seconds. A smooth scroll waits until the finger is lifted, and runs on the list itself.
#pragma once

#include "engine/routines/Routine.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class ScreenRect;
class ScrollView;

class ScrollRectUtils {
 public:
  static void ScrollRectToTopCenterItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                        float a_topPadding, float a_scrollTimeSecs);
  static void ScrollRectToRightCenterItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                          float a_rightPadding, float a_scrollTimeSecs);
  static void CenterScrollRectToItem(const Ref<ScrollView>& a_scrollRect, const Ref<ScreenRect>& a_item,
                                     float a_scrollTimeSecs);

  // To a position as ScrollView::Position() gives it.
  static Routine SmoothScrollToPosition(Ref<ScrollView> a_scrollRect, Vector2 a_position, float a_scrollTimeSecs);

  static Vector3 EaseInCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration);
};

}  // namespace qorv
