// Whole numbers as four bytes, the lowest one first: the layout of protected values.
#pragma once

#include <cstdint>
#include <span>

namespace qorv {

// Both throw IndexOutOfRange unless all four bytes lie in the array.
struct Int32_Extension {
  static void CopyToBytes(int32_t a_source, std::span<uint8_t> a_dest, int32_t a_offset);
  static int32_t IntAtOffset(std::span<const uint8_t> a_source, int32_t a_offset);
};

}  // namespace qorv
