// What a unit wants to attack, and the place from which it will.
#pragma once

#include "foundation/math/FixedVectors.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

struct TargetInfo {
  Ref<TargetableInstance> Instance;
  FixedVector3 Position;

  void Clear() { *this = TargetInfo(); }
};

}  // namespace qorv
