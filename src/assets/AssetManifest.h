// Maps template ids to the paths of assets, and paths and asset names to ids. AssetFactory owns the current manifest.
// One is shipped with the program, and AssetFactoryPatcher can replace it by a newer one.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/AssetPath.h"
#include "assets/ManifestReader.h"
#include "engine/content/Content.h"

namespace qorv {

class LocaleManifest;
class TextResource;

struct AMEntry {
  QORV_STRUCT(AMEntry)
  int32_t id = 0;
  std::string ap;  // as AssetPath::FactoryPath
};

// The format in which the manifest is stored.
struct AMList {
  QORV_STRUCT(AMList)
  std::string ToByteArray() const;
  static AMList FromByteArray(std::string_view a_bytes);  // throws ManifestError if the data is damaged

  std::vector<AMEntry> items;
};

class AssetManifest : public Object {
  QORV_TYPE(AssetManifest, Object)
 public:
  static constexpr const char* MANIFEST_FOLDER = "Common/";
  static constexpr const char* MANIFEST_FILE = "AssetManifest";
  static constexpr const char* MANIFEST_FILES[] = {"AssetManifest.bytes", "AssetManifestJSON.txt"};
  static constexpr const char* MANIFEST_PATHS[] = {"Common/AssetManifest.bytes", "Common/AssetManifestJSON.txt"};
  static constexpr uint32_t LARGEST_SEEN_MANIFEST_SIZE = 2'097'152;

  // Called when an id is assigned to a different path, unless the id is the hash of both paths. Returns true if path A
  // may replace path B. If no function is set, it always may.
  using OnAssetHashConflict = std::function<bool(const AssetPath& a_sAssetA, const AssetPath& a_sAssetB)>;
  static OnAssetHashConflict sm_OnAssetHashConflict;

  AssetManifest() = default;

  // Loads the manifest that is shipped with the program. If it is missing or damaged, this manifest is empty
  // afterwards.
  void Load();
  // Throws if the data is damaged. This manifest is empty then.
  void Load(const Ref<TextResource>& a_text, ManifestType a_type);
  // Searches only the content that is shipped with the program.
  template <class T>
  static Ref<T> LoadAsset(const AssetPath& a_assetPath) {
    return Content::Load<T>(a_assetPath.PathWithoutExtension());
  }

  // If this manifest is empty, Add, Reassign and Remove first load the one that is shipped with the program. When Add
  // replaces the path of an id, the old path and its name still refer to that id.
  void Add(int32_t a_id, const AssetPath& a_assetPath, bool a_loading = false);
  void Reassign(AssetPath a_assetPath, int32_t a_newID);
  void Remove(AssetPath a_assetPath);
  void Remove(int32_t a_id);
  void Clear();  // does not change AssetCrc

  // Return an empty path or 0 if there is no such entry.
  const AssetPath& operator[](int32_t a_id) const;
  int32_t operator[](const AssetPath& a_assetPath) const;
  int32_t IDOfObjectName(const std::string& a_name) const;
  bool IsAssetAvailable(int32_t a_id) const { return m_assetByID.contains(a_id); }
  int32_t Count() const { return static_cast<int32_t>(m_assetByID.size()); }
  bool IsEmpty() const { return m_assetByID.empty(); }

  // The hash ignores the extension of the path.
  static int32_t GetAssetHashCode(const AssetPath& a_assetPath);
  static Ref<LocaleManifest> Locale();  // the manifest of AssetFactory

  uint32_t AssetCrc = 0;  // of the bundle that contains this manifest; 0 if it was shipped with the program

 private:
  std::unordered_map<int32_t, AssetPath> m_assetByID;
  std::unordered_map<AssetPath, int32_t> m_idByName;
  std::unordered_map<std::string, int32_t> m_idByObjectName;  // keys are file names without extension
};

}  // namespace qorv
