// Scene objects that come and go all the time (units, effects, markers, list entries) are taken from pools of copies,
// one pool for each template, and given back. A copy finds its pool again by its component TemplateID.
//
//   SceneObject* marker = GameObjectPool::GetFromPool(c_markerTID);   // inactive, at the root of the scene
//   marker->SetPosition(place);
//   marker->SetActive(true);
//   ...
//   GameObjectPool::ReleaseToPool(marker);
//
// Idle copies outlive scenes; those in use end with theirs.
// Pools in which nothing is used are unloaded 300 s after the first of them fell idle. Main thread only.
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

  // Idle copies wait below the parent, which is switched off.
  GameObjectPool(Ref<SceneObject> a_prefab, SceneObject* a_defaultParent);

  SceneObject* Get();  // none without a template
  // Nothing happens for what is idle already, or comes from elsewhere.
  void Release(SceneObject* a_object);
  void Prefill(int32_t a_count);  // up to so many copies in all
  void Clear();                   // copies in use end too

  SceneObject* Prefab() const { return m_prefab.Get(); }
  SceneObject* DefaultParent() const { return m_defaultParent.Get(); }
  int32_t CountAll() const { return static_cast<int32_t>(m_instances.size()); }
  int32_t CountInactive() const { return static_cast<int32_t>(m_stack.size()); }
  int32_t CountActive() const { return CountAll() - CountInactive(); }  // those that others destroyed count too
  const std::vector<Ref<SceneObject>>& Instances() const { return m_instances; }

  // By template id. The pool is made at its first use; none for the id 0 and for a template that cannot be loaded.
  static GameObjectPool* GetOrCreatePool(int32_t a_tid);
  static GameObjectPool* GetPool(int32_t a_tid);  // never makes one
  static SceneObject* GetPrefabForPool(int32_t a_tid);
  static SceneObject* GetFromPool(int32_t a_tid);
  static void ReleaseToPool(SceneObject* a_object);
  static void ReleaseToPool(Component* a_component);
  static void PrefillPool(int32_t a_tid, int32_t a_count);
  // The component of that class on the object.
  template <class T>
  static T* GetPrefabForPool(int32_t a_tid) {
    const SceneObject* prefab = GetPrefabForPool(a_tid);
    return prefab ? prefab->Get<T>() : nullptr;
  }
  template <class T>
  static T* GetFromPool(int32_t a_tid) {
    SceneObject* object = GetFromPool(a_tid);
    T* component = object ? object->Get<T>() : nullptr;
    if (!component) ReleaseToPool(object);  // nobody else could
    return component;
  }

  // a_unloadAssets: once nothing more waits to be unloaded, also the assets that nobody uses.
  static void UnloadPool(int32_t a_tid, bool a_unloadAssets);            // with the copies in use
  static void UnloadEmptyPools(bool a_printError, bool a_unloadAssets);  // those in which nothing is used
  static void ClearAll();                                                // tells nobody

  static SceneObject* PoolItemsParent();

  using AssetLoaderMethod = std::function<Ref<SceneObject>(int32_t a_tid)>;
  static AssetLoaderMethod OnLoadAsset;  // in place of the asset factory
  static std::function<void(int32_t a_tid)> OnPoolUnloaded;

 private:
  static Routine DelayUnloadPool();
  static Routine UnloadUnusedAssetsCR();

  SceneObject* WaitingPlace();  // the default parent; a new one when it went with its scene
  SceneObject* MakeCopy();
  void PutAside(SceneObject& a_object);
  bool IsOut(const SceneObject* a_object) const;  // a copy of this pool that is not idle

  Ref<SceneObject> m_prefab;
  Ref<SceneObject> m_defaultParent;
  std::vector<Ref<SceneObject>> m_instances;              // in the order of their making
  std::vector<Ref<SceneObject>> m_stack;                  // the idle ones, taken from the end
  std::unordered_map<const SceneObject*, bool> m_isIdle;  // for each instance
};

}  // namespace qorv
