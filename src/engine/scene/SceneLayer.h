// The numbers of the layers that have names. Cameras and rays choose what they see by layers.
#pragma once

#include "foundation/Object.h"

namespace qorv {

enum class SceneLayer : int {
  Default = 0,
  NotHit = 2,  // what rays normally pass through
  UI = 5,
  BuildingTiles = 8,
  Creatures = 9,
  TownGround = 11,
  NeverDrawn = 12,
  ScreenModels = 13,
  Citizens = 14,
  Deployment = 15,
  Map = 16,
};
QORV_ENUM(SceneLayer)

}  // namespace qorv
