// Hashes of 31 bits for texts. Results of DJBHash serve as stable ids of names and are part of stored and sent data.
// The functions for texts hash the UTF-16 code units, not the bytes.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace qorv {

class HashAlgorithms {
 public:
  // Returns 0 for empty input.
  static uint32_t DJBHash(std::string_view a_buffer);
  static uint32_t DJBHash(std::span<const uint8_t> a_buffer);
  static uint32_t APHash(std::string_view a_buffer);
  static int32_t ELFHash(std::string_view a_buffer);
  static uint32_t MakeStringID(std::string_view a_string) { return DJBHash(a_string); }
};

}  // namespace qorv
