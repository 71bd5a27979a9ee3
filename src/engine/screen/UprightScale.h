// A screen that needs less width than a display has is made larger on one held upright: it finds there a canvas of so
// many units across, instead of one as wide as on a display that lies. What does not stretch with its parent keeps its
// size in units.
#pragma once

#include "engine/screen/ScreenPart.h"

namespace qorv {

class UprightScale final : public ScreenPart {
  QORV_TYPE(UprightScale, ScreenPart)
 public:
  void OnEnabled() override { Fit(); }
  void OnFrame() override { Fit(); }
  float Scale() const { return m_scale; }
  static float Of(const SceneObject& a_object);  // 1 for one without it

 private:
  void Fit();

  float m_width = 900;
  Vector2 m_room;  // that of the parent
  float m_fittedWidth = 0;
  float m_scale = 1;
};

}  // namespace qorv
