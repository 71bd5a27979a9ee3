// Decrypts stored data. The decoder is installed by the code for protected files; without it, Decode returns the data
// unchanged.
#pragma once

#include <string>

namespace qorv {

class SecureFilePort {
 public:
  // Returns the decrypted data, or the data unchanged if it does not have the mark of encrypted files.
  using Decoder = std::string (*)(std::string a_data);

  static std::string Decode(std::string a_data);
  static void Install(Decoder a_decoder);
};

}  // namespace qorv
