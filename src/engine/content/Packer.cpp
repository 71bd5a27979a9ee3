/*
 * Makes a_folder the current content, checks it, and only then writes the id table, once as a
 * plain file and once inside Manifest.ab, followed by one bundle for each folder of files.
 */
#include "engine/content/Packer.h"

#include "engine/content/Bundle.h"
#include "engine/content/Content.h"
#include "engine/content/ContentFolder.h"
#include "foundation/files/Files.h"

namespace qorv {

bool PackContent(const std::string& a_folder, const std::string& a_out) {
  Content::SetFolder(a_folder);
  if (!Content::CheckAll()) return false;

  const std::string table = WriteTemplateIds(Content::Ids());
  Files::MakeFolders(a_out + "/Common");
  Files::Replace(a_out + "/" + ContentFolder::c_idsFile, table);
  Files::Replace(a_out + "/Manifest.ab", Bundle::Write({{ContentFolder::c_idsFile, 0, table}}));

  std::map<std::string, int32_t> ids;
  for (const auto& [id, path] : Content::Ids()) ids[path] = id;
  const ContentFolder folder(a_folder);
  for (const auto& [name, files] : folder.Bundles()) {
    std::vector<Bundle::File> packed;
    // A file without a template id gets 0 here, because operator[] adds a zero for an unknown
    // path.
    for (const auto& [path, place] : files) packed.push_back({path, ids[path], Files::Read(place)});
    Files::Replace(a_out + "/" + name + ".ab", Bundle::Write(packed));
  }
  return true;
}

}  // namespace qorv
