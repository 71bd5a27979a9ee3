// Sums of numbers that come from records and servers: beyond the limits they stay there, where int32_t would go wrong.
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
