// Packs the content into bundles: qorv_pack <content folder> <output folder>
#include <cstdio>
#include <exception>
#include <string>

#include "assets/RootBundles.h"
#include "engine/content/Packer.h"
#include "foundation/files/Folders.h"

int main(int a_count, char** a_arguments) {
  if (a_count != 3) {
    std::fprintf(stderr, "Usage: qorv_pack <content folder> <output folder>\n");
    return 2;
  }
  qorv::FolderPaths folders = qorv::Folders::OfUser();
  folders.data = std::string(a_arguments[1]) + "/data";  // contains the names of layers and tags
  qorv::Folders::Set(folders);
  try {
    if (!qorv::PackContent(a_arguments[1], a_arguments[2])) return 1;
    qorv::WriteRootBundles(a_arguments[1], a_arguments[2]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
