// Something that takes damage in place of the instance it protects. One that is used up removes itself from its owner,
// also while damage is being applied.
#pragma once

#include <cstdint>

namespace qorv {

class IShield {
 public:
  virtual ~IShield() = default;

  virtual int32_t MaxHP() const = 0;
  virtual int32_t HP() const = 0;
  // Gives the damage that is left over.
  virtual int32_t AbsorbDamage(int32_t a_damage) = 0;
};

}  // namespace qorv
