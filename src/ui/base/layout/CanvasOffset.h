// Insets its child objects on displays with a notch or rounded corners. On other displays it keeps the size set by the
// .tree file.
#pragma once

#include "engine/screen/LayoutGroup.h"

namespace qorv {

class CanvasOffset final : public ScreenPart {
  QORV_TYPE(CanvasOffset, ScreenPart)
 public:
  enum class OffsetType { None, iPhoneX_NotchRight, iPhoneX_NotchLeft };

  float topOffset() const { return Place().Upper().y; }
  float bottomOffset() const { return Place().Lower().y; }
  float leftOffset() const { return Place().Lower().x; }
  float rightOffset() const { return -Place().Upper().x; }
  Vector2 offsetCenter() const;
  Vector2 offsetBounds() const { return Place().Size(); }
  Vector2 offsetHalfBounds() const { return Place().Size() * 0.5f; }

  const Insets& padding() const { return m_padding; }
  void SetPadding(const Insets& a_padding) { m_padding = a_padding; }
  void OnOffsetChanged();

  void OnStarted() override;

 private:
  void FollowOrientation();

  bool m_isMainOffsetCanvas = false;
  OffsetType m_offset = OffsetType::None;
  Insets m_NoneSpacing;
  Insets m_iPhoneRightSpacing;
  Insets m_iPhoneLeftSpacing;
  Insets m_padding;
};

QORV_ENUM(CanvasOffset::OffsetType)

}  // namespace qorv
