#include "foundation/ids/CRC.h"

#include <array>
#include <fstream>

#include "foundation/files/Cipher.h"
#include "foundation/text/Utf16.h"

namespace qorv {

// zlib's CRC-32 inverts the remainder before and after the calculation. Inverting it twice more cancels that.
static uint32_t Continue(std::string_view a_bytes, uint32_t a_remainder) {
  return ~Cipher::Crc32(a_bytes, ~a_remainder);
}

uint32_t CRC::CalcCRC32(std::span<const uint8_t> a_pU8, uint32_t a_initRemainder) {
  return Continue({reinterpret_cast<const char*>(a_pU8.data()), a_pU8.size()}, a_initRemainder);
}

uint32_t CRC::CalcCRC32(uint32_t a_value, uint32_t a_initRemainder) {
  std::array<char, 4> bytes;
  for (char& byte : bytes) {
    byte = static_cast<char>(a_value);
    a_value >>= 8;
  }
  return Continue({bytes.data(), bytes.size()}, a_initRemainder);
}

uint32_t CRC::CalcCRC32(std::span<const uint32_t> a_pUInt32, uint32_t a_initRemainder) {
  for (const uint32_t value : a_pUInt32) a_initRemainder = CalcCRC32(value, a_initRemainder);
  return a_initRemainder;
}

uint32_t CRC::CalcCRC32(std::string_view a_pString, uint32_t a_initRemainder) {
  std::string bytes;
  for (const char16_t unit : Utf16Units(a_pString)) bytes += static_cast<char>(unit);
  return Continue(bytes, a_initRemainder);
}

uint32_t CRC::CalcCRC32OfFile(const std::string& a_sFile) {
  std::ifstream file(a_sFile, std::ios::binary);
  uint32_t remainder = 0;
  std::array<char, 1024> buffer;
  while (file) {
    file.read(buffer.data(), buffer.size());
    remainder = Continue({buffer.data(), static_cast<size_t>(file.gcount())}, remainder);
  }
  return remainder;
}

}  // namespace qorv
