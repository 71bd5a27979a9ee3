// Compression in zlib format, as used by stored records.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace qorv {

class Deflate {
 public:
  static std::string Compress(std::string_view a_bytes);
  // Returns exactly a_length bytes and ignores the rest of the stream. Returns nullopt if the stream is damaged or too
  // short.
  static std::optional<std::string> Decompress(std::string_view a_stream, int64_t a_length);
};

}  // namespace qorv
