#include "client/town/AreaDrawerPulseData.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(AreaDrawerPulseData) {
  type.Add("m_colorCurve", &Self::m_colorCurve);
  type.Add("m_tintColor", &Self::m_tintColor);
  type.Add("m_curveDuration", &Self::m_curveDuration);
  type.Add("m_restoreColorOnComplete", &Self::m_restoreColorOnComplete);
}

}  // namespace qorv
