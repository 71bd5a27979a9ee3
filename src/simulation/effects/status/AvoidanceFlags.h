// Which harmful status effects an instance is immune to, and to which immunity an effect gives way.
#pragma once

#include <cstdint>

namespace qorv {

// A set of bits.
enum class AvoidanceFlags : int32_t { None, All, General };

constexpr AvoidanceFlags operator|(AvoidanceFlags a, AvoidanceFlags b) {
  return static_cast<AvoidanceFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr AvoidanceFlags operator&(AvoidanceFlags a, AvoidanceFlags b) {
  return static_cast<AvoidanceFlags>(static_cast<int32_t>(a) & static_cast<int32_t>(b));
}
constexpr AvoidanceFlags operator~(AvoidanceFlags a) {
  return static_cast<AvoidanceFlags>(~static_cast<int32_t>(a));
}

}  // namespace qorv
