// How units move, what buildings count as, and what can be targeted. UnitTemplate::EMovementType is the same type.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

// A set of bits.
enum class EMovementType : int32_t { None, Ground, Air };
QORV_ENUM(EMovementType)

// Whether every bit of the type is in the set; None is within every set.
constexpr bool IsWithin(EMovementType a_type, EMovementType a_set) {
  return (static_cast<int32_t>(a_type) & static_cast<int32_t>(a_set)) == static_cast<int32_t>(a_type);
}

}  // namespace qorv
