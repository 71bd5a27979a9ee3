#include "engine/view/PictureFile.h"

#include <zlib.h>

#include <cstdlib>
#include <memory>

namespace {

// A small file can claim to unpack to gigabytes. No picture within the limits needs more than this at a time: rows of
// 16-bit colours with opacity, each with its filter byte.
constexpr size_t c_largestBlock = 4096ull * (4096 * 8 + 1);

void* Allocate(size_t a_size) {
  return a_size > c_largestBlock ? nullptr : malloc(a_size);
}
void* Reallocate(void* a_block, size_t a_size) {
  return a_size > c_largestBlock ? nullptr : realloc(a_block, a_size);
}

}  // namespace

#define STBI_MALLOC(size) Allocate(size)
#define STBI_REALLOC(block, size) Reallocate(block, size)
#define STBI_FREE(block) free(block)
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 4096
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wsign-compare"
#include <stb_image.h>
#pragma GCC diagnostic pop

namespace qorv {

namespace {

uint32_t BigEndian(std::string_view a_bytes, size_t a_at) {
  uint32_t number = 0;
  for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(a_bytes[a_at + i]);
  return number;
}

void Append(std::string& a_bytes, uint32_t a_number) {
  for (int shift = 24; shift >= 0; shift -= 8) a_bytes += static_cast<char>(a_number >> shift);
}

uint32_t Checksum(std::string_view a_bytes) {
  return static_cast<uint32_t>(
      crc32(0, reinterpret_cast<const Bytef*>(a_bytes.data()), static_cast<uInt>(a_bytes.size())));
}

constexpr std::string_view c_pngStart("\x89PNG\r\n\x1a\n", 8);

// The decoder takes files that were cut off or damaged and fills up with grey; these do not.
bool IsWholePng(std::string_view a_file) {
  size_t at = c_pngStart.size();
  while (a_file.size() >= at + 12) {
    const size_t length = BigEndian(a_file, at);
    if (length > a_file.size() - at - 12) return false;
    const std::string_view body = a_file.substr(at + 4, length + 4);
    if (Checksum(body) != BigEndian(a_file, at + 8 + length)) return false;
    if (body.substr(0, 4) == "IEND") return true;
    at += length + 12;
  }
  return false;
}

// Tables of codes: one byte that tells for what, how many codes there are of each length from 1 to 16, and what they
// stand for. The decoder has room for 256 codes and does not count.
bool AreCodesWithinLimits(std::string_view a_tables) {
  while (!a_tables.empty()) {
    if (a_tables.size() < 17) return false;
    size_t codes = 0;
    for (char count : a_tables.substr(1, 16)) codes += static_cast<uint8_t>(count);
    if (codes > 256 || a_tables.size() < 17 + codes) return false;
    a_tables.remove_prefix(17 + codes);
  }
  return true;
}

bool IsWholeJpeg(std::string_view a_file) {
  size_t at = 2;
  while (at + 4 <= a_file.size()) {
    if (a_file[at] != '\xFF') return false;
    const uint8_t marker = static_cast<uint8_t>(a_file[at + 1]);
    if (marker == 0xD9) return true;
    if (marker == 0xFF) {
      ++at;
      continue;
    }
    const size_t length =
        static_cast<size_t>(static_cast<uint8_t>(a_file[at + 2]) << 8 | static_cast<uint8_t>(a_file[at + 3]));
    if (length < 2 || length > a_file.size() - at - 2) return false;
    if (marker == 0xC4 && !AreCodesWithinLimits(a_file.substr(at + 4, length - 2))) return false;
    at += 2 + length;
    if (marker != 0xDA) continue;
    // Picture data follow, up to the next marker that is neither a filled-in zero nor a restart.
    while (at + 2 <= a_file.size() &&
           (a_file[at] != '\xFF' || a_file[at + 1] == 0 || (static_cast<uint8_t>(a_file[at + 1]) & 0xF8) == 0xD0)) {
      ++at;
    }
  }
  return at + 2 <= a_file.size() && a_file.substr(at, 2) == "\xFF\xD9";
}

}  // namespace

PixelRows PictureFile::Read(std::string_view a_file, std::string& a_fault) {
  const bool png = a_file.starts_with(c_pngStart);
  if (!png && !a_file.starts_with("\xFF\xD8")) return a_fault = "it is no PNG or JPEG file", PixelRows();
  if (a_file.size() > c_maxSize) return a_fault = "the file is too large", PixelRows();
  // Before the decoder sees any of it.
  if (png ? !IsWholePng(a_file) : !IsWholeJpeg(a_file)) return a_fault = "it is cut off or damaged", PixelRows();
  const auto* bytes = reinterpret_cast<const stbi_uc*>(a_file.data());
  const int size = static_cast<int>(a_file.size());

  PixelRows result;
  int channels = 0;
  if (!stbi_info_from_memory(bytes, size, &result.width, &result.height, &channels) || result.width > c_maxSide ||
      result.height > c_maxSide) {
    return a_fault = "its head is damaged, or its sides are too long", PixelRows();
  }
  const std::unique_ptr<stbi_uc, decltype(&free)> pixels(
      stbi_load_from_memory(bytes, size, &result.width, &result.height, &channels, 4), &free);
  if (!pixels) return a_fault = stbi_failure_reason(), PixelRows();
  const size_t width = static_cast<size_t>(result.width);
  const auto* rows = reinterpret_cast<const Color32*>(pixels.get());
  result.pixels.reserve(width * static_cast<size_t>(result.height));
  for (size_t row = static_cast<size_t>(result.height); row-- > 0;) {
    result.pixels.insert(result.pixels.end(), rows + row * width, rows + (row + 1) * width);
  }
  return result;
}

std::string PictureFile::WritePng(const PixelRows& a_picture) {
  const size_t rowSize = static_cast<size_t>(a_picture.width) * 4;
  std::string rows;
  rows.reserve((rowSize + 1) * static_cast<size_t>(a_picture.height));
  for (int row = a_picture.height; row-- > 0;) {
    rows += '\0';  // stored as it is, not as a difference
    rows.append(reinterpret_cast<const char*>(a_picture.pixels.data()) + static_cast<size_t>(row) * rowSize, rowSize);
  }
  uLongf packedSize = compressBound(rows.size());
  std::string packed(packedSize, '\0');
  compress2(reinterpret_cast<Bytef*>(packed.data()), &packedSize, reinterpret_cast<const Bytef*>(rows.data()),
            rows.size(), Z_BEST_SPEED);
  packed.resize(packedSize);

  std::string file(c_pngStart);
  auto add = [&file](const char* a_kind, const std::string& a_data) {
    const std::string body = a_kind + a_data;
    Append(file, static_cast<uint32_t>(a_data.size()));
    file += body;
    Append(file, Checksum(body));
  };
  std::string head;
  Append(head, static_cast<uint32_t>(a_picture.width));
  Append(head, static_cast<uint32_t>(a_picture.height));
  head += std::string("\x08\x06\0\0\0", 5);  // 8 bits each of red, green, blue and opacity
  add("IHDR", head);
  add("IDAT", packed);
  add("IEND", "");
  return file;
}

}  // namespace qorv
