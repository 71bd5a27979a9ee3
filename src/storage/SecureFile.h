// Reads and writes encrypted data with the signature "ENCY". Decode returns data without the signature unchanged, so it
// can be called for any file.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qorv {

class SecureFile {
 public:
  static constexpr std::string_view ENCRYPT_SIG = "ENCY";

  static bool IsEncrypted(std::string_view a_Data) { return a_Data.starts_with(ENCRYPT_SIG); }
  // Returns std::nullopt without a pass phrase.
  static std::optional<std::string> Encode(std::string_view a_Data);
  // Returns std::nullopt if the data has the signature but cannot be decrypted.
  static std::optional<std::string> Decode(std::string a_Data);

  // Encrypt or decrypt a file in place. Return false and leave the file unchanged if it already has the requested form,
  // or if encryption or decryption fails.
  static bool EncodeFile(const std::string& a_sPath);
  static bool DecodeFile(const std::string& a_sPath);
};

}  // namespace qorv
