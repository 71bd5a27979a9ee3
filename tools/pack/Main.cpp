// qorv_pack <content folder> <output folder>
#include <cstdio>
#include <exception>

#include "assets/RootBundles.h"
#include "engine/content/Packer.h"

int main(int a_count, char** a_arguments) {
  if (a_count != 3) {
    std::fprintf(stderr, "Usage: qorv_pack <content folder> <output folder>\n");
    return 2;
  }
  try {
    if (!qorv::PackContent(a_arguments[1], a_arguments[2])) return 1;
    qorv::WriteRootBundles(a_arguments[1], a_arguments[2]);
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
