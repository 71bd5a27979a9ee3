#include "assets/AssetCacher.h"

#include <algorithm>

#include "assets/InstalledAssets.h"
#include "engine/content/TemplateObject.h"
#include "engine/routines/Operation.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/Stopwatch.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(AssetCacher) {}

namespace {

// Returns 0 if the text is not a valid id.
int32_t ParseId(std::string_view a_text) {
  constexpr std::string_view c_prefix = "TID:";
  if (a_text.starts_with(c_prefix)) a_text.remove_prefix(c_prefix.size());
  int32_t id = 0;
  TryParse(a_text, id);
  return id;
}

void ReleaseAsset(const AssetCacherInfo& a_info) {
  if (a_info.m_flushMethod == FlushMethod::Remove || !a_info.m_object) return;
  const Ref<SceneObject> object = As<SceneObject>(a_info.m_object);
  if (a_info.m_flushMethod == FlushMethod::Destroy && object && !object->IsTemplate()) {
    Destroy(object);
  } else {
    Content::Unload(a_info.m_object.Get());
  }
}

}  // namespace

void AssetCacher::OnCreateInstance() {
  InstallAssets();
}

Ref<EngineObject> AssetCacher::CacheAsset(const TypeInfo& a_class, int32_t a_tid, int32_t a_ttl,
                                          FlushMethod a_flushMethod) {
  if (tid::IsNull(a_tid)) return nullptr;
  auto entry = m_assetCache.find(a_tid);
  if (entry == m_assetCache.end() || !entry->second.m_object) {
    AssetFactory* factory = AssetFactory::Instance();
    const Ref<EngineObject> loaded = factory ? factory->LoadAsset(a_class, a_tid) : nullptr;
    if (!loaded) return nullptr;
    Store(a_tid, a_ttl, a_flushMethod, loaded.Get());
    entry = m_assetCache.find(a_tid);
  } else if (a_flushMethod == FlushMethod::NeverFlush) {
    entry->second.m_flushMethod = a_flushMethod;
  }
  entry->second.m_ttl = a_ttl;
  return AssetFactory::ConvertToType(entry->second.m_object, a_class);
}

Ref<SceneObject> AssetCacher::CacheAsset(std::string_view a_tid, int32_t a_ttl, FlushMethod a_flushMethod) {
  return CacheAsset(ParseId(a_tid), a_ttl, a_flushMethod);
}

void AssetCacher::CacheAssets(const std::vector<int32_t>& a_tidList, int32_t a_ttl, FlushMethod a_flushMethod) {
  for (const int32_t id : a_tidList) CacheAsset(id, a_ttl, a_flushMethod);
}

SceneObject* AssetCacher::InstantiateSceneObject(int32_t a_tid) {
  const Ref<SceneObject> source = CacheAsset(a_tid);
  return source ? SceneObject::Clone(*source) : nullptr;
}

SceneObject* AssetCacher::InstantiateSceneObject(int32_t a_tid, SceneObject* a_parent) {
  if (!a_parent || a_parent->Destroyed()) return nullptr;
  const Ref<SceneObject> source = CacheAsset(a_tid);
  return source ? SceneObject::Clone(*source, a_parent) : nullptr;
}

bool AssetCacher::IsAssetCached(std::string_view a_tid) const {
  const int32_t id = ParseId(a_tid);
  return id != 0 && IsAssetCached(id);
}

void AssetCacher::Store(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod, EngineObject* a_object) {
  auto* component = As<Component>(a_object);
  m_assetCache[a_tid] = {a_tid, a_ttl, a_flushMethod, component ? &component->Owner() : a_object};
}

void AssetCacher::AddToCache(EngineObject* a_obj, FlushMethod a_flushMethod) {
  if (!a_obj || a_obj->Destroyed()) return;
  Store(As<Component>(a_obj) ? 0 : AssetFactory::GetTIDFromObject(a_obj), 1, a_flushMethod, a_obj);
}

