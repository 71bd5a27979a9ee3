// Where a building is while the player drags it over the town.
#pragma once

#include "foundation/Ref.h"
#include "foundation/math/IntVector2.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class BuildingInstance;

struct BuildingPlacementEventData {
  Ref<BuildingInstance> Instance;
  Vector3 NewPosition;
  Vector3 GridDetectionPosition;  // under the finger
  bool IsHoveringAboveGrid = false;
  bool IsValidPosition = false;
  IntVector2 GridPosition;
};

}  // namespace qorv
