// Finds functions by the addresses that the program has written to its log.
#pragma once

#include <array>
#include <cstdio>
#include <filesystem>
#include <regex>
#include <string>

namespace qorv {

// Returns the names and lines of all functions of a program or library that are listed in a_log.
inline std::string FunctionsIn(const std::string& a_log, const std::filesystem::path& a_module) {
  std::string addresses;
  const std::regex calls("\\b" + a_module.filename().string() + "(( 0x[0-9a-f]+)+)");
  for (std::sregex_iterator found(a_log.begin(), a_log.end(), calls), end; found != end; ++found) {
    addresses += found->str(1);
  }
  if (addresses.empty()) return {};
  FILE* output = ::popen(("addr2line -Cfipe '" + a_module.string() + "'" + addresses).c_str(), "r");
  std::string functions;
  std::array<char, 1000> line;
  while (std::fgets(line.data(), line.size(), output)) functions += line.data();
  ::pclose(output);
  return functions;
}
inline std::string OwnFunctionsIn(const std::string& a_log) {
  return FunctionsIn(a_log, std::filesystem::read_symlink("/proc/self/exe"));
}

}  // namespace qorv
