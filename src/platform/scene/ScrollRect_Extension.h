// Scrolls lists to an item without animation. Does nothing if one of the arguments is null.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class ScreenRect;
class ScrollView;

struct ScrollRect_Extension {
  // Scrolls until the item is in the centre of the view.
  static void CenterToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item);
  // Scrolls just far enough to show the whole item with the padding of its list.
  static void MoveToItem(const Ref<ScrollView>& a_scroll, const Ref<ScreenRect>& a_item);
};

}  // namespace qorv
