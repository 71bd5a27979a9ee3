/*
 * Evaluates a curve as cubic Hermite pieces between neighbouring keys, and presents it to the type
 * registry as the list of its keys. At finds the piece by binary search, so the keys must be
 * sorted by time.
 */
#include "engine/animation/Curve.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(CurveKey) {
  type.Namespace("Engine");
  QORV_FIELDS(time, value, in, out);
}

const TypeInfo& TypeShape<Curve>::Make() {
  ListOperations list;
  list.count = [](const void* a_curve) { return static_cast<const Curve*>(a_curve)->keys.size(); };
  list.at = [](void* a_curve, size_t a_index) -> void* { return &static_cast<Curve*>(a_curve)->keys[a_index]; };
  list.clear = [](void* a_curve) { static_cast<Curve*>(a_curve)->keys.clear(); };
  list.append = [](void* a_curve) -> void* { return &static_cast<Curve*>(a_curve)->keys.emplace_back(); };
  return TypeMaker::List("Curve", &TypeOf<CurveKey>, OperationsOf<Curve>(), list);
}

// Both tangents equal the slope, which makes the cubic straight: from 2 to 6 over a length of 2
// the slope is 2, and At(1) gives 4.
Curve Curve::Line(float a_from, float a_to, float a_length) {
  const float rise = (a_to - a_from) / a_length;
  return {{{0, a_from, rise, rise}, {a_length, a_to, rise, rise}}};
}

float Curve::At(float a_time) const {
  if (keys.empty()) return 0;
  // The first key later than a_time. The key before it is at or before a_time, so `length` is
  // positive even if keys share a time.
  const auto next = std::ranges::upper_bound(keys, a_time, {}, &CurveKey::time);
  if (next == keys.begin()) return keys.front().value;
  if (next == keys.end()) return keys.back().value;
  const CurveKey& before = next[-1];
  const float length = next->time - before.time;
  const float t = (a_time - before.time) / length;
  const float squared = t * t;
  const float cubed = squared * t;
  // Tangents are per second but t runs from 0 to 1, hence the factor `length`.
  return (2 * cubed - 3 * squared + 1) * before.value + (cubed - 2 * squared + t) * length * before.out +
         (3 * squared - 2 * cubed) * next->value + (cubed - squared) * length * next->in;
}

}  // namespace qorv
