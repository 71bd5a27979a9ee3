/*
 * Computes CRC-32 remainders byte by byte with a table built at compile time. The overloads feed
 * bytes, integers or text units to the same step and return the plain remainder, without inverting
 * it at the start or end. A result can therefore be passed as the initial remainder of the next
 * call to process data in pieces.
 */
#include "foundation/util/CRC.h"

#include <array>
#include <fstream>

#include "foundation/text/Utf16.h"

namespace qorv {

namespace {

// For entry 128, seven shifts bring the value to 1, and the eighth shifts that bit out and leaves
// 0xEDB88320.
constexpr std::array<uint32_t, 256> c_table = [] {
  std::array<uint32_t, 256> result{};
  for (uint32_t i = 0; i < result.size(); ++i) {
    uint32_t entry = i;
    for (int bit = 0; bit < 8; ++bit) entry = (entry >> 1) ^ (entry & 1 ? 0xEDB88320 : 0);
    result[i] = entry;
  }
  return result;
}();

void Step(uint32_t& a_remainder, uint32_t a_byte) {
  a_remainder = c_table[(a_remainder ^ a_byte) & 0xFF] ^ (a_remainder >> 8);
}

}  // namespace

uint32_t CRC::CalcCRC32(std::span<const uint8_t> a_pU8, uint32_t a_initRemainder) {
  for (const uint8_t byte : a_pU8) Step(a_initRemainder, byte);
  return a_initRemainder;
}

uint32_t CRC::CalcCRC32(uint32_t a_value, uint32_t a_initRemainder) {
  // The lowest byte goes first, so 0x11223344 counts as 44, 33, 22, 11 on every platform.
  for (int shift = 0; shift < 32; shift += 8) Step(a_initRemainder, a_value >> shift);
  return a_initRemainder;
}

uint32_t CRC::CalcCRC32(std::span<const uint32_t> a_pUInt32, uint32_t a_initRemainder) {
  for (const uint32_t value : a_pUInt32) a_initRemainder = CalcCRC32(value, a_initRemainder);
  return a_initRemainder;
}

uint32_t CRC::CalcCRC32(std::string_view a_pString, uint32_t a_initRemainder) {
  // Step uses only the low eight bits of each unit.
  for (const uint32_t unit : Utf16Units(a_pString)) Step(a_initRemainder, unit);
  return a_initRemainder;
}

uint32_t CRC::CalcCRC32OfFile(const std::string& a_sFile) {
  std::ifstream file(a_sFile, std::ios::binary);
  uint32_t remainder = 0;
  std::array<char, 1024> buffer;
  // A short last read ends the loop, but its gcount bytes are still added. A file that cannot be
  // opened gives 0, like an empty one.
  while (file) {
    file.read(buffer.data(), buffer.size());
    remainder =
        CalcCRC32({reinterpret_cast<const uint8_t*>(buffer.data()), static_cast<size_t>(file.gcount())}, remainder);
  }
  return remainder;
}

}  // namespace qorv
