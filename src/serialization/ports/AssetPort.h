// What the inner code needs of the assets. Stored forms never write an asset itself but "TID:" and its template id, and
// read it by asking for that id. Pools load their templates here and have them kept for a while. The asset factory and
// the asset cache install their side; without them nothing has an id, no id has an asset and nothing is kept.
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

// What becomes of a cached asset whose time is over.
enum class FlushMethod { Remove, Destroy, Unload, NeverFlush };

class AssetPort : public PortOf<AssetPort> {
 public:
  virtual ~AssetPort() = default;

  // The id that the object carries itself or on its scene object; 0: none.
  virtual int GetTIDFromObject(const EngineObject& /*a_object*/) { return 0; }
  // The id that the asset manifest gives to a name; 0: none.
  virtual int FindIDByObjectName(const std::string& /*a_name*/) { return 0; }
  virtual Ref<EngineObject> LoadAsset(int a_id);
  // The content of the text asset of that path or "TID:" reference.
  virtual std::optional<std::string> LoadText(const std::string& /*a_asset*/) { return std::nullopt; }
  virtual bool BundlesEnabled() { return false; }

  // The cache. a_ttl counts the times that it is swept.
  virtual bool IsAssetCached(int a_id);
  // The template of the id, loaded now when it is not there; none when it cannot be.
  virtual Ref<SceneObject> CacheAsset(int a_id, int a_ttl, FlushMethod a_flushMethod);
  virtual void AddToCache(EngineObject* a_object, FlushMethod a_flushMethod);
  // Loads over several frames, in each for so many milliseconds. Tells of each id with what was loaded, or none, its
  // number and that of all, and then once that all are through.
  using Progress = std::function<void(int a_id, EngineObject* a_object, int a_index, int a_totalCount)>;
  virtual void CacheAssetsAsync(const std::vector<int>& a_ids, int a_ttl, std::function<void()> a_completeCallback,
                                Progress a_progressCallback, int64_t a_maxThreadTime, LoadPriority a_threadPriority,
                                FlushMethod a_flushMethod);

  static AssetPort& None();
};

}  // namespace qorv
