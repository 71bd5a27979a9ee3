#include "client/world/MapMarker.h"

#include "client/NotBuilt.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(MapMarker) {
  type.Add("ChatNode", &Self::ChatNode);
  type.Add("m_blipEffectTID", &Self::m_blipEffectTID);
  type.Add("m_fogEffect", &Self::m_fogEffect);
}

MapMarker::MapMarker() = default;
MapMarker::~MapMarker() = default;

void MapMarker::ChangeState(Ref<MapPOIData> /*a_data*/, bool /*a_waitForUnlock*/) {
  NotBuilt("MapMarker::ChangeState");
}
void MapMarker::ShowBlipEffect() {
  NotBuilt("MapMarker::ShowBlipEffect");
}
Routine MapMarker::FadeOutBlip(float /*a_seconds*/) {
  NotBuilt("MapMarker::FadeOutBlip");
}
Routine MapMarker::Unlock() {
  NotBuilt("MapMarker::Unlock");
}
void MapMarker::OnEnabled() {
  NotBuilt("MapMarker::OnEnabled");
}

}  // namespace qorv
