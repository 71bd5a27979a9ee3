// qorv_pack <content folder> <output folder>
#include <cstdio>
#include <exception>

#include "engine/content/Packer.h"

int main(int a_count, char** a_arguments) {
  if (a_count != 3) {
    std::fprintf(stderr, "Usage: qorv_pack <content folder> <output folder>\n");
    return 2;
  }
  try {
    return qorv::PackContent(a_arguments[1], a_arguments[2]) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