void AssetCacher::ReduceCachedItemTTL(int32_t a_tid, int32_t a_reduceTTL) {
  const auto entry = m_assetCache.find(a_tid);
  if (tid::IsNull(a_tid) || entry == m_assetCache.end()) return;
  entry->second.m_ttl -= a_reduceTTL;
  if (entry->second.m_ttl > 0 || entry->second.m_flushMethod == FlushMethod::NeverFlush) return;
  // Remove the entry first, since destroying the object may call this class again.
  ReleaseAsset(m_assetCache.extract(entry).mapped());
}

void AssetCacher::ClearCache(bool a_doGC) {
  std::vector<AssetCacherInfo> flushed;
  for (auto entry = m_assetCache.begin(); entry != m_assetCache.end();) {
    AssetCacherInfo& info = entry->second;
    if (--info.m_ttl > 0 || info.m_flushMethod == FlushMethod::NeverFlush) {
      ++entry;
    } else {
      flushed.push_back(std::move(info));
      entry = m_assetCache.erase(entry);
    }
  }
  for (const FlushMethod method : {FlushMethod::Destroy, FlushMethod::Unload}) {
    for (const AssetCacherInfo& info : flushed) {
      if (info.m_flushMethod == method) ReleaseAsset(info);
    }
  }
  if (a_doGC) Content::UnloadUnused();
}

// --- Asynchronous loading ---

Routine AssetCacher::CacheAssetAsync(std::string_view a_tid, int32_t a_ttl, LoadDelegate a_delegate,
                                     FlushMethod a_flushMethod) {
  return CacheTextAsyncCR(ParseId(a_tid), a_ttl, std::move(a_delegate), a_flushMethod);
}

Routine AssetCacher::CacheTextAsyncCR(int32_t a_tid, int32_t a_ttl, LoadDelegate a_delegate,
                                      FlushMethod a_flushMethod) {
  if (tid::IsNull(a_tid)) co_return;
  const RoutineHandle load = Start(CacheAssetAsync(a_tid, a_ttl, std::move(a_delegate), a_flushMethod));
  co_await Done(load);
}

Routine AssetCacher::CacheAssetAsync(int32_t a_tid, int32_t a_ttl, LoadDelegate a_delegate, FlushMethod a_flushMethod) {
  const auto answer = [&](EngineObject* a_object) {
    if (a_delegate) a_delegate(a_object);
  };
  const auto entry = m_assetCache.find(a_tid);
  if (!tid::IsNull(a_tid) && entry != m_assetCache.end()) {
    answer(Ref<EngineObject>(entry->second.m_object).Get());
    co_return;
  }
  AssetFactory* factory = AssetFactory::Instance();
  AssetPath path = factory && !tid::IsNull(a_tid) ? factory->FindAssetPath(a_tid) : AssetPath();
  if (path.IsEmpty()) {
    answer(nullptr);
    co_return;
  }
  LoadDelegate onLoaded = [self = Ref<AssetCacher>(this)](EngineObject* a_object) {
    if (self) self->AddToCache(a_object);
  };
  const RoutineHandle load =
      Runnable::Run(factory->AsyncLoadAsset<EngineObject>(std::move(path), std::move(onLoaded)), "AsyncLoadAsset");
  co_await Done(load);
  answer(Renew(a_tid, a_ttl, a_flushMethod));
}

EngineObject* AssetCacher::Renew(int32_t a_tid, int32_t a_ttl, FlushMethod a_flushMethod) {
  const auto entry = m_assetCache.find(a_tid);
  if (entry == m_assetCache.end() || !entry->second.m_object) return nullptr;
  entry->second.m_ttl = a_ttl;
  entry->second.m_flushMethod = a_flushMethod;
  return entry->second.m_object.Get();
}

void AssetCacher::CacheAssetsAsync(std::vector<int32_t> a_assets, int32_t a_ttl,
                                   std::function<void()> a_completeCallback, CancelDelegate a_cancelDelegate,
                                   Progress a_progressCallback, int64_t a_maxThreadTime, LoadPriority a_threadPriority,
                                   FlushMethod a_flushMethod) {
  if (a_assets.empty()) {
    if (a_completeCallback) a_completeCallback();
    return;
  }
  Batch batch{std::move(a_assets),
              a_ttl,
              std::move(a_completeCallback),
              std::move(a_cancelDelegate),
              std::move(a_progressCallback),
              a_maxThreadTime,
              a_threadPriority,
              a_flushMethod};
  Start(CacheAssetsAsyncCR(std::move(batch)));
}

