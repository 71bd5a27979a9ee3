// CRC-32 remainders that can be continued: pass the result for one piece as the start value for the next. Unlike the
// common CRC-32 the remainder is not inverted; the common one is ~CalcCRC32(bytes, 0xFFFFFFFF).
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace qorv {

class CRC {
 public:
  static uint32_t CalcCRC32(std::span<const uint8_t> a_pU8, uint32_t a_initRemainder = 0);
  // Each number counts as four bytes, the lowest first.
  static uint32_t CalcCRC32(uint32_t a_value, uint32_t a_initRemainder = 0);
  static uint32_t CalcCRC32(std::span<const uint32_t> a_pUInt32, uint32_t a_initRemainder = 0);
  // Uses only the low byte of each UTF-16 code unit.
  static uint32_t CalcCRC32(std::string_view a_pString, uint32_t a_initRemainder = 0);
  // Returns 0 for a missing file. If reading fails later, returns the remainder of the bytes read so far.
  static uint32_t CalcCRC32OfFile(const std::string& a_sFile);
};

}  // namespace qorv
