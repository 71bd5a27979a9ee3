// The marked form of enciphered data: "ENCY" and the cipher text. Whoever reads data that may come so calls Decode,
// which gives plain data back as it is.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace qorv {

class SecureFile {
 public:
  static constexpr std::string_view ENCRYPT_SIG = "ENCY";

  static bool IsEncrypted(std::string_view a_Data) { return a_Data.starts_with(ENCRYPT_SIG); }
  // None without a key.
  static std::optional<std::string> Encode(std::string_view a_Data);
  // None when it is marked but cannot be read.
  static std::optional<std::string> Decode(std::string a_Data);

  // The file itself. False, and the file as it was, when it has that form already or the cipher fails.
  static bool EncodeFile(const std::string& a_sPath);
  static bool DecodeFile(const std::string& a_sPath);
};

}  // namespace qorv
