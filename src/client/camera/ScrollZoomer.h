// Turns the steps of a wheel into a smooth zoom of the game camera: each step sets a speed, which then fades.
#pragma once

#include "foundation/Ref.h"

namespace qorv {

class Routine;

class ScrollZoomer final : public Object {
  QORV_TYPE(ScrollZoomer, Object)
 public:
  explicit ScrollZoomer(float a_zoomDampingDuration = 0.5f, float a_zoomSensitivity = 1)
      : m_zoomDampingDuration(a_zoomDampingDuration), m_zoomSensitivity(a_zoomSensitivity) {}

  void Zoom(float a_alpha);  // above 0: nearer
  bool IsZooming() const { return m_isZooming; }

 private:
  static Routine ProcessZoom(Ref<ScrollZoomer> a_self);

  float m_zoomDampingDuration;  // seconds
  float m_zoomSensitivity;
  bool m_isZooming = false;
  float m_zoomAmount = 0;  // units a second
  float m_timeZooming = 0;
};

}  // namespace qorv
