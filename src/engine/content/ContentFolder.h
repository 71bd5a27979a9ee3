// The content files on the disk: `resources` with built-in content, `bundles` with a folder for each bundle, and
// `scenes`. Used by Content, which can load them unpacked, and by the packer.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

// Template ids with the paths of their files. Stored in "AssetManifest.bytes".
using TemplateIds = std::map<int32_t, std::string>;
std::string WriteTemplateIds(const TemplateIds& a_ids);
TemplateIds ReadTemplateIds(std::string_view a_bytes);  // throws ContentError if the data is damaged

class ContentFolder {
 public:
  static constexpr const char* c_idsFile = "Common/AssetManifest.bytes";

  explicit ContentFolder(const std::string& a_folder);

  // Maps paths below `resources` and `bundles` to paths on the disk.
  using Places = std::map<std::string, std::string>;
  const Places& Files() const { return m_files; }
  // The scene files by scene name.
  const Places& Scenes() const { return m_scenes; }
  // The files of each bundle by path, including scenes.
  const std::map<std::string, Places>& Bundles() const { return m_bundles; }

  // The paths listed in `waiting.txt`, one per line: files whose classes do not exist yet.
  const std::set<std::string>& Waiting() const { return m_waiting; }

  // Duplicate names: scenes of the same name, and files with the same name and ending, even in different folders.
  const std::vector<std::string>& Faults() const { return m_faults; }
  // Collects the template ids of all files. Adds invalid and duplicate ids to a_faults.
  TemplateIds FindIds(std::vector<std::string>& a_faults) const;

 private:
  void AddAll(const std::string& a_folder, bool a_isBundles);

  Places m_files;
  Places m_scenes;
  std::map<std::string, Places> m_bundles;
  std::set<std::string> m_waiting;
  std::vector<std::string> m_faults;
};

}  // namespace qorv
