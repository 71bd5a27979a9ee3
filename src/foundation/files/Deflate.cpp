#include "foundation/files/Deflate.h"

#include <zlib.h>

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace qorv {
namespace {

constexpr int c_level = 6;

uInt Chunk(size_t a_left) {
  return static_cast<uInt>(std::min<size_t>(a_left, std::numeric_limits<uInt>::max()));
}

}  // namespace

std::string Deflate::Compress(std::string_view a_bytes) {
  uLong size = compressBound(a_bytes.size());
  std::string stream(size, '\0');
  int result = compress2(reinterpret_cast<Bytef*>(stream.data()), &size, reinterpret_cast<const Bytef*>(a_bytes.data()),
                         a_bytes.size(), c_level);
  if (result != Z_OK) throw std::runtime_error("Compression failed.");
  stream.resize(size);
  return stream;
}

std::optional<std::string> Deflate::Decompress(std::string_view a_stream, int64_t a_length) {
  // Deflate compresses by a factor of at most 1032, so a false length cannot cause a huge allocation.
  if (a_length < 0 || static_cast<uint64_t>(a_length) / 1032 > a_stream.size()) return std::nullopt;
  std::string bytes(static_cast<size_t>(a_length), '\0');
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return std::nullopt;
  const char* from = a_stream.data();
  size_t fromLeft = a_stream.size(), toLeft = bytes.size();
  stream.next_out = reinterpret_cast<Bytef*>(bytes.data());
  int result = Z_OK;
  while (result == Z_OK && toLeft > 0) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(from));
    stream.avail_in = Chunk(fromLeft);
    stream.avail_out = Chunk(toLeft);
    uInt in = stream.avail_in, out = stream.avail_out;
    result = inflate(&stream, Z_NO_FLUSH);
    from += in - stream.avail_in;
    fromLeft -= in - stream.avail_in;
    toLeft -= out - stream.avail_out;
  }
  inflateEnd(&stream);
  if (toLeft > 0 || (result != Z_OK && result != Z_STREAM_END)) return std::nullopt;
  return bytes;
}

}  // namespace qorv
