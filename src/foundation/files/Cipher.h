// Encryption and checksums for stored and downloaded files, and random ids. A thin layer over OpenSSL and zlib:
// Encryption and SecureFile (src/storage) create the keys and mark encrypted data.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace qorv {

class Cipher {
 public:
  using Key = std::array<uint8_t, 16>;

  // AES-128 in CBC mode with PKCS #7 padding. a_iv is the initialisation vector.
  static std::string Encrypt(std::string_view a_bytes, const Key& a_key, const Key& a_iv);
  // Returns nullopt if the padding is wrong, as after most wrong keys. Damage before the last two blocks is not
  // detected.
  static std::optional<std::string> Decrypt(std::string_view a_bytes, const Key& a_key, const Key& a_iv);

  static std::array<uint8_t, 20> Sha1(std::string_view a_bytes);
  // The CRC-32 of zlib. To continue an earlier checksum, pass it as a_before.
  static uint32_t Crc32(std::string_view a_bytes, uint32_t a_before = 0);

  // Cryptographically secure.
  static std::string RandomBytes(size_t a_count);
  // A random GUID of 36 characters: lower-case hexadecimal digits in groups of 8, 4, 4, 4 and 12, joined by hyphens.
  static std::string NewGuid();
};

}  // namespace qorv
