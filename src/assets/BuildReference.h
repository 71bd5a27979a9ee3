// Describes the contents of a build of the client and of its content bundles. Neither the game nor the tools of this
// project use these classes.
#pragma once

#include <string>
#include <vector>

#include "assets/AssetPath.h"
#include "engine/scene/Component.h"
#include "foundation/ids/GUID.h"

namespace qorv {

class DataAsset;

enum class PatcherBuildLevel : int32_t { Full = 0, Large = 50, Medium = 100, Small = 150, Minimal = 200 };
QORV_ENUM(PatcherBuildLevel)

// The contents of a content bundle.
class BundleIncludeData : public Object {
  QORV_TYPE(BundleIncludeData, Object)
 public:
  struct SearchPath {
    QORV_STRUCT(SearchPath)
    std::string m_path;
    bool m_recursive = false;
  };

  BundleIncludeData();
  ~BundleIncludeData() override;
  int CompareTo(const BundleIncludeData& a_other) const;  // by name

  std::string m_name;
  std::vector<std::string> m_scenes;
  std::vector<Ref<SceneObject>> m_objects;
  std::vector<Ref<DataAsset>> m_assets;
  std::vector<std::string> m_files;
  std::vector<SearchPath> m_paths;
  std::vector<std::string> m_unlockCodes{"UnlMainGame"};
  std::vector<std::string> m_requiredBundles;
  PatcherBuildLevel m_buildLevel = PatcherBuildLevel::Minimal;
  bool m_includeInPlayer = false;
  bool m_uncompressed = false;
};

// The contents of a downloadable package.
class BuildDLCConfiguration : public Object {
  QORV_TYPE(BuildDLCConfiguration, Object)
 public:
  BuildDLCConfiguration();
  ~BuildDLCConfiguration() override;
  std::string ToString() const override;

  GUID Id;
  std::string Name;
  std::string Description;
  std::vector<std::string> UnlockCodes;
  std::vector<int32_t> TemplatesToExclude;
  bool IncludeInPlayer = false;
  bool Uncompressed = false;
  bool AlwaysDownload = false;
  bool AlwaysLoaded = false;
  PatcherBuildLevel BuildLevel = PatcherBuildLevel::Minimal;
  std::vector<std::string> RequiredDLCs;
  std::vector<AssetPath> Scenes;
  std::vector<Ref<SceneObject>> Objects;
  std::vector<Ref<DataAsset>> Assets;
  std::vector<AssetPath> Paths;
};

// A component of the object "AssetsToIncludeInBuilds".
class BuildReference : public Component {
  QORV_TYPE(BuildReference, Component)
 public:
  BuildReference() = default;
  std::vector<std::string> m_playerScenes;
  std::vector<Ref<BundleIncludeData>> m_bundleBuildData;
};

}  // namespace qorv
