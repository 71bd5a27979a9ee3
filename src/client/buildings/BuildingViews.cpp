/*
 * Takes the scene object of a building from the pool of its prefab, or instantiates it if there is
 * no pool, and gives it back by the same rule.
 */
#include "client/buildings/BuildingViews.h"

#include "assets/AssetCacher.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {

InterfaceRef<BuildingView> BuildingViews::AcquireView(int32_t a_prefabID) {
  GameObjectPool* pool = GameObjectPool::GetPool(a_prefabID);
  SceneObject* object = pool ? pool->Get() : AssetCacher::Get().InstantiateSceneObject(a_prefabID);
  auto* view = object ? object->Get<BuildingRenderBehavior>() : nullptr;
  if (!view) {
    Destroy(object);
    return nullptr;
  }
  object->SetActive(true);
  return view;
}

// Pass the same a_prefabID as to AcquireView, because it alone decides between the pool and
// destruction.
void BuildingViews::ReleaseView(BuildingView& a_view, int32_t a_prefabID) {
  SceneObject* object = a_view.Object();
  if (GameObjectPool* pool = GameObjectPool::GetPool(a_prefabID)) {
    pool->Release(object);
  } else {
    Destroy(object);
  }
}

}  // namespace qorv
