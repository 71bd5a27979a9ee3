// How a drawn area of the ground pulses: a tint along a curve. Screens and the input manager keep it in their settings.
#pragma once

#include "engine/animation/Curve.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class AreaDrawerPulseData final : public Object {
  QORV_TYPE(AreaDrawerPulseData, Object)
 public:
  AreaDrawerPulseData() = default;
  AreaDrawerPulseData(Curve a_colorCurve, Color a_tintColor, float a_duration, bool a_restoreColorOnComplete)
      : m_colorCurve(std::move(a_colorCurve)),
        m_tintColor(a_tintColor),
        m_curveDuration(a_duration),
        m_restoreColorOnComplete(a_restoreColorOnComplete) {}

  // Set in the content.
  Curve m_colorCurve;
  Color m_tintColor;
  float m_curveDuration = 0;  // seconds
  bool m_restoreColorOnComplete = false;
};

}  // namespace qorv
