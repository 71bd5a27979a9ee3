#include "ui/base/layout/QorvLayoutElement.h"

#include <algorithm>
#include <limits>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvLayoutElement) {
  QORV_FIELDS(maxHeight, maxWidth);
}

namespace {

// Returns the distance between the outermost edges of all children; negative if no child has a rectangle.
float ExtentOfChildren(const SceneObject& a_object, Axis a_axis) {
  float low = std::numeric_limits<float>::max();
  float high = std::numeric_limits<float>::lowest();
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    const ScreenRect* rect = a_object.Child(i)->Rect();
    if (!rect) continue;
    const bool isWide = a_axis == Axis::Horizontal;
    const Vector3 position = a_object.Child(i)->LocalPosition();
    const Rect area = rect->Area();
    const float edge = isWide ? position.x + area.x : position.y + area.y;
    low = std::min(low, edge);
    high = std::max(high, edge + (isWide ? area.width : area.height));
  }
  return high - low;
}

// Returns the new preferred size for the SizeHint.
float PreferredUpTo(const SceneObject& a_object, Axis a_axis, float a_maximum, float a_preferred, float a_size) {
  if (a_maximum == -1) return a_preferred;
  if (a_preferred == -1) return a_maximum < a_size ? a_maximum : a_preferred;
  const float extent = ExtentOfChildren(a_object, a_axis);
  return extent >= 0 && a_preferred > extent ? -1 : a_preferred;
}

}  // namespace

void QorvLayoutElement::UpdateMaxSizes() {
  SetPreferredHeight(PreferredUpTo(Owner(), Axis::Vertical, maxHeight, PreferredHeight(), Place().Height()));
  SetPreferredWidth(PreferredUpTo(Owner(), Axis::Horizontal, maxWidth, PreferredWidth(), Place().Width()));
}

RequiredSize QorvLayoutElement::MeasureWidth() {
  UpdateMaxSizes();
  return SizeHint::MeasureWidth();
}
RequiredSize QorvLayoutElement::MeasureHeight() {
  UpdateMaxSizes();
  return SizeHint::MeasureHeight();
}
void QorvLayoutElement::OnResized(bool a_width, bool a_height) {
  SizeHint::OnResized(a_width, a_height);
  UpdateMaxSizes();
}

}  // namespace qorv
