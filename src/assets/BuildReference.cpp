#include "assets/BuildReference.h"

#include "engine/content/Asset.h"
#include "engine/scene/SceneObject.h"
#include "foundation/text/CompareText.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PatcherBuildLevel) {
  QORV_MEMBERS(PatcherBuildLevel, Full, Large, Medium, Small, Minimal);
}
QORV_DESCRIBE_STRUCT(BundleIncludeData::SearchPath) {
  type.In<BundleIncludeData>();
  type.Add("m_path", &Self::m_path);
  type.Add("m_recursive", &Self::m_recursive);
}
QORV_DESCRIBE(BundleIncludeData) {
  type.With(New<PropertyFlagsAttribute>());
  type.Add("m_name", &Self::m_name);
  type.Add("m_scenes", &Self::m_scenes);
  type.Add("m_objects", &Self::m_objects);
  type.Add("m_assets", &Self::m_assets);
  type.Add("m_files", &Self::m_files);
  type.Add("m_paths", &Self::m_paths);
  type.Add("m_unlockCodes", &Self::m_unlockCodes);
  type.Add("m_requiredBundles", &Self::m_requiredBundles);
  type.Add("m_buildLevel", &Self::m_buildLevel);
  type.Add("m_includeInPlayer", &Self::m_includeInPlayer);
  type.Add("m_uncompressed", &Self::m_uncompressed);
}
QORV_DESCRIBE(BuildDLCConfiguration) {
  type.Add("Id", &Self::Id);
  type.Add("Name", &Self::Name);
  type.Add("Description", &Self::Description);
  type.Add("UnlockCodes", &Self::UnlockCodes);
  type.Add("TemplatesToExclude", &Self::TemplatesToExclude);
  type.Add("IncludeInPlayer", &Self::IncludeInPlayer);
  type.Add("Uncompressed", &Self::Uncompressed);
  type.Add("AlwaysDownload", &Self::AlwaysDownload);
  type.Add("AlwaysLoaded", &Self::AlwaysLoaded);
  type.Add("BuildLevel", &Self::BuildLevel);
  type.Add("RequiredDLCs", &Self::RequiredDLCs);
  type.Add("Scenes", &Self::Scenes);
  type.Add("Objects", &Self::Objects);
  type.Add("Assets", &Self::Assets);
  type.Add("Paths", &Self::Paths);
}
QORV_DESCRIBE(BuildReference) {
  type.Add("m_playerScenes", &Self::m_playerScenes);
  type.Add("m_bundleBuildData", &Self::m_bundleBuildData);
}

BundleIncludeData::BundleIncludeData() = default;
BundleIncludeData::~BundleIncludeData() = default;

int BundleIncludeData::CompareTo(const BundleIncludeData& a_other) const {
  const std::strong_ordering order = CompareText(m_name, a_other.m_name);
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

BuildDLCConfiguration::BuildDLCConfiguration() {
  Id.GenerateID();
}
BuildDLCConfiguration::~BuildDLCConfiguration() = default;

std::string BuildDLCConfiguration::ToString() const {
  return Fill("DLC: {4,-25} {0,7} Scene(s), {1,7} Object(s), {2,7} Data, {3,7} Path(s)", Scenes.size(), Objects.size(),
              Assets.size(), Paths.size(), Name);
}

}  // namespace qorv
