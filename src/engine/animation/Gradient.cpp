/*
 * Evaluates colour and opacity independently, each by linear interpolation between its own sorted
 * keys, and joins the results.
 */
#include "engine/animation/Gradient.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(Gradient) {
  type.Namespace("Engine");
  QORV_FIELDS(colors, opacities);
}
QORV_DESCRIBE_STRUCT(Gradient::ColorKey) {
  type.Namespace("Engine");
  QORV_FIELDS(time, color);
}
QORV_DESCRIBE_STRUCT(Gradient::OpacityKey) {
  type.Namespace("Engine");
  QORV_FIELDS(time, opacity);
}

namespace {

// The two keys around a_time never share a time, so the divisor is positive. Opacity 1 at time 0
// and 0 at 0.5 gives 0.5 at 0.25.
template <class Key, class T>
T Between(const std::vector<Key>& a_keys, T Key::* a_value, float a_time, T a_without) {
  if (a_keys.empty()) return a_without;
  const auto next = std::ranges::upper_bound(a_keys, a_time, {}, &Key::time);
  if (next == a_keys.begin()) return a_keys.front().*a_value;
  if (next == a_keys.end()) return a_keys.back().*a_value;
  const Key& before = next[-1];
  return LerpUnclamped(before.*a_value, (*next).*a_value, (a_time - before.time) / (next->time - before.time));
}

}  // namespace

// Either list may be empty on its own: with opacities alone, the result is white with varying
// alpha.
Color Gradient::At(float a_time) const {
  const Color color = Between(colors, &ColorKey::color, a_time, Color::White);
  return color.WithAlpha(Between(opacities, &OpacityKey::opacity, a_time, 1.0f));
}

}  // namespace qorv
