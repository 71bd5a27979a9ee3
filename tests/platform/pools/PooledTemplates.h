// Provides templates for pools by id, and an asset cache that the test controls.
#pragma once

#include <map>
#include <set>

#include "engine/content/TemplateObject.h"
#include "platform/pools/GameObjectPool.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

class PooledTemplates : public AssetPort {
 public:
  // Makes this object the asset port for as long as it lives, so pools under test get their assets
  // from here.
  const Installation installed{*this};

  // Creates a template and returns its id.
  int32_t Add(const std::string& a_name) {
    const Ref<SceneObject> added = SceneObject::NewTemplate(a_name);
    auto* id = added->Add<TemplateID>();
    // The id has to be generated before it is used as a key below.
    id->Generate();
    templates[id->TID()] = added;
    return id->TID();
  }

  int GetTIDFromObject(const EngineObject&) override { return 0; }
  int FindIDByObjectName(const std::string&) override { return 0; }
  Ref<EngineObject> LoadAsset(int a_id) override {
    const auto found = templates.find(a_id);
    // An unknown id gives null, which tests use to imitate an asset that cannot be loaded.
    return found == templates.end() ? nullptr : found->second;
  }
  std::optional<std::string> LoadText(const std::string&) override { return std::nullopt; }
  bool BundlesEnabled() override { return false; }

  bool IsAssetCached(int a_id) override { return cached.contains(a_id); }
  Ref<SceneObject> CacheAsset(int a_id, int, FlushMethod) override {
    cached.insert(a_id);
    return As<SceneObject>(LoadAsset(a_id));
  }
  void AddToCache(EngineObject* a_object, FlushMethod) override {
    cached.insert(As<SceneObject>(a_object)->Get<TemplateID>()->TID());
  }
  // Loading is completed by FinishLoading.
  void CacheAssetsAsync(const std::vector<int>& a_ids, int, std::function<void()> a_completeCallback,
                        Progress a_progressCallback, int64_t, LoadPriority, FlushMethod) override {
    // Only notes the request and replaces the previous one, so a test can look at the batch before
    // completing it.
    loading = a_ids;
    m_complete = std::move(a_completeCallback);
    m_progress = std::move(a_progressCallback);
  }
  void FinishLoading() {
    // Empties loading before the callbacks run, so a callback may request the next batch without
    // disturbing this loop.
    for (const int id : std::exchange(loading, {})) {
      if (templates.contains(id)) cached.insert(id);
      // Progress is reported for unknown ids too, with a null object, while the cache stays
      // unchanged.
      m_progress(id, LoadAsset(id).Get(), 0, 0);
    }
    // Needs an earlier request: calling an empty std::function throws.
    m_complete();
  }

  std::map<int32_t, Ref<SceneObject>> templates;
  // Separate from templates, so a test can mark ids as cached without loading them.
  std::set<int32_t> cached;
  std::vector<int> loading;

 private:
  std::function<void()> m_complete;
  Progress m_progress;
};

}  // namespace qorv
