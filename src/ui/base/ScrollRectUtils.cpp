#include "ui/base/ScrollRectUtils.h"

#include "client/NotBuilt.h"

namespace qorv {

void ScrollRectUtils::ScrollRectToTopCenterItem(const Ref<ScrollView>&, const Ref<ScreenRect>&, float, float) {
  NotBuilt("ScrollRectUtils::ScrollRectToTopCenterItem");
}
void ScrollRectUtils::ScrollRectToRightCenterItem(const Ref<ScrollView>&, const Ref<ScreenRect>&, float, float) {
  NotBuilt("ScrollRectUtils::ScrollRectToRightCenterItem");
}
void ScrollRectUtils::CenterScrollRectToItem(const Ref<ScrollView>&, const Ref<ScreenRect>&, float) {
  NotBuilt("ScrollRectUtils::CenterScrollRectToItem");
}
Routine ScrollRectUtils::SmoothScrollToPosition(Ref<ScrollView>, Vector2, float) {
  NotBuilt("ScrollRectUtils::SmoothScrollToPosition");
}

Vector3 ScrollRectUtils::EaseInCubic(float, Vector3, Vector3, float) {
  NotBuilt("ScrollRectUtils::EaseInCubic");
}

}  // namespace qorv
