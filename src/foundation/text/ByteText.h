// Numbers and texts in the format of the packed files. Numbers are four bytes, little-endian. A text follows its
// length, which is stored in groups of seven bits, lowest group first.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

struct ByteWriter {
  std::string bytes;

  void Number(uint32_t a_number) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(a_number >> shift);
  }
  void Text(std::string_view a_text) {
    size_t length = a_text.size();
    for (; length >= 0x80; length >>= 7) bytes += static_cast<char>(length | 0x80);
    bytes += static_cast<char>(length);
    bytes += a_text;
  }
};

// Fault is the exception that is thrown if the data ends too early.
template <class Fault>
struct ByteReader {
  explicit ByteReader(std::string_view a_bytes) : rest(a_bytes) {}
  std::string_view rest;

  std::string_view Take(size_t a_count) {
    if (a_count > rest.size()) throw Fault("unexpected end of the file");
    const std::string_view taken = rest.substr(0, a_count);
    rest.remove_prefix(a_count);
    return taken;
  }
  uint32_t Number() {
    uint32_t number = 0;
    for (int shift = 0; const char byte : Take(4)) {
      number |= uint32_t{static_cast<uint8_t>(byte)} << shift;
      shift += 8;
    }
    return number;
  }
  std::string Text() {
    size_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const auto group = static_cast<uint8_t>(Take(1)[0]);
      length |= size_t{group & 0x7Fu} << shift;
      if (group < 0x80) break;
    }
    return std::string(Take(length));
  }
};

}  // namespace qorv
