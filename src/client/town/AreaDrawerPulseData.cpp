/*
 * Blends from the area's normal color to the pulse color, with the curve deciding how far at each
 * moment.
 */
#include "client/town/AreaDrawerPulseData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AreaDrawerPulseData) {
  QORV_FIELDS(m_colorCurve, m_tintColor, m_curveDuration, m_restoreColorOnComplete);
}

Color AreaDrawerPulseData::GetColor(float a_deltaTime, Color a_storedTint, bool a_blendAlpha) const {
  // A duration of 0 uses the end of the curve, which avoids a division by zero.
  const float share = m_colorCurve.At(m_curveDuration == 0 ? 1 : a_deltaTime / m_curveDuration);
  const Color color = Lerp(a_storedTint, m_tintColor, share);
  return a_blendAlpha ? color : color.WithAlpha(a_storedTint.a);
}

}  // namespace qorv
