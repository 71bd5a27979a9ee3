// The position of a building while the player drags it.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingInstance;

struct BuildingPlacementEventData {
  Ref<BuildingInstance> Instance;
  Vector3 NewPosition;
  Vector3 GridDetectionPosition;  // below the finger
  bool IsHoveringAboveGrid = false;
  bool IsValidPosition = false;
  IntVector2 GridPosition;
};

}  // namespace qorv
