// A separate content folder for a test, with the given files.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "engine/content/Content.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"

namespace qorv {

class ContentFiles {
 public:
  using List = std::initializer_list<std::pair<std::string, std::string>>;

  explicit ContentFiles(List a_files = {}) { Write(a_files); }
  // Paths are relative to the content folder. Assets that were loaded before are loaded again.
  void Write(List a_files) {
    for (const auto& [path, text] : a_files) {
      const std::string place = folder + "/" + path;
      Files::MakeFolders(place.substr(0, place.rfind('/')));
      Files::Replace(place, text);
    }
    Content::SetFolder(folder);
  }

  const std::string folder = Folders::Files() + "/content" + std::to_string(++s_made);

 private:
  inline static int s_made = 0;
};

}  // namespace qorv
