// What a desktop has for the log of a phone: every line goes to standard error, and with its time and thread to a file,
// once the program has opened one. So whoever reports a fault has something to send along. Usable from any thread.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class DeviceLog {
 public:
  static constexpr int64_t c_largest = 2'000'000;  // bytes, before the file is turned over

  // Goes on in the file that is there. The part before it lies beside it, as "NAME.old". Without the right to write
  // there, lines go to standard error alone.
  static void Open(const std::string& a_path, int64_t a_largest = c_largest);
  static void Close();
  static void Write(std::string_view a_tag, std::string_view a_message);

  // Of a player who keeps his files in that folder.
  static std::string PathIn(const std::string& a_files) { return a_files + "/Client.log"; }
};

}  // namespace qorv
