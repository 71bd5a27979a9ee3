#include "client/combat/UnitViews.h"

#include "client/combat/UnitOffsetSettings.h"
#include "client/combat/UnitRenderBehavior.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {

InterfaceRef<UnitView> UnitViews::AcquireView(int32_t a_basePrefabTID) {
  return GameObjectPool::GetFromPool<UnitRenderBehavior>(a_basePrefabTID);
}

void UnitViews::ReleaseView(UnitView& a_view) {
  auto* view = dynamic_cast<UnitRenderBehavior*>(&a_view);
  if (view) view->OnRemovedFromWorld();
}

}  // namespace qorv
