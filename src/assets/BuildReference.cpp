/*
 * Describes the build levels, bundle contents and package settings to the type system, field by
 * field, and adds the few functions that these plain data classes need: construction, ordering by
 * name and a one-line summary. The classes hold data and do no building themselves.
 */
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
  QORV_FIELDS(m_path, m_recursive);
}
QORV_DESCRIBE(BundleIncludeData) {
  type.With(New<PropertyFlagsAttribute>());
  QORV_FIELDS(m_name, m_scenes, m_objects, m_assets, m_files, m_paths, m_unlockCodes, m_requiredBundles, m_buildLevel,
              m_includeInPlayer, m_uncompressed);
}
QORV_DESCRIBE(BuildDLCConfiguration) {
  QORV_FIELDS(Id, Name, Description, UnlockCodes, TemplatesToExclude, IncludeInPlayer, Uncompressed, AlwaysDownload,
              AlwaysLoaded, BuildLevel, RequiredDLCs, Scenes, Objects, Assets, Paths);
}
QORV_DESCRIBE(BuildReference) {
  QORV_FIELDS(m_playerScenes, m_bundleBuildData);
}

// Defined here and not in the header, where DataAsset is only declared, because creating and
// destroying the vector of Ref<DataAsset> may need the full class.
BundleIncludeData::BundleIncludeData() = default;
BundleIncludeData::~BundleIncludeData() = default;

int BundleIncludeData::CompareTo(const BundleIncludeData& a_other) const {
  // Turns the ordering into the usual -1, 0 or 1. Names that CompareText treats as equal give 0.
  const std::strong_ordering order = CompareText(m_name, a_other.m_name);
  return order < 0 ? -1 : order > 0 ? 1 : 0;
}

BuildDLCConfiguration::BuildDLCConfiguration() {
  Id.GenerateID();
}
BuildDLCConfiguration::~BuildDLCConfiguration() = default;

std::string BuildDLCConfiguration::ToString() const {
  // The numbers in braces select arguments, so Name, passed last as argument 4, comes first in the
  // text.
  return Fill("DLC: {4,-25} {0,7} Scene(s), {1,7} Object(s), {2,7} Data, {3,7} Path(s)", Scenes.size(), Objects.size(),
              Assets.size(), Paths.size(), Name);
}

}  // namespace qorv
