#include "foundation/ids/HashAlgorithms.h"

#include "foundation/text/Utf16.h"

namespace qorv {

namespace {

constexpr uint32_t c_31Bits = 0x7FFFFFFF;

template <class Units>
uint32_t Bernstein(const Units& a_units) {
  uint32_t hash = 5381;
  for (const uint32_t unit : a_units) hash = hash * 33 + unit;
  return hash & c_31Bits;
}

}  // namespace

uint32_t HashAlgorithms::DJBHash(std::string_view a_buffer) {
  return a_buffer.empty() ? 0 : Bernstein(Utf16Units(a_buffer));
}

uint32_t HashAlgorithms::DJBHash(std::span<const uint8_t> a_buffer) {
  return a_buffer.empty() ? 0 : Bernstein(a_buffer);
}

uint32_t HashAlgorithms::APHash(std::string_view a_buffer) {
  uint32_t hash = 0;
  bool isOdd = false;
  for (const uint32_t unit : Utf16Units(a_buffer)) {
    // Adds the mixed value, while the common APHash combines it by exclusive or.
    hash += isOdd ? ~((hash << 11) ^ (hash >> 5) ^ unit) : (hash >> 3) ^ (hash << 7) ^ unit;
    isOdd = !isOdd;
  }
  return hash & c_31Bits;
}

int32_t HashAlgorithms::ELFHash(std::string_view a_buffer) {
  uint32_t hash = 0;
  for (const uint32_t unit : Utf16Units(a_buffer)) {
    hash = (hash << 4) + unit;
    const uint32_t top = hash & 0xF0000000;
    hash ^= top >> 24;
    hash &= ~top;
  }
  return static_cast<int32_t>(hash & c_31Bits);
}

}  // namespace qorv
