// The cipher of stored and delivered data: AES with one of two keys. GLOBAL is the same for every install and made of
// the build's pass phrase (QORV_PASS_PHRASE); data files that are delivered enciphered need the same one. DEVICE
// belongs to this install. Main thread only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/events/Event.h"

namespace qorv {

class Encryption {
 public:
  enum class KeyType { DEVICE, GLOBAL };

  // Hears what went wrong.
  static Event<std::string> Log;

  // None without a pass phrase: nothing is written in the clear by mistake.
  static std::optional<std::string> Encode(std::string_view a_data, KeyType a_type);
  // None for damaged data and the wrong key.
  static std::optional<std::string> Decode(std::string_view a_data, KeyType a_type);

  // The pass phrases.
  static std::string GetPassKey(KeyType a_type);
  static std::string GetGlobalKey();
  // Made and stored at its first use ("PassKey.bin"). Empty while the file cannot be read.
  static std::string GetDeviceKey();
};

}  // namespace qorv
