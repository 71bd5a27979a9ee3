#include "engine/scene/SceneLayer.h"

#include "engine/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(SceneLayer) {
  QORV_MEMBERS(SceneLayer, Default, NotHit, UI, BuildingTiles, Creatures, TownGround, NeverDrawn, ScreenModels, Citizens,
               Deployment, Map);
}

}  // namespace qorv
