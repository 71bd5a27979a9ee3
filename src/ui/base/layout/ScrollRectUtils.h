// Scrolls a list so that an item is at the top, at the right edge or in the middle of the view, immediately or smoothly
// over a_scrollTimeSecs. Smooth scrolling starts when the player stops touching the screen, and stops if the list is
// deactivated.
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

  // a_position is in the units of ScrollView::Position().
  static Routine SmoothScrollToPosition(Ref<ScrollView> a_scrollRect, Vector2 a_position, float a_scrollTimeSecs);

  static Vector3 EaseInCubic(float a_fT, Vector3 a_fStart, Vector3 a_fDelta, float a_fDuration);
};

}  // namespace qorv
