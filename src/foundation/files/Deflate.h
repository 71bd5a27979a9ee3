// Compressed bytes as a zlib stream, as stored records carry them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace qorv {

class Deflate {
 public:
  static std::string Compress(std::string_view a_bytes);
  // Exactly a_length bytes; what the stream holds beyond them is left out. None when it is damaged or holds fewer.
  static std::optional<std::string> Expand(std::string_view a_stream, int64_t a_length);
};

}  // namespace qorv
