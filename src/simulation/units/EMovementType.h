// How units move, what buildings count as, and what can be targeted. UnitTemplate::EMovementType is the same type.
#pragma once

#include <cstdint>

#include "foundation/Object.h"

namespace qorv {

// Bit flags.
enum class EMovementType : int32_t { None, Ground, Air };
QORV_ENUM(EMovementType)

// Returns true if a_set contains all bits of a_type. None is part of every set.
constexpr bool IsWithin(EMovementType a_type, EMovementType a_set) {
  return (static_cast<int32_t>(a_type) & static_cast<int32_t>(a_set)) == static_cast<int32_t>(a_type);
}

}  // namespace qorv
