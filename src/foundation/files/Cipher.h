// The cipher and checksums of stored and downloaded files, and random ids. How keys are made and where marked files
// begin is told by the storage code; this only calls the library.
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

  // AES with 128 bits, each block chained to the one before, the last one filled up after PKCS #7.
  static std::string Encipher(std::string_view a_bytes, const Key& a_key, const Key& a_start);
  // None for damaged bytes and for most wrong keys.
  static std::optional<std::string> Decipher(std::string_view a_bytes, const Key& a_key, const Key& a_start);

  static std::array<uint8_t, 20> Sha1(std::string_view a_bytes);
  // The ordinary checksum of archives and downloads; a_before continues the one of earlier bytes.
  static uint32_t Crc32(std::string_view a_bytes, uint32_t a_before = 0);

  // Not to be foreseen by anybody.
  static std::string RandomBytes(size_t a_count);
  // 36 characters: small hexadecimal digits in groups of 8, 4, 4, 4 and 12, joined by hyphens.
  static std::string NewGuid();
};

}  // namespace qorv
