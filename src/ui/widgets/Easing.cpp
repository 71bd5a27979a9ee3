/*
 * Computes eased values that run from the start value to start plus change. Apply handles a single
 * number, and GetEase returns a plain function that applies the same curve to x, y and z
 * separately. Progress is not clamped, so callers must keep it between 0 and 1.
 */
#include "ui/widgets/Easing.h"

#include <cmath>

#include "foundation/types/Describe.h"

namespace qorv {

using enum Easing::EasingFunc;

QORV_DESCRIBE_ENUM(Easing::EasingFunc) {
  QORV_MEMBERS(Easing::EasingFunc, Linear, SineEaseIn, SineEaseOut, SineEaseInOut, QuadEaseIn, QuadEaseOut,
               QuadEaseInOut);
}

static constexpr float PI_HALF = 1.5707964f;

float Easing::Apply(EasingFunc a_func, float a_progress, float a_start, float a_delta) {
  const float p = a_progress;
  const float d = a_delta;
  switch (a_func) {
    case SineEaseIn:
      return -d * std::cos(p * PI_HALF) + d + a_start;
    case SineEaseOut:
      return d * std::sin(p * PI_HALF) + a_start;
    case SineEaseInOut:
      return -d / 2 * (std::cos(2 * PI_HALF * p) - 1) + a_start;
    case QuadEaseIn:
      return d * p * p + a_start;
    case QuadEaseOut:
      return -d * p * (p - 2) + a_start;
    case QuadEaseInOut: {
      // The second half mirrors the first, and they meet at d / 2 when q is 1. Progress 0.75 gives
      // q = 1.5 and 0.875 * d.
      const float q = 2 * p;
      return (q < 1 ? d / 2 * q * q : -d / 2 * ((q - 1) * (q - 3) - 1)) + a_start;
    }
    default:
      return d * p + a_start;
  }
}

template <Easing::EasingFunc Func>
static Vector3 EaseEach(float a_progress, Vector3 a_start, Vector3 a_delta) {
  return {Easing::Apply(Func, a_progress, a_start.x, a_delta.x), Easing::Apply(Func, a_progress, a_start.y, a_delta.y),
          Easing::Apply(Func, a_progress, a_start.z, a_delta.z)};
}

Easing::Ease Easing::GetEase(EasingFunc a_func) {
  // Must stay in the order of the enum, whose value is the index.
  static constexpr Ease c_eases[] = {&EaseEach<Linear>,        &EaseEach<SineEaseIn>, &EaseEach<SineEaseOut>,
                                     &EaseEach<SineEaseInOut>, &EaseEach<QuadEaseIn>, &EaseEach<QuadEaseOut>,
                                     &EaseEach<QuadEaseInOut>};
  // A negative value becomes a huge index, so one comparison catches both ends.
  const auto index = static_cast<size_t>(a_func);
  return c_eases[index < std::size(c_eases) ? index : 0];
}

}  // namespace qorv
