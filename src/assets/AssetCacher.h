// Keeps loaded templates between uses, and loads whole lists ahead of time without holding up the frame. The life of an
// entry is counted in sweeps (ClearCache), which the client makes at its big transitions: an entry of time 1 stays
// until the next one. Main thread only.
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
  Ref<EngineObject> m_object;  // in place of a component the scene object that it is on
};

class AssetCacher : public MonoSingleton<AssetCacher> {
  QORV_TYPE(AssetCacher, MonoSingleton<AssetCacher>)
 public:
  using CancelDelegate = std::function<bool()>;
  using Progress = AssetPort::Progress;

  AssetCacher() = default;
  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnCreateInstance() override;

  // The asset of the id, loaded now when it is not there, with its time set anew. NeverFlush stays with an entry.
  template <class T>
  auto CacheAsset(int32_t a_tid, int32_t a_ttl = 1, FlushMethod a_flushMethod = FlushMethod::Remove) {
    return As<T>(CacheAsset(T::StaticType(), a_tid, a_ttl, a_flushMethod));
  }
  Ref<EngineObject> CacheAsset(const TypeInfo& a_class, int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod);
  Ref<SceneObject> CacheAsset(int32_t a_tid, int32_t a_ttl = 1, FlushMethod a_flushMethod = FlushMethod::Remove) {
    return CacheAsset<SceneObject>(a_tid, a_ttl, a_flushMethod);
  }
  // The id as a text, also with "TID:" in front.
  Ref<SceneObject> CacheAsset(std::string_view a_tid, int32_t a_ttl = 1,
                              FlushMethod a_flushMethod = FlushMethod::Remove);
  void CacheAssets(const std::vector<int32_t>& a_tidList, int32_t a_ttl, FlushMethod a_flushMethod);
  // Of the cached template itself, not of a copy.
  template <class T>
  T* CacheComponent(int32_t a_id) {
    const Ref<SceneObject> object = CacheAsset(a_id);
    return object ? object->Get<T>() : nullptr;
  }

  // New copies of cached templates. A parent of none gives none.
  SceneObject* InstantiateSceneObject(int32_t a_tid);
  SceneObject* InstantiateSceneObject(int32_t a_tid, SceneObject* a_parent);
  template <class T>
  T* InstantiateComponent(int32_t a_id) {
    return Take<T>(InstantiateSceneObject(a_id));
  }
  template <class T>
  T* InstantiateComponent(int32_t a_id, SceneObject* a_parent) {
    return Take<T>(InstantiateSceneObject(a_id, a_parent));
  }

  bool IsAssetCached(int32_t a_tid) const { return m_assetCache.contains(a_tid); }
  bool IsAssetCached(std::string_view a_tid) const;
  // Under the id that the object carries itself; 0 when it has none.
  void AddToCache(EngineObject* a_obj, FlushMethod a_flushMethod = FlushMethod::Remove);
  void ReduceCachedItemTTL(int32_t a_tid, int32_t a_reduceTTL = 1);
  // A sweep.
  void ClearCache(bool a_doGC = true);

  // Routines for the caller to run.
  Routine CacheAssetAsync(int32_t a_tid, int32_t a_ttl = 1, LoadDelegate a_delegate = nullptr,
                          FlushMethod a_flushMethod = FlushMethod::Remove);
  Routine CacheAssetAsync(std::string_view a_tid, int32_t a_ttl = 1, LoadDelegate a_delegate = nullptr,
                          FlushMethod a_flushMethod = FlushMethod::Remove);
  // A whole list, for so many milliseconds in each frame. Tells of each id once, then that all are through. Once
  // a_cancelDelegate says true no further id is taken.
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

  // The entry's object, with the time and method that the batch asks for; none without one.
  EngineObject* Renew(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod);
  void Store(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod, EngineObject* a_object);
  template <class T>
  static T* Take(SceneObject* a_copy) {
    T* component = a_copy ? a_copy->Get<T>() : nullptr;
    if (!component) DestroyNow(a_copy);
    return component;
  }

  std::map<int32_t, AssetCacherInfo> m_assetCache;
};

}  // namespace qorv
