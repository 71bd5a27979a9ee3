#include "serialization/ports/AssetPort.h"

#include "engine/scene/SceneObject.h"

namespace qorv {
namespace {

class NoAssets : public AssetPort {
 public:
  int GetTIDFromObject(const EngineObject&) override { return 0; }
  int FindIDByObjectName(const std::string&) override { return 0; }
  Ref<EngineObject> LoadAsset(int) override { return nullptr; }
  std::optional<std::string> LoadText(const std::string&) override { return std::nullopt; }
  bool BundlesEnabled() override { return false; }
};

NoAssets s_noAssets;
AssetPort* s_port = &s_noAssets;

}  // namespace

bool AssetPort::IsAssetCached(int) {
  return false;
}
Ref<SceneObject> AssetPort::CacheAsset(int, int, FlushMethod) {
  return nullptr;
}
void AssetPort::AddToCache(EngineObject*, FlushMethod) {}
void AssetPort::CacheAssetsAsync(const std::vector<int>& a_ids, int, std::function<void()> a_completeCallback,
                                 Progress a_progressCallback, int64_t, LoadPriority, FlushMethod) {
  const int count = static_cast<int>(a_ids.size());
  for (int i = 0; i < count && a_progressCallback; ++i) {
    a_progressCallback(a_ids[static_cast<size_t>(i)], nullptr, i + 1, count);
  }
  if (a_completeCallback) a_completeCallback();
}

AssetPort* AssetPort::Get() {
  return s_port;
}
void AssetPort::Install(AssetPort* a_port) {
  s_port = a_port ? a_port : &s_noAssets;
}

}  // namespace qorv
