// A number that changes over time: how a movement gathers speed, how a tint comes and goes. Fields of this type are
// written as lists of keys, [time, value, tangent before, tangent behind], or name a `.curve` file:
//
//   "m_fadeCurve": [[0, 0], [1, 1]]          without tangents it sets out and arrives gently
#pragma once

#include <vector>

#include "foundation/Object.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

struct CurveKey {
  QORV_STRUCT(CurveKey)
  float time = 0;
  float value = 0;
  float in = 0;  // how steeply it rises when it gets there, and when it goes on
  float out = 0;
  bool operator==(const CurveKey&) const = default;
};

struct Curve {
  std::vector<CurveKey> keys;  // by time

  // Before the first and behind the last key their values hold. Without keys it is 0.
  float At(float a_time) const;
  float Length() const { return keys.empty() ? 0 : keys.back().time; }

  static Curve Line(float a_from, float a_to, float a_length = 1);
  bool operator==(const Curve&) const = default;
};

// For the registry it is the list of its keys.
template <>
struct TypeShape<Curve> {
  static const TypeInfo& Make();
};

}  // namespace qorv
