// Background loading shared by SpriteDisplayData and MeshDisplayData.
#pragma once

#include <functional>

#include "assets/AssetCacher.h"

namespace qorv {

// Calls a_callback once with the template, or with null if it cannot be loaded. The call is immediate if the template
// is cached or the id is 0.
template <class T>
void LoadDisplayDataAsync(int32_t a_tid, std::function<void(T*)> a_callback) {
  AssetCacher* cacher = AssetCacher::Instance();
  const auto give = [a_tid, a_callback](AssetCacher* a_cacher) {
    const Ref<T> data = a_cacher && a_cacher->IsAssetCached(a_tid) ? a_cacher->CacheAsset<T>(a_tid) : nullptr;
    if (a_callback) a_callback(data.Get());
  };
  if (!cacher || tid::IsNull(a_tid) || cacher->IsAssetCached(a_tid)) return give(cacher);
  cacher->CacheAssetsAsync({a_tid}, 1, [give] { give(AssetCacher::Instance()); });
}

}  // namespace qorv
