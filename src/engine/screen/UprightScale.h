// Enlarges a screen on displays in portrait orientation, so that the display is only `width` canvas units wide for it.
// On displays that are wider than 3:4, it is enlarged less, and remains 4/3 of `width` high. Parts that do not stretch
// with their parent keep their size in canvas units.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

class UprightScale final : public ScreenPart {
  QORV_TYPE(UprightScale, ScreenPart)
 public:
  void OnEnabled() override { Fit(); }
  void OnFrame() override { Fit(); }
  float Scale() const { return m_scale; }
  static float Of(const SceneObject& a_object);  // returns 1 for objects without this component

 private:
  void Fit();

  float m_width = 900;
  Vector2 m_room;  // the size of the parent
  float m_fittedWidth = 0;
  float m_scale = 1;
};

}  // namespace qorv
