// The desktop's replacement for the system log of a phone. Writes every line to standard error and, after Open, with
// time and thread id to a file that players can attach to a bug report. Thread-safe.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class DeviceLog {
 public:
  static constexpr int64_t c_largest = 2'000'000;  // bytes; a larger file is renamed to "NAME.old"

  // Appends to an existing file. If the file cannot be written, lines go to standard error only.
  static void Open(const std::string& a_path, int64_t a_largest = c_largest);
  static void Close();
  static void Write(std::string_view a_tag, std::string_view a_message);
  // Writes "[CRIT] Crash: " and the message. Safe in signal handlers. Messages of more than 1000 characters are cut
  // off.
  static void WriteCrash(std::string_view a_message);

  // The log file of a player whose data folder is a_files.
  static std::string PathIn(const std::string& a_files) { return a_files + "/Client.log"; }
};

}  // namespace qorv
