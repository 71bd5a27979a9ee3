// Loads assets by their path, for code that should not know where they come from.
#pragma once

#include "assets/AssetPath.h"
#include "engine/scene/EngineObject.h"

namespace qorv {

class ILoadAsset {
 public:
  virtual ~ILoadAsset() = default;
  // None when there is no such asset of the class.
  virtual Ref<EngineObject> LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath) = 0;
  template <class T>
  auto LoadAsset(const AssetPath& a_assetPath) {
    return As<T>(LoadAsset(T::StaticType(), a_assetPath));
  }
};

}  // namespace qorv
