#include "ui/base/layout/BackgroundExpander.h"

#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/layout/CanvasOffset.h"

namespace qorv {

QORV_DESCRIBE_ENUM(BackgroundExpander::Axis) {
  QORV_MEMBERS(BackgroundExpander::Axis, Both, Horizontal, Vertical);
}

QORV_DESCRIBE(BackgroundExpander) {
  QORV_FIELDS(m_appliedAxis, m_extraPaddingLeft, m_extraPaddingTop, m_extraPaddingRight, m_extraPaddingBottom);
}

void BackgroundExpander::OnStarted() {
  const CanvasOffset* offset =
      MainUICanvas::HasInstance() ? MainUICanvas::Instance()->GetCanvasOffset().Get() : nullptr;
  if (!offset) offset = Owner().GetInParents<CanvasOffset>();
  if (!offset) return;
  const Insets& padding = offset->padding();
  Vector2 lower = Place().Lower();
  Vector2 upper = Place().Upper();
  if (m_appliedAxis != Axis::Vertical) {
    lower.x = -padding.left - m_extraPaddingLeft;
    upper.x = padding.right + m_extraPaddingRight;
  }
  if (m_appliedAxis != Axis::Horizontal) {
    lower.y = -padding.bottom - m_extraPaddingBottom;
    upper.y = padding.top + m_extraPaddingTop;
  }
  Place().SetOffsets(lower, upper);
}

}  // namespace qorv
