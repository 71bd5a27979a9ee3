// Integers as four bytes, little-endian: the format of protected values.
#pragma once

#include <cstdint>
#include <span>

namespace qorv {

// Both functions throw IndexOutOfRange unless all four bytes are inside the array.
struct Int32_Extension {
  static void CopyToBytes(int32_t a_source, std::span<uint8_t> a_dest, int32_t a_offset);
  static int32_t IntAtOffset(std::span<const uint8_t> a_source, int32_t a_offset);
};

}  // namespace qorv
