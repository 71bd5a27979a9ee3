// Scrolls lists to one of their items, at once. Nothing happens when either is missing.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class ScreenRect;
class ScrollView;

struct ScrollRect_Extension {
  // Its middle to the middle of the view.
  static void CenterToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item);
  // Just so far that it is seen whole, with the padding of the list around it.
  static void MoveToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item);
};

}  // namespace qorv
