#include "ui/base/layout/CanvasOffset.h"

#include "client/input/InputManager.h"
#include "engine/screen/Display.h"
#include "foundation/types/Describe.h"
#include "platform/device/OS.h"
#include "ui/base/MainUICanvas.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CanvasOffset::OffsetType) {
  QORV_MEMBERS(CanvasOffset::OffsetType, None, iPhoneX_NotchRight, iPhoneX_NotchLeft);
}

QORV_DESCRIBE(CanvasOffset) {
  QORV_FIELDS(m_isMainOffsetCanvas, m_offset, m_NoneSpacing, m_iPhoneRightSpacing, m_iPhoneLeftSpacing);
  type.Add("padding", &Self::m_padding);
}

Vector2 CanvasOffset::offsetCenter() const {
  const Rect area = Place().Area();
  return {area.x + area.width * 0.5f, area.y + area.height * 0.5f};
}

void CanvasOffset::OnStarted() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (m_isMainOffsetCanvas && canvas) {
    canvas->SetCanvasOffset(this);
    canvas->UpdateScreenRatios();
  }
  if (OS::GetExtendedAppleDeviceType() != OS::iPhoneX) return;
  FollowOrientation();
  InputManager::ScreenOrientationChanged.Add(this, &CanvasOffset::FollowOrientation);
}

void CanvasOffset::FollowOrientation() {
  const bool isRight = Display::Facts().orientation == Orientation::LandscapeRight;
  m_offset = isRight ? OffsetType::iPhoneX_NotchRight : OffsetType::iPhoneX_NotchLeft;
  OnOffsetChanged();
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
  Place().SetOffsets({m_padding.left, m_padding.bottom}, {-m_padding.right, -m_padding.top});
}

}  // namespace qorv
