// AES encryption for saved files and for encrypted files that ship with the game. The GLOBAL key is derived from the
// build's pass phrase (QORV_PASS_PHRASE) and is the same for all installations; shipped files must be encrypted with
// it. The DEVICE key is generated for each installation. Main thread only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/events/Event.h"

namespace qorv {

class Encryption {
 public:
  enum class KeyType { DEVICE, GLOBAL };

  // Raised with a message when encryption or decryption fails.
  static Event<std::string> Log;

  // Returns std::nullopt without a pass phrase, so that data is never written unencrypted by mistake.
  static std::optional<std::string> Encode(std::string_view a_data, KeyType a_type);
  // Returns std::nullopt without a pass phrase, or if Cipher::Decrypt fails.
  static std::optional<std::string> Decode(std::string_view a_data, KeyType a_type);

  // These return pass phrases, from which the keys are derived.
  static std::string GetPassKey(KeyType a_type);
  static std::string GetGlobalKey();
  // Generated at first use and stored in "PassKey.bin". Returns an empty string while that file cannot be accessed.
  static std::string GetDeviceKey();
};

}  // namespace qorv
