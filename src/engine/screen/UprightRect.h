// Another place for its rectangle, taken while the display is held upright: what stands beside the rest on a display
// that lies may then stand above it.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

class UprightRect final : public ScreenPart {
  QORV_TYPE(UprightRect, ScreenPart)
 public:
  void OnEnabled() override { Fit(); }
  void OnFrame() override { Fit(); }

 private:
  void Fit();

  // As a tree's "rect" has them; while they are taken, those of the display that lies.
  Vector2 m_anchorMin{0, 0};
  Vector2 m_anchorMax{1, 1};
  Vector2 m_pivot{0.5f, 0.5f};
  Vector2 m_at;
  Vector2 m_size;
  float m_scale = 0;  // 0: it keeps its own
  bool m_isTaken = false;
};

}  // namespace qorv
