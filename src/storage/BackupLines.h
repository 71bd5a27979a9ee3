// Keeps data that could not be sent, such as analytics events, in a text file for a later attempt, one entry per line.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace qorv {

struct BackupLines {
  static constexpr int64_t MAX_FILE_SIZE = 1048576;

  static bool ValidateSize(int64_t a_size) { return a_size < MAX_FILE_SIZE; }
  static std::string Path(const std::string& a_name);
  // Appends a_lines, each of which must end with a newline. Returns false and writes nothing if the file would reach
  // MAX_FILE_SIZE. Also returns false if writing fails.
  static bool Add(const std::string& a_name, const std::string& a_lines);
  // Returns all lines and deletes the file. Returns std::nullopt if there is no file, or if it cannot be read or
  // deleted.
  static std::optional<std::vector<std::string>> Take(const std::string& a_name);
};

}  // namespace qorv
