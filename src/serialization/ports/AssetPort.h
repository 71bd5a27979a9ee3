// Access to assets for code in inner folders. The list formats store references to assets as "TID:" and a template id,
// and pools load and cache their templates here. Implemented by AssetFactory and AssetCacher; without them, no asset is
// found or cached.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class EngineObject;
class SceneObject;
enum class LoadPriority;

// What happens to a cached asset when it expires.
enum class FlushMethod { Remove, Destroy, Unload, NeverFlush };

class AssetPort : public PortOf<AssetPort> {
 public:
  virtual ~AssetPort() = default;

  // Returns the template id of the object or of its scene object, or 0 if there is none.
  virtual int GetTIDFromObject(const EngineObject& /*a_object*/) { return 0; }
  // Returns the id for a name in the asset manifest, or 0 if there is none.
  virtual int FindIDByObjectName(const std::string& /*a_name*/) { return 0; }
  virtual Ref<EngineObject> LoadAsset(int a_id);
  // Returns the content of a text asset, given by path or "TID:" reference.
  virtual std::optional<std::string> LoadText(const std::string& /*a_asset*/) { return std::nullopt; }
  virtual bool BundlesEnabled() { return false; }

  // --- Cache ---
  // a_ttl is the number of AssetCacher::ClearCache calls after which an asset is removed.
  virtual bool IsAssetCached(int a_id);
  // Returns the template with that id, and loads it if necessary. Returns null if it cannot be loaded.
  virtual Ref<SceneObject> CacheAsset(int a_id, int a_ttl, FlushMethod a_flushMethod);
  virtual void AddToCache(EngineObject* a_object, FlushMethod a_flushMethod);
  // Loads assets over several frames, for up to a_maxThreadTime milliseconds per frame. Calls a_progressCallback once
  // for each id, with null if loading failed, and a_completeCallback once at the end.
  using Progress = std::function<void(int a_id, EngineObject* a_object, int a_index, int a_totalCount)>;
  virtual void CacheAssetsAsync(const std::vector<int>& a_ids, int a_ttl, std::function<void()> a_completeCallback,
                                Progress a_progressCallback, int64_t a_maxThreadTime, LoadPriority a_threadPriority,
                                FlushMethod a_flushMethod);
};

}  // namespace qorv
