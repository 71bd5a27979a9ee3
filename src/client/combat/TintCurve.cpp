/*
 * Computes how strong a tint is at a given time and decides which of two tints comes first in a
 * list of names.
 */
#include "client/combat/TintCurve.h"

#include <algorithm>
#include <cmath>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(TintCurve) {
  QORV_FIELDS(m_curveIdentifier, m_IsContinuous, m_curveTime, m_MagnitudeCurve, m_tintColor);
}

QORV_DESCRIBE(TintCurvePriorityList) {
  QORV_FIELDS(m_priorityListIndetifier, m_curveIdentifiers);
}

float TintCurve::GetMagnitude(float a_elapsed) const {
  if (m_MagnitudeCurve.keys.empty()) return 0;
  // A duration of 0 counts as 1 here, which avoids dividing by zero.
  const float length = m_curveTime == 0 ? 1 : m_curveTime;
  // With a length of 2, 5 seconds sample a continuous curve at 0.5 and any other at its end, 1.
  const float time = m_IsContinuous ? std::fmod(a_elapsed, length) : std::min(a_elapsed, m_curveTime);
  return m_MagnitudeCurve.At(time / length);
}

const TintCurve* TintCurvePriorityList::ComparePriority(const TintCurve& a_curve1, const TintCurve& a_curve2) const {
  for (const std::string& name : m_curveIdentifiers) {
    if (name == a_curve1.Identifier()) return &a_curve1;
    if (name == a_curve2.Identifier()) return &a_curve2;
  }
  return nullptr;
}

}  // namespace qorv