namespace {

struct PriorityScope {
  explicit PriorityScope(LoadPriority a_priority) { Content::SetPriority(a_priority); }
  ~PriorityScope() { Content::SetPriority(before); }
  PriorityScope(const PriorityScope&) = delete;
  PriorityScope& operator=(const PriorityScope&) = delete;
  const LoadPriority before = Content::Priority();
};

struct StartedLoad {
  int32_t id;
  AssetPath path;
  Ref<Operation> operation;
};

struct ActiveLoad {
  int32_t id;
  Stepper steps;
};

}  // namespace

Routine AssetCacher::CacheAssetsAsyncCR(Batch a_batch) {
  co_await NextFrame();
  const PriorityScope priority(a_batch.priority);
  Stopwatch time = Stopwatch::Started();
  std::vector<StartedLoad> started;  // loads that the engine is still processing
  std::vector<ActiveLoad> active;    // oldest first
  int handled = 0;
  const int total = static_cast<int>(a_batch.assets.size());
  const auto report = [&](int32_t a_id, const Ref<EngineObject>& a_object) {
    ++handled;
    if (a_batch.onProgress) a_batch.onProgress(a_id, a_object.Get(), handled, total);
  };

  AssetFactory* factory = AssetFactory::Instance();
  for (const int32_t id : a_batch.assets) {
    if (a_batch.isCancelled && a_batch.isCancelled()) break;
    if (tid::IsNull(id) || std::ranges::find(active, id, &ActiveLoad::id) != active.end()) {
      report(id, nullptr);
      continue;
    }
    const auto entry = m_assetCache.find(id);
    if (entry != m_assetCache.end()) {
      entry->second.m_ttl = a_batch.ttl;
      report(id, entry->second.m_object);
      continue;
    }
    const AssetPath path = factory ? factory->FindAssetPath(id) : AssetPath();
    if (path.IsEmpty()) {
      report(id, nullptr);
      continue;
    }
    AsyncLoadDelegate onLoaded = [this, id, &started](const AssetPath& a_path, const Ref<Operation>& a_operation,
                                                      EngineObject* a_object) {
      if (a_object) AddToCache(a_object);
      if (!a_object && a_operation) started.push_back({id, a_path, a_operation});
    };
    Routine load = factory->AsyncLoadAssetNoAssetDereference(EngineObject::StaticType(), path, std::move(onLoaded));
    active.push_back({id, Stepper(std::move(load))});
  }

  // Steps the routines directly, without waiting for what they await, because this only starts the loads in the engine.
  // Each one is stepped at most once per frame.
  size_t next = 0, left = active.size();
  while (!active.empty()) {
    if (left == 0 || time.Milliseconds() > static_cast<double>(a_batch.maxThreadTime)) {
      co_await NextFrame();
      time.Restart();
      left = active.size();
    }
    if (next >= active.size()) next = 0;
    --left;
    if (active[next].steps.Step()) {
      ++next;
      continue;
    }
    const int32_t id = active[next].id;
    active.erase(active.begin() + static_cast<ptrdiff_t>(next));
    if (std::ranges::find(started, id, &StartedLoad::id) == started.end()) {
      report(id, Renew(id, a_batch.ttl, a_batch.flushMethod));
    }
  }

  for (const StartedLoad& load : started) {
    if (!load.operation->Done()) co_await Done(load.operation);
  }
  for (const StartedLoad& load : started) {
    const Ref<EngineObject> object =
        factory->DereferenceObjectFromAsyncLoad(EngineObject::StaticType(), load.path, load.operation);
    AddToCache(object.Get());
    report(load.id, Renew(load.id, a_batch.ttl, a_batch.flushMethod));
  }
  if (a_batch.onComplete) a_batch.onComplete();
}

}  // namespace qorv
