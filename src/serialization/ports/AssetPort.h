// What the stored forms need of the assets: an object that is an asset is never written itself but as "TID:" and its
// template id, and read by asking for that id. The asset factory installs its side; without one nothing has an id and
// no id has an asset.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Ref.h"

namespace qorv {

class EngineObject;

class AssetPort {
 public:
  virtual ~AssetPort() = default;

  // The id that the object carries itself or on its scene object; 0: none.
  virtual int GetTIDFromObject(const EngineObject& a_object) = 0;
  // The id that the asset manifest gives to a name; 0: none.
  virtual int FindIDByObjectName(const std::string& a_name) = 0;
  virtual Ref<EngineObject> LoadAsset(int a_id) = 0;
  // The content of the text asset of that path or "TID:" reference.
  virtual std::optional<std::string> LoadText(const std::string& a_asset) = 0;
  virtual bool BundlesEnabled() = 0;

  static AssetPort* Get();                 // never none
  static void Install(AssetPort* a_port);  // none: as if there were no assets
};

}  // namespace qorv
