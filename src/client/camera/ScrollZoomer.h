// Turns the steps of the mouse wheel into a smooth zoom of the game camera. Each step sets a speed, which then fades
// out.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Routine;

class ScrollZoomer final : public Object {
  QORV_TYPE(ScrollZoomer, Object)
 public:
  explicit ScrollZoomer(float a_zoomDampingDuration = 0.5f, float a_zoomSensitivity = 1)
      : m_zoomDampingDuration(a_zoomDampingDuration), m_zoomSensitivity(a_zoomSensitivity) {}

  void Zoom(float a_alpha);  // zooms in if a_alpha is positive
  bool IsZooming() const { return m_isZooming; }

 private:
  static Routine ProcessZoom(Ref<ScrollZoomer> a_self);

  float m_zoomDampingDuration;  // seconds
  float m_zoomSensitivity;
  bool m_isZooming = false;
  float m_zoomAmount = 0;  // units per second
  float m_timeZooming = 0;
};

}  // namespace qorv
