// What could not be sent in this run, a line each, in a file of its own. It is taken out whole, and never grows beyond
// its bound: what has no room is dropped.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qorv {

struct BackupLines {
  static constexpr int64_t MAX_FILE_SIZE = 1048576;

  static bool ValidateSize(int64_t a_size) { return a_size < MAX_FILE_SIZE; }
  static std::string Path(const std::string& a_name);
  // Each line with its end. False when they have no room or cannot be written.
  static bool Add(const std::string& a_name, const std::string& a_lines);
  // None without a file, and when it cannot be read; it stays then.
  static std::optional<std::vector<std::string>> Take(const std::string& a_name);
};

}  // namespace qorv
