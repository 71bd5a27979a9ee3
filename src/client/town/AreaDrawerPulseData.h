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

  // After so many seconds, for something whose own tint is that one. Without a_blendAlpha it stays as opaque as it is.
  Color GetColor(float a_deltaTime, Color a_storedTint, bool a_blendAlpha) const;

  // Set in the content.
  Curve m_colorCurve;
  Color m_tintColor;
  float m_curveDuration = 0;  // seconds
  bool m_restoreColorOnComplete = false;
};

}  // namespace qorv
