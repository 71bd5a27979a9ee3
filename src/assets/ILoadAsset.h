// An interface for loading assets by path, independently of their source.
#pragma once

#include "assets/AssetPath.h"
#include "engine/scene/EngineObject.h"

namespace qorv {

class ILoadAsset {
 public:
  virtual ~ILoadAsset() = default;
  // Returns null if there is no such asset of that class.
  virtual Ref<EngineObject> LoadAsset(const TypeInfo& a_class, const AssetPath& a_assetPath) = 0;
  template <class T>
  auto LoadAsset(const AssetPath& a_assetPath) {
    return As<T>(LoadAsset(T::StaticType(), a_assetPath));
  }
};

}  // namespace qorv
