// Creates fixed-point numbers and vectors from raw values.
#pragma once

#include "foundation/math/FixedVectors.h"

namespace qorv {

constexpr FixedValue Raw(int32_t a_raw) {
  return FixedValue::FromRaw(a_raw);
}
constexpr FixedVector2 Raw(int32_t x, int32_t y) {
  return {Raw(x), Raw(y)};
}

}  // namespace qorv
