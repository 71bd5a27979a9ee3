/*
 * Forwards the calls of AssetPort to AssetFactory and AssetCacher. Both are looked up anew on each
 * call that needs an instance and no pointer is kept. If there is none, the call does nothing or
 * returns a neutral value such as 0, false or null, so callers must accept these results during
 * shutdown.
 */
#include "assets/InstalledAssets.h"

#include "assets/AssetCacher.h"
#include "assets/AssetFactory.h"
#include "engine/content/Asset.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {
namespace {

// AssetFactory::Instance and AssetCacher::Instance return null while the program quits.
class InstalledAssets final : public AssetPort {
 public:
  // Needs no check for null because the function is static and works without an instance.
  int GetTIDFromObject(const EngineObject& a_object) override { return AssetFactory::GetTIDFromObject(&a_object); }
  int FindIDByObjectName(const std::string& a_name) override {
    AssetFactory* factory = AssetFactory::Instance();
    return factory ? factory->FindIDByObjectName(a_name) : 0;
  }
  Ref<EngineObject> LoadAsset(int a_id) override {
    AssetFactory* factory = AssetFactory::Instance();
    return factory ? factory->LoadAsset<EngineObject>(a_id) : nullptr;
  }
  std::optional<std::string> LoadText(const std::string& a_asset) override {
    AssetFactory* factory = AssetFactory::Instance();
    const Ref<TextResource> text = factory ? factory->LoadAsset<TextResource>(std::string_view(a_asset)) : nullptr;
    // Keeps a missing asset apart from an empty one: the first gives nullopt, the second an empty
    // string. The text is copied, so the result does not depend on the resource staying loaded.
    return text ? std::optional(std::string(text->Text())) : std::nullopt;
  }
  bool BundlesEnabled() override {
    AssetFactory* factory = AssetFactory::Instance();
    return factory && factory->BundlesEnabled();
  }

  bool IsAssetCached(int a_id) override {
    AssetCacher* cacher = AssetCacher::Instance();
    return cacher && cacher->IsAssetCached(a_id);
  }
  Ref<SceneObject> CacheAsset(int a_id, int a_ttl, FlushMethod a_flushMethod) override {
    AssetCacher* cacher = AssetCacher::Instance();
    return cacher ? cacher->CacheAsset(a_id, a_ttl, a_flushMethod) : nullptr;
  }
  void AddToCache(EngineObject* a_object, FlushMethod a_flushMethod) override {
    if (AssetCacher* cacher = AssetCacher::Instance()) cacher->AddToCache(a_object, a_flushMethod);
  }
  void CacheAssetsAsync(const std::vector<int>& a_ids, int a_ttl, std::function<void()> a_completeCallback,
                        Progress a_progressCallback, int64_t a_maxThreadTime, LoadPriority a_threadPriority,
                        FlushMethod a_flushMethod) override {
    AssetCacher* cacher = AssetCacher::Instance();
    // The completion callback is not called in this case, so nothing may depend on it while the
    // program quits.
    if (!cacher) return;
    cacher->CacheAssetsAsync(a_ids, a_ttl, std::move(a_completeCallback), nullptr, std::move(a_progressCallback),
                             a_maxThreadTime, a_threadPriority, a_flushMethod);
  }
};

}  // namespace

void InstallAssets() {
  // Local statics are created once, so further calls have no effect. They are destroyed in reverse
  // order, which ends the installation before the object it refers to; keep this order.
  static InstalledAssets s_assets;
  static const AssetPort::Installation s_installed(s_assets);
}

}  // namespace qorv
