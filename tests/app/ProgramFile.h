// The program lies beside its test.
#pragma once

#include <filesystem>
#include <string>

namespace qorv {

inline std::string ProgramFile() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "qorv";
}

}  // namespace qorv
