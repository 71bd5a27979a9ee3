// An alternative position and size for the rectangle on the same object, which is used while the display is in portrait
// orientation.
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

  // As in the "rect" of a `.tree` file. In portrait orientation, these fields store the values for landscape.
  Vector2 m_anchorMin{0, 0};
  Vector2 m_anchorMax{1, 1};
  Vector2 m_pivot{0.5f, 0.5f};
  Vector2 m_at;
  Vector2 m_size;
  float m_scale = 0;  // 0: the scale is not changed
  bool m_isTaken = false;
};

}  // namespace qorv
