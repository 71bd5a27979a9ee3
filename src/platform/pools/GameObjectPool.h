// Pools of scene objects that are created and destroyed often, such as units, effects, markers and list entries. There
// is one pool per template. A copy finds its pool by its TemplateID component.
//
//   SceneObject* marker = GameObjectPool::GetFromPool(c_markerTID);   // inactive, at the root of the scene
//   marker->SetPosition(place);
//   marker->SetActive(true);
//   ...
//   GameObjectPool::ReleaseToPool(marker);
//
// Idle copies survive a change of the scene; copies in use are destroyed with their scene. Pools without copies in use
// are unloaded 300 s after the first of them became idle. Main thread only.
#pragma once

#include <functional>
#include <unordered_map>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace qorv {

class LogSubSystem;
class Routine;

class GameObjectPool final : public Object {
  QORV_TYPE(GameObjectPool, Object)
 public:
  static constexpr float UNLOAD_AFTER_SECS = 300.0f;
  static LogSubSystem& SubSys;

  // Idle copies are placed below a_defaultParent, which is deactivated.
  GameObjectPool(Ref<SceneObject> a_prefab, SceneObject* a_defaultParent);

  SceneObject* Get();  // null if the template was destroyed
  // Does nothing if the object is already idle or is not from this pool.
  void Release(SceneObject* a_object);
  void Prefill(int32_t a_count);  // until the pool has a_count copies, including those in use
  void Clear();                   // also destroys the copies in use

  SceneObject* Prefab() const { return m_prefab.Get(); }
  SceneObject* DefaultParent() const { return m_defaultParent.Get(); }
  int32_t CountAll() const { return static_cast<int32_t>(m_instances.size()); }
  int32_t CountInactive() const { return static_cast<int32_t>(m_stack.size()); }
  // Includes copies that were destroyed outside the pool.
  int32_t CountActive() const { return CountAll() - CountInactive(); }
  const std::vector<Ref<SceneObject>>& Instances() const { return m_instances; }

  // Finds the pool by template id, and creates it at its first use. Returns null for id 0, and if the template cannot
  // be loaded.
  static GameObjectPool* GetOrCreatePool(int32_t a_tid);
  static GameObjectPool* GetPool(int32_t a_tid);  // null if the pool does not exist
  static SceneObject* GetPrefabForPool(int32_t a_tid);
  static SceneObject* GetFromPool(int32_t a_tid);
  static void ReleaseToPool(SceneObject* a_object);
  static void ReleaseToPool(Component* a_component);
  static void PrefillPool(int32_t a_tid, int32_t a_count);
  // Return the component of type T.
  template <class T>
  static T* GetPrefabForPool(int32_t a_tid) {
    const SceneObject* prefab = GetPrefabForPool(a_tid);
    return prefab ? prefab->Get<T>() : nullptr;
  }
  template <class T>
  static T* GetFromPool(int32_t a_tid) {
    SceneObject* object = GetFromPool(a_tid);
    T* component = object ? object->Get<T>() : nullptr;
    if (!component) ReleaseToPool(object);  // the caller gets null and could not release it
    return component;
  }

  // If a_unloadAssets is true, unused assets are unloaded as well, as soon as no other pool is waiting to be unloaded.
  static void UnloadPool(int32_t a_tid, bool a_unloadAssets);            // also destroys the copies in use
  static void UnloadEmptyPools(bool a_printError, bool a_unloadAssets);  // pools without copies in use
  static void ClearAll();                                                // does not call OnPoolUnloaded

  static SceneObject* PoolItemsParent();

  using AssetLoaderMethod = std::function<Ref<SceneObject>(int32_t a_tid)>;
  static AssetLoaderMethod OnLoadAsset;  // if set, loads the templates instead of AssetPort
  static std::function<void(int32_t a_tid)> OnPoolUnloaded;

 private:
  static Routine DelayUnloadPool();
  static Routine UnloadUnusedAssetsCR();

  SceneObject* IdleParent();  // the default parent, or PoolItemsParent() if it was destroyed
  SceneObject* MakeCopy();
  void StoreIdle(SceneObject& a_object);
  bool IsInstanceInUse(const SceneObject* a_object) const;  // true for a copy of this pool that is in use

  Ref<SceneObject> m_prefab;
  Ref<SceneObject> m_defaultParent;
  std::vector<Ref<SceneObject>> m_instances;              // in the order of creation
  std::vector<Ref<SceneObject>> m_stack;                  // idle copies; taken from the end
  std::unordered_map<const SceneObject*, bool> m_isIdle;  // for each copy, whether it is idle
};

}  // namespace qorv
