// TintCurve defines a named tint, for example for hits or healing: a color and its strength over time.
// TintCurvePriorityList defines which tint is shown if there are several.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/Curve.h"
#include "foundation/Ref.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class TintCurve final : public Object {
  QORV_TYPE(TintCurve, Object)
 public:
  const std::string& Identifier() const { return m_curveIdentifier; }
  float GetCurveDuration() const { return m_curveTime; }
  bool GetIsContinuous() const { return m_IsContinuous; }
  Color GetTintColor() const { return m_tintColor; }
  float GetMagnitude(float a_elapsed) const;

 private:
  // Set by the .tree file.
  std::string m_curveIdentifier;
  bool m_IsContinuous = false;
  float m_curveTime = 0;  // duration in seconds
  Curve m_MagnitudeCurve;
  Color m_tintColor{1, 1, 1, 1};
};

class TintCurvePriorityList final : public Object {
  QORV_TYPE(TintCurvePriorityList, Object)
 public:
  const std::string& Identifier() const { return m_priorityListIndetifier; }
  // Returns the curve that comes first in the list, or null if neither is in the list.
  const TintCurve* ComparePriority(const TintCurve& a_curve1, const TintCurve& a_curve2) const;

 private:
  // Set by the .tree file.
  std::string m_priorityListIndetifier;
  std::vector<std::string> m_curveIdentifiers;  // highest priority first
};

}  // namespace qorv
