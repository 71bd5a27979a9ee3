#include "client/combat/TintCurve.h"

#include "client/NotBuilt.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintCurve) {
  type.Add("m_curveIdentifier", &Self::m_curveIdentifier);
  type.Add("m_IsContinuous", &Self::m_IsContinuous);
  type.Add("m_curveTime", &Self::m_curveTime);
  type.Add("m_MagnitudeCurve", &Self::m_MagnitudeCurve);
  type.Add("m_tintColor", &Self::m_tintColor);
}

QORV_DESCRIBE(TintCurvePriorityList) {
  type.Add("m_priorityListIndetifier", &Self::m_priorityListIndetifier);
  type.Add("m_curveIdentifiers", &Self::m_curveIdentifiers);
}

float TintCurve::GetMagnitude(float /*a_elapsed*/) const {
  NotBuilt("TintCurve::GetMagnitude");
}

const TintCurve* TintCurvePriorityList::ComparePriority(const TintCurve& /*a_curve1*/,
                                                        const TintCurve& /*a_curve2*/) const {
  NotBuilt("TintCurvePriorityList::ComparePriority");
}

}  // namespace qorv
