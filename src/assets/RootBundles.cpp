#include "assets/RootBundles.h"

#include <algorithm>

#include "assets/AssetPath.h"
#include "assets/BundleList.h"
#include "engine/content/Bundle.h"
#include "engine/content/ContentFolder.h"
#include "foundation/files/Cipher.h"
#include "foundation/files/Files.h"
#include "foundation/json/JsonRecords.h"

namespace qorv {
namespace {

// Returns the entry for the bundle in "bundles.json", or the default settings.
Ref<BMEntry> Settings(const BMList& a_settings, const std::string& a_name) {
  const auto said = std::ranges::find(a_settings.items, a_name, [](const Ref<BMEntry>& a) { return a->m_name; });
  if (said != a_settings.items.end()) return *said;
  Ref<BMEntry> entry = New<BMEntry>(uint8_t{0}, a_name, 1, 0U, 0U);
  entry->m_requiredCodes = {"UnlMainGame"};
  return entry;
}

}  // namespace

void WriteRootBundles(const std::string& a_folder, const std::string& a_out) {
  const std::string settingsFile = a_folder + "/bundles.json";
  const Ref<BMList> settings =
      Files::Exists(settingsFile) ? FromJson<Ref<BMList>>(Files::Read(settingsFile)) : New<BMList>();
  const Ref<BMList> list = New<BMList>();
  const auto add = [&](const std::string& a_name) {
    const std::string bytes = Files::Read(a_out + "/" + a_name);
    Ref<BMEntry> entry = Settings(*settings, a_name);
    if (list->items.size() >= 255) throw ManifestError("there are too many bundles");
    entry->m_id = static_cast<uint8_t>(list->items.size() + 1);
    entry->m_size = static_cast<uint32_t>(bytes.size());
    entry->m_crc = Cipher::Crc32(bytes);
    list->items.push_back(entry);
    return entry;
  };

  const Ref<BMEntry> ids = add("Manifest.ab");  // the bundle with the table of template ids comes first
  ids->m_zassets = {AssetPath(ContentFolder::c_idsFile).FileName()};
  ids->m_includedInPlayer = ids->m_alwaysDownloaded = true;
  // The client uses its shipped table as long as the version is the same or 0. So the version depends on the content.
  ids->m_version = static_cast<int32_t>((ids->m_crc >> 1) | 1);
  const ContentFolder folder(a_folder);
  for (const auto& [name, files] : folder.Bundles()) {
    const Ref<BMEntry> entry = add(name + AssetPath::BUNDLE_EXT);
    for (const auto& [path, place] : files) {
      const AssetPath file(path);
      if (file.IsScene()) {
        entry->m_zscenes.push_back(file.FileNameWithoutExtension());
      } else {
        entry->m_zassets.push_back(file.FileName());
      }
    }
  }
  list->FlattenRequiredBundles();
  const std::string root = Bundle::Write({{"BundleManifest.bytes", 0, list->ToByteArray()}});
  Files::Replace(a_out + "/Root.ab", root);
  Files::Replace(a_out + "/Player_Root.ab", root);
}

}  // namespace qorv
