// Objects that views take from pools, or have made.
#pragma once

#include "engine/content/TemplateObject.h"
#include "platform/pools/GameObjectPool.h"

namespace qorv {

// To its pool, or away when it has none; then it is forgotten.
inline void GiveBack(Ref<SceneObject>& a_object) {
  const Ref<SceneObject> object = std::exchange(a_object, nullptr);
  if (!object) return;
  if (GameObjectPool::GetPool(TemplateID::IdOf(object->Get<TemplateID>()))) {
    GameObjectPool::ReleaseToPool(object.Get());
  } else {
    Destroy(object);
  }
}

}  // namespace qorv
