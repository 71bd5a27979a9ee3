// Extends a background to the edges of the display, although its screen keeps clear of them.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

class BackgroundExpander final : public ScreenPart {
  QORV_TYPE(BackgroundExpander, ScreenPart)
 public:
  enum class Axis { Both, Horizontal, Vertical };

  void OnStarted() override;

 private:
  Axis m_appliedAxis = Axis::Both;
  float m_extraPaddingLeft = 2;
  float m_extraPaddingTop = 2;
  float m_extraPaddingRight = 2;
  float m_extraPaddingBottom = 2;
};

QORV_ENUM(BackgroundExpander::Axis)

}  // namespace qorv
