// The immunities of an instance to status effects, including useful ones such as shields.
// StatusEffect::GetAvoidanceFlags returns the immunity that prevents the effect. None: nothing prevents it.
#pragma once

#include <cstdint>

namespace qorv {

// Bit flags.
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
