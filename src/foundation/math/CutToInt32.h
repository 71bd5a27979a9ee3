// Limits a sum to the range of int32_t. For numbers from records and servers, whose sum could overflow.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace qorv {

constexpr int32_t CutToInt32(int64_t a_value) {
  return static_cast<int32_t>(
      std::clamp<int64_t>(a_value, std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()));
}

}  // namespace qorv
