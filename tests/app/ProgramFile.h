// Returns the path of the program, which is in the same folder as the test.
#pragma once

#include <filesystem>
#include <string>

namespace qorv {

inline std::string ProgramFile() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "qorv";
}

}  // namespace qorv
