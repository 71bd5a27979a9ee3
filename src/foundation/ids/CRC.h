// CRC-32 remainders that can be continued piece by piece: what one piece gives is the start of the next. Nothing is
// inverted: the common CRC-32 is ~CalcCRC32(bytes, 0xFFFFFFFF).
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace qorv {

class CRC {
 public:
  static uint32_t CalcCRC32(std::span<const uint8_t> a_pU8, uint32_t a_initRemainder = 0);
  // Numbers count as four bytes each, the lowest first; a single byte too.
  static uint32_t CalcCRC32(uint32_t a_value, uint32_t a_initRemainder = 0);
  static uint32_t CalcCRC32(std::span<const uint32_t> a_pUInt32, uint32_t a_initRemainder = 0);
  // The low byte of each 16-bit unit.
  static uint32_t CalcCRC32(std::string_view a_pString, uint32_t a_initRemainder = 0);
  // Of the bytes that can be read: 0 for a missing file.
  static uint32_t CalcCRC32OfFile(const std::string& a_sFile);
};

}  // namespace qorv
