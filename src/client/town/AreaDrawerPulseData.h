// Defines how an area drawn by AreaDrawerComponent pulses: a color and its strength over time.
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

  // Returns the color after a_deltaTime seconds. a_storedTint is the normal color of the area. If a_blendAlpha is
  // false, the opacity does not change.
  Color GetColor(float a_deltaTime, Color a_storedTint, bool a_blendAlpha) const;

  // Set by the .tree file.
  Curve m_colorCurve;
  Color m_tintColor;
  float m_curveDuration = 0;  // seconds
  bool m_restoreColorOnComplete = false;
};

}  // namespace qorv
