// A named look for things that are hit, healed, chosen: a colour, and how much of it over time. TintCurveManager keeps
// them, and the lists that say which look goes before which.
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
  // Set in the content.
  std::string m_curveIdentifier;
  bool m_IsContinuous = false;
  float m_curveTime = 0;  // seconds of one pass
  Curve m_MagnitudeCurve;
  Color m_tintColor{1, 1, 1, 1};
};

class TintCurvePriorityList final : public Object {
  QORV_TYPE(TintCurvePriorityList, Object)
 public:
  const std::string& Identifier() const { return m_priorityListIndetifier; }
  // The one that stands first; none when neither is listed.
  const TintCurve* ComparePriority(const TintCurve& a_curve1, const TintCurve& a_curve2) const;

 private:
  // Set in the content.
  std::string m_priorityListIndetifier;
  std::vector<std::string> m_curveIdentifiers;  // the highest first
};

}  // namespace qorv
