/*
 * Turns the current notch orientation into a padding and insets its own rectangle by it. OnStarted
 * makes the main offset canvas known to MainUICanvas, and OnOffsetChanged applies the spacing that
 * belongs to m_offset, which must be set before the call.
 */
#include "ui/base/CanvasOffset.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CanvasOffset::OffsetType) {
  QORV_MEMBERS(CanvasOffset::OffsetType, None, iPhoneX_NotchRight, iPhoneX_NotchLeft);
}

QORV_DESCRIBE(CanvasOffset) {
  type.Add("m_isMainOffsetCanvas", &Self::m_isMainOffsetCanvas);
  type.Add("m_offset", &Self::m_offset);
  type.Add("m_NoneSpacing", &Self::m_NoneSpacing);
  type.Add("m_iPhoneRightSpacing", &Self::m_iPhoneRightSpacing);
  type.Add("m_iPhoneLeftSpacing", &Self::m_iPhoneLeftSpacing);
  // Registered as "padding", without the prefix of the field, unlike the other entries.
  type.Add("padding", &Self::m_padding);
}

Vector2 CanvasOffset::offsetCenter() const {
  const Rect area = Place().Area();
  return {area.x + area.width * 0.5f, area.y + area.height * 0.5f};
}

void CanvasOffset::OnStarted() {
  // Without a MainUICanvas, or on a canvas that is not the main one, nothing is registered.
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (m_isMainOffsetCanvas && canvas) {
    canvas->SetCanvasOffset(this);
    canvas->UpdateScreenRatios();
  }
}

void CanvasOffset::OnDestroyed() {}

void CanvasOffset::FollowOrientation() {
  NotBuilt("CanvasOffset::FollowOrientation");
}

void CanvasOffset::OnOffsetChanged() {
  switch (m_offset) {
    case OffsetType::None:
      m_padding = m_NoneSpacing;
      break;
    case OffsetType::iPhoneX_NotchRight:
      m_padding = m_iPhoneRightSpacing;
      break;
    case OffsetType::iPhoneX_NotchLeft:
      m_padding = m_iPhoneLeftSpacing;
      break;
  }
  // Right and top are negated so that positive padding moves every edge inwards: left 40 and right
  // 20 give the x offsets 40 and -20.
  Place().SetOffsets({m_padding.left, m_padding.bottom}, {-m_padding.right, -m_padding.top});
}

}  // namespace qorv
