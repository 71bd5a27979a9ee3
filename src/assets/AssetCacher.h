// Keeps loaded templates in memory between uses, and loads lists of them in advance without delaying frames. The
// lifetime of an entry (ttl) is the number of ClearCache calls after which it is removed. The client calls ClearCache
// at major transitions. Main thread only.
#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <vector>

#include "assets/AssetFactory.h"
#include "engine/content/Content.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

struct AssetCacherInfo {
  int32_t m_tid = 0;
  int32_t m_ttl = 0;
  FlushMethod m_flushMethod = FlushMethod::Remove;
  Ref<EngineObject> m_object;  // the loaded asset; for a component, its scene object
};

class AssetCacher : public MonoSingleton<AssetCacher> {
  QORV_TYPE(AssetCacher, MonoSingleton<AssetCacher>)
 public:
  using CancelDelegate = std::function<bool()>;
  using Progress = AssetPort::Progress;

  AssetCacher() = default;
  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;

  // Returns the asset with that id. Loads it if it is not cached, and resets its lifetime. NeverFlush remains in effect
  // for an entry once it was set.
  template <class T>
  auto CacheAsset(int32_t a_tid, int32_t a_ttl = 1, FlushMethod a_flushMethod = FlushMethod::Remove) {
    return As<T>(CacheAsset(T::StaticType(), a_tid, a_ttl, a_flushMethod));
  }
  Ref<EngineObject> CacheAsset(const TypeInfo& a_class, int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod);
  Ref<SceneObject> CacheAsset(int32_t a_tid, int32_t a_ttl = 1, FlushMethod a_flushMethod = FlushMethod::Remove) {
    return CacheAsset<SceneObject>(a_tid, a_ttl, a_flushMethod);
  }
  // Accepts the id as text, with or without the prefix "TID:".
  Ref<SceneObject> CacheAsset(std::string_view a_tid, int32_t a_ttl = 1,
                              FlushMethod a_flushMethod = FlushMethod::Remove);
  void CacheAssets(const std::vector<int32_t>& a_tidList, int32_t a_ttl, FlushMethod a_flushMethod);
  // Returns the component of the cached template itself, not of a copy.
  template <class T>
  T* CacheComponent(int32_t a_id) {
    const Ref<SceneObject> object = CacheAsset(a_id);
    return object ? object->Get<T>() : nullptr;
  }

  // Create new copies of cached templates. Return null if a_parent is null.
  SceneObject* InstantiateSceneObject(int32_t a_tid);
  SceneObject* InstantiateSceneObject(int32_t a_tid, SceneObject* a_parent);
  template <class T>
  T* InstantiateComponent(int32_t a_id) {
    return ComponentOrDestroy<T>(InstantiateSceneObject(a_id));
  }
  template <class T>
  T* InstantiateComponent(int32_t a_id, SceneObject* a_parent) {
    return ComponentOrDestroy<T>(InstantiateSceneObject(a_id, a_parent));
  }

  bool IsAssetCached(int32_t a_tid) const { return m_assetCache.contains(a_tid); }
  bool IsAssetCached(std::string_view a_tid) const;
  // Uses the id that the object itself contains, or 0 for components and for objects without an id.
  void AddToCache(EngineObject* a_obj, FlushMethod a_flushMethod = FlushMethod::Remove);
  void ReduceCachedItemTTL(int32_t a_tid, int32_t a_reduceTTL = 1);
  // Reduces the lifetime of all entries by one, and removes those that have expired, except those with NeverFlush.
  void ClearCache(bool a_doGC = true);

  // These routines must be started by the caller.
  Routine CacheAssetAsync(int32_t a_tid, int32_t a_ttl = 1, LoadDelegate a_delegate = nullptr,
                          FlushMethod a_flushMethod = FlushMethod::Remove);
  Routine CacheAssetAsync(std::string_view a_tid, int32_t a_ttl = 1, LoadDelegate a_delegate = nullptr,
                          FlushMethod a_flushMethod = FlushMethod::Remove);
  // Loads a list of assets, using at most a_maxThreadTime milliseconds per frame. a_progressCallback is called once per
  // id, and a_completeCallback once at the end. After a_cancelDelegate has returned true, no further ids are loaded or
  // reported.
  void CacheAssetsAsync(std::vector<int32_t> a_assets, int32_t a_ttl = 1,
                        std::function<void()> a_completeCallback = nullptr, CancelDelegate a_cancelDelegate = nullptr,
                        Progress a_progressCallback = nullptr, int64_t a_maxThreadTime = 30,
                        LoadPriority a_threadPriority = LoadPriority::Normal,
                        FlushMethod a_flushMethod = FlushMethod::Remove);

 private:
  struct Batch {
    std::vector<int32_t> assets;
    int32_t ttl;
    std::function<void()> onComplete;
    CancelDelegate isCancelled;
    Progress onProgress;
    int64_t maxThreadTime;
    LoadPriority priority;
    FlushMethod flushMethod;
  };
  Routine CacheAssetsAsyncCR(Batch a_batch);
  Routine CacheTextAsyncCR(int32_t a_tid, int32_t a_ttl, LoadDelegate a_delegate, FlushMethod a_flushMethod);

  // Returns the cached object after setting its lifetime and flush method, or null if it is not cached.
  EngineObject* Renew(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod);
  void Store(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod, EngineObject* a_object);
  template <class T>
  static T* ComponentOrDestroy(SceneObject* a_copy) {
    T* component = a_copy ? a_copy->Get<T>() : nullptr;
    if (!component) DestroyNow(a_copy);
    return component;
  }

  std::map<int32_t, AssetCacherInfo> m_assetCache;
};

}  // namespace qorv
