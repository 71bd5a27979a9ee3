// The table that finds the path of an asset by its template id, and the id by path or by the asset's name. The asset
// factory owns the one that counts. A copy is built into the program; the patcher puts a newer one in its place.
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
  std::string ap;  // in the factory form
};

// The stored form.
struct AMList {
  QORV_STRUCT(AMList)
  std::string ToByteArray() const;
  static AMList FromByteArray(std::string_view a_bytes);  // throws ManifestError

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

  // Asked when an id gets another path: may the first one take the place of the second? Without it, yes.
  using OnAssetHashConflict = std::function<bool(const AssetPath& a_sAssetA, const AssetPath& a_sAssetB)>;
  static OnAssetHashConflict sm_OnAssetHashConflict;

  AssetManifest() = default;

  // The built-in table; an empty one when it is missing or damaged.
  void Load();
  // Throws when the text is damaged; the table is empty then.
  void Load(const Ref<TextResource>& a_text, ManifestType a_type);
  // Of the built-in resources only.
  template <class T>
  static Ref<T> LoadAsset(const AssetPath& a_assetPath) {
    return Content::Load<T>(a_assetPath.PathWithoutExtension());
  }

  // Changes of an empty table begin with the built-in one. The ways back from a replaced path and its name stay.
  void Add(int32_t a_id, const AssetPath& a_assetPath, bool a_loading = false);
  void Reassign(AssetPath a_assetPath, int32_t a_newID);
  void Remove(AssetPath a_assetPath);
  void Remove(int32_t a_id);
  void Clear();  // AssetCrc stays

  // The empty path and 0 for what is not there.
  const AssetPath& operator[](int32_t a_id) const;
  int32_t operator[](const AssetPath& a_assetPath) const;
  int32_t IDOfObjectName(const std::string& a_name) const;
  bool IsAssetAvailable(int32_t a_id) const { return m_assetByID.contains(a_id); }
  int32_t Count() const { return static_cast<int32_t>(m_assetByID.size()); }
  bool IsEmpty() const { return m_assetByID.empty(); }

  // The same for paths that differ in their extension only.
  static int32_t GetAssetHashCode(const AssetPath& a_assetPath);
  static Ref<LocaleManifest> Locale();  // that of the asset factory

  uint32_t AssetCrc = 0;  // of the bundle that the table came from; 0: the built-in one

 private:
  std::unordered_map<int32_t, AssetPath> m_assetByID;
  std::unordered_map<AssetPath, int32_t> m_idByName;
  std::unordered_map<std::string, int32_t> m_idByObjectName;  // file names without extension
};

}  // namespace qorv
