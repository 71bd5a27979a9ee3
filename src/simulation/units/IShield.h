// A shield that takes damage in place of the instance that it protects. When it is used up, it removes itself from its
// owner, possibly while damage is being applied.
#pragma once

#include <cstdint>

namespace qorv {

class IShield {
 public:
  virtual ~IShield() = default;

  virtual int32_t MaxHP() const = 0;
  virtual int32_t HP() const = 0;
  // Returns the remaining damage.
  virtual int32_t AbsorbDamage(int32_t a_damage) = 0;
};

}  // namespace qorv
