// The target of a unit, and the position from which to attack it.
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
