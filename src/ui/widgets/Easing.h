// Easing functions for animations: ease(progress from 0 to 1, start value, change).
#pragma once

#include <cstdint>

#include "foundation/Object.h"
#include "foundation/math/Vectors.h"

namespace qorv {

struct Easing {
  enum class EasingFunc : int32_t {
    Linear,
    SineEaseIn,
    SineEaseOut,
    SineEaseInOut,
    QuadEaseIn,
    QuadEaseOut,
    QuadEaseInOut
  };
  using Ease = Vector3 (*)(float a_progress, Vector3 a_start, Vector3 a_delta);

  static float Apply(EasingFunc a_func, float a_progress, float a_start, float a_delta);
  static Ease GetEase(EasingFunc a_func);  // unknown values return the linear function
};
QORV_ENUM(Easing::EasingFunc)

}  // namespace qorv
