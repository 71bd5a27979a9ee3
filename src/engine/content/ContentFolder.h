// The authored files as they lie on the disk: `resources` with built-in content, `bundles` with a folder for each
// content bundle, `scenes`. For Content, which runs on them as they are, and for the packer.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

// The template ids with the paths of their files, as "AssetManifest.bytes" holds them.
using TemplateIds = std::map<int32_t, std::string>;
std::string WriteTemplateIds(const TemplateIds& a_ids);
TemplateIds ReadTemplateIds(std::string_view a_bytes);  // throws ContentError when it is damaged

class ContentFolder {
 public:
  static constexpr const char* c_idsFile = "Common/AssetManifest.bytes";

  explicit ContentFolder(const std::string& a_folder);

  // Their places on the disk by the paths below `resources` and `bundles`.
  using Places = std::map<std::string, std::string>;
  const Places& Files() const { return m_files; }
  // Those of the scenes by their names.
  const Places& Scenes() const { return m_scenes; }
  // The files of each bundle by their paths, scenes too.
  const std::map<std::string, Places>& Bundles() const { return m_bundles; }

  // The paths that `waiting.txt` names, one a line: files whose classes are still to be written.
  const std::set<std::string>& Waiting() const { return m_waiting; }

  // Names that are there twice: of scenes, and of files with their endings, whatever their folders.
  const std::vector<std::string>& Faults() const { return m_faults; }
  // Faults: two files with one id, or a file with an id that is none.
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
