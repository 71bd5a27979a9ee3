#include "serialization/ports/AssetPort.h"

#include "engine/scene/SceneObject.h"

namespace qorv {
Ref<EngineObject> AssetPort::LoadAsset(int) {
  return nullptr;
}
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

}  // namespace qorv
