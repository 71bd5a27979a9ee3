// The types of ground in a town for path searches, and sets of them.
#pragma once

#include <cstdint>

namespace qorv {

enum class LeafType : int8_t { Undefined = -1, Empty, Road, ObstacleBorder, Building, Wall, Gate };

enum class LeafFlags : uint8_t {
  Undefined = 0,
  Empty = 1,
  Road = 2,
  ObstacleBorder = 4,
  Building = 8,
  Wall = 16,
  Gate = 32,
  DefaultOpen = Empty | Road | ObstacleBorder,
  GateOpen = DefaultOpen | Gate,
  DefaultBlocked = Building | Wall | Gate,
  GateBlocked = Building | Wall,
};

constexpr LeafFlags operator|(LeafFlags a, LeafFlags b) {
  return static_cast<LeafFlags>(static_cast<uint8_t>(a) | static_cast<uint8_t>(b));
}
constexpr LeafFlags operator&(LeafFlags a, LeafFlags b) {
  return static_cast<LeafFlags>(static_cast<uint8_t>(a) & static_cast<uint8_t>(b));
}
constexpr LeafFlags operator^(LeafFlags a, LeafFlags b) {
  return static_cast<LeafFlags>(static_cast<uint8_t>(a) ^ static_cast<uint8_t>(b));
}
constexpr bool HasAny(LeafFlags a_flags, LeafFlags a_asked) {
  return (a_flags & a_asked) != LeafFlags::Undefined;
}

constexpr LeafFlags AsLeafFlag(LeafType a_type) {
  return a_type == LeafType::Undefined ? LeafFlags::Undefined : static_cast<LeafFlags>(1 << static_cast<int>(a_type));
}

}  // namespace qorv
