// Text hashes of 31 bits. DJBHash makes stable ids from names, so its results are part of stored and sent data. All run
// over the 16-bit units of a text, not over its bytes.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace qorv {

class HashAlgorithms {
 public:
  // 0 for what is empty.
  static uint32_t DJBHash(std::string_view a_buffer);
  static uint32_t DJBHash(std::span<const uint8_t> a_buffer);
  static uint32_t APHash(std::string_view a_buffer);
  static int32_t ELFHash(std::string_view a_buffer);
  static uint32_t MakeStringID(std::string_view a_string) { return DJBHash(a_string); }
};

}  // namespace qorv
