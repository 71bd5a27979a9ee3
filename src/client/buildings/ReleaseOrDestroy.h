// Releases objects that may come from an object pool.
#pragma once

#include "engine/content/TemplateObject.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {

// Returns the object to its pool, or destroys it if it has none. Sets a_object to null.
inline void ReleaseOrDestroy(Ref<SceneObject>& a_object) {
  const Ref<SceneObject> object = std::exchange(a_object, nullptr);
  if (!object) return;
  if (GameObjectPool::GetPool(TemplateID::IdOf(object->Get<TemplateID>()))) {
    GameObjectPool::ReleaseToPool(object.Get());
  } else {
    Destroy(object);
  }
}

}  // namespace qorv
