// Stored data may be enciphered. Reading it needs the cipher of the protected files, which installs itself here.
#pragma once

#include <string>

namespace qorv {

class SecureFilePort {
 public:
  // Gives back the plain bytes; data without the mark of the enciphered form is given back unchanged.
  using Decoder = std::string (*)(std::string a_data);

  static std::string Decode(std::string a_data);
  static void Install(Decoder a_decoder);
};

}  // namespace qorv
