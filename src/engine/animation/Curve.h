// A number as a function of time, such as the easing of a movement or a fade. Fields of this type are written as a list
// of keys, [time, value, incoming tangent, outgoing tangent], or refer to a `.curve` file:
//
//   "m_fadeCurve": [[0, 0], [1, 1]]          eases in and out, since tangents default to 0
#pragma once

#include <vector>

#include "foundation/Object.h"
#include "foundation/types/TypeOf.h"

namespace qorv {

struct CurveKey {
  QORV_STRUCT(CurveKey)
  float time = 0;
  float value = 0;
  float in = 0;  // tangents (value per second) before and after the key
  float out = 0;
  bool operator==(const CurveKey&) const = default;
};

struct Curve {
  std::vector<CurveKey> keys;  // sorted by time

  // Returns the value of the nearest key for times outside of the keys, and 0 without keys.
  float At(float a_time) const;
  float Length() const { return keys.empty() ? 0 : keys.back().time; }

  static Curve Line(float a_from, float a_to, float a_length = 1);
  bool operator==(const Curve&) const = default;
};

// The type registry treats a curve as the list of its keys.
template <>
struct TypeShape<Curve> {
  static const TypeInfo& Make();
};

}  // namespace qorv
