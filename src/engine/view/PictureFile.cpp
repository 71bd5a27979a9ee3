#include "engine/view/PictureFile.h"

#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstdio>

namespace qorv {

namespace {

constexpr std::string_view c_pngStart = "\x89PNG\r\n\x1a\n";

bool IsJpeg(std::string_view a_file) {
  return a_file.starts_with("\xFF\xD8");
}

bool IsSizeFine(uint32_t a_width, uint32_t a_height) {
  constexpr auto c_most = static_cast<uint32_t>(PictureFile::c_maxSide);
  return a_width > 0 && a_height > 0 && a_width <= c_most && a_height <= c_most;
}

void SetSize(PixelRows& a_picture, uint32_t a_width, uint32_t a_height) {
  a_picture.width = static_cast<int>(a_width);
  a_picture.height = static_cast<int>(a_height);
  a_picture.pixels.resize(size_t{a_width} * a_height);
}

// A negative step makes the library write the rows from bottom to top, since PixelRows starts with the lowest row.
int32_t RowStep(const PixelRows& a_picture) {
  return -a_picture.width * static_cast<int32_t>(sizeof(Color32));
}

bool ReadPng(std::string_view a_file, PixelRows& a_picture, std::string& a_fault) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  bool isRead = png_image_begin_read_from_memory(&image, a_file.data(), a_file.size());
  if (isRead && !IsSizeFine(image.width, image.height)) {
    png_image_free(&image);
    return a_fault = "the picture is too large", false;
  }
  if (isRead) {
    SetSize(a_picture, image.width, image.height);
    image.format = PNG_FORMAT_RGBA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    isRead = png_image_finish_read(&image, nullptr, a_picture.pixels.data(), RowStep(a_picture), nullptr);
  }
  if (!isRead) a_fault = image.message;
  return isRead;
}

// libjpeg reports errors with longjmp. Therefore, functions that call it must not contain objects with destructors.
struct JpegReader {
  jpeg_decompress_struct decoder{};
  jpeg_error_mgr errors{};
  jpeg_progress_mgr progress{};
  jmp_buf onFault;
  char fault[JMSG_LENGTH_MAX] = "";

  static JpegReader& Of(j_common_ptr a_decoder) { return *static_cast<JpegReader*>(a_decoder->client_data); }

  [[noreturn]] static void Fail(j_common_ptr a_decoder) {
    JpegReader& reader = Of(a_decoder);
    a_decoder->err->format_message(a_decoder, reader.fault);
    std::longjmp(reader.onFault, 1);
  }
  // Treats missing data as an error, which the library would replace by grey.
  static void OnMessage(j_common_ptr a_decoder, int a_level) {
    const int code = a_decoder->err->msg_code;
    if (a_level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER || code == JWRN_HUFF_BAD_CODE)) {
      Fail(a_decoder);
    }
  }
  // Limits the number of scans. A small progressive file could contain thousands of scans of a large picture.
  static void OnProgress(j_common_ptr a_decoder) {
    constexpr int c_mostScans = 100;
    if (reinterpret_cast<j_decompress_ptr>(a_decoder)->input_scan_number <= c_mostScans) return;
    std::snprintf(Of(a_decoder).fault, JMSG_LENGTH_MAX, "it has too many layers");
    std::longjmp(Of(a_decoder).onFault, 1);
  }

  JpegReader() {
    decoder.err = jpeg_std_error(&errors);
    decoder.client_data = this;
    errors.error_exit = &Fail;
    errors.emit_message = &OnMessage;
  }

  bool ReadHead(std::string_view a_file) {
    if (setjmp(onFault)) return false;
    jpeg_create_decompress(&decoder);
    progress.progress_monitor = &OnProgress;
    decoder.progress = &progress;
    jpeg_mem_src(&decoder, reinterpret_cast<const unsigned char*>(a_file.data()), a_file.size());
    jpeg_read_header(&decoder, TRUE);
    if (IsSizeFine(decoder.image_width, decoder.image_height)) return true;
    std::snprintf(fault, sizeof fault, "the picture is too large");
    return false;
  }
  bool Read(std::string_view a_file, PixelRows& a_picture) {
    if (!ReadHead(a_file)) return false;
    if (setjmp(onFault)) return false;
    const bool isForPrint = decoder.jpeg_color_space == JCS_CMYK || decoder.jpeg_color_space == JCS_YCCK;
    decoder.out_color_space = isForPrint ? JCS_CMYK : JCS_EXT_RGBA;
    jpeg_start_decompress(&decoder);
    SetSize(a_picture, decoder.output_width, decoder.output_height);
    while (decoder.output_scanline < decoder.output_height) {
      const size_t row = decoder.output_height - 1 - decoder.output_scanline;
      Color32* const pixels = a_picture.pixels.data() + row * decoder.output_width;
      auto* bytes = reinterpret_cast<JSAMPROW>(pixels);
      jpeg_read_scanlines(&decoder, &bytes, 1);
      if (isForPrint) MixInks(pixels, decoder.output_width);
    }
    jpeg_finish_decompress(&decoder);
    return true;
  }

  // Converts CMYK pixels, whose values are inverted (255: no ink).
  static void MixInks(Color32* a_pixels, size_t a_count) {
    for (Color32* pixel = a_pixels; pixel < a_pixels + a_count; ++pixel) {
      const auto shade = [black = pixel->a](uint8_t a_ink) { return static_cast<uint8_t>(a_ink * black / 255); };
      *pixel = Color32(shade(pixel->r), shade(pixel->g), shade(pixel->b));
    }
  }

  ~JpegReader() { jpeg_destroy_decompress(&decoder); }
};

}  // namespace

bool PictureFile::IsPng(std::string_view a_file) {
  return a_file.starts_with(c_pngStart);
}

bool PictureFile::ReadSize(std::string_view a_file, int& a_width, int& a_height) {
  constexpr size_t c_widthAt = 16;
  constexpr size_t c_headEnd = 24;
  if (a_file.size() < c_headEnd || a_file.size() > c_maxSize) return false;
  if (IsJpeg(a_file)) {
    JpegReader reader;
    if (!reader.ReadHead(a_file)) return false;
    a_width = static_cast<int>(reader.decoder.image_width);
    a_height = static_cast<int>(reader.decoder.image_height);
    return true;
  }
  if (!IsPng(a_file)) return false;
  const auto number = [&](size_t a_at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(a_file[a_at + i]);
    return value;
  };
  const uint32_t width = number(c_widthAt);
  const uint32_t height = number(c_widthAt + 4);
  if (!IsSizeFine(width, height)) return false;
  a_width = static_cast<int>(width);
  a_height = static_cast<int>(height);
  return true;
}

PixelRows PictureFile::Read(std::string_view a_file, std::string& a_fault) {
  const bool png = IsPng(a_file);
  if (!png && !IsJpeg(a_file)) return a_fault = "not a PNG or JPEG file", PixelRows();
  if (a_file.size() > c_maxSize) return a_fault = "the file is too large", PixelRows();
  PixelRows picture;
  if (png) return ReadPng(a_file, picture, a_fault) ? std::move(picture) : PixelRows();
  JpegReader reader;
  if (reader.Read(a_file, picture)) return picture;
  a_fault = reader.fault;
  return {};
}

std::string PictureFile::WritePng(const PixelRows& a_picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<uint32_t>(a_picture.width);
  image.height = static_cast<uint32_t>(a_picture.height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, '\0');
  const bool isWritten =
      png_image_write_to_memory(&image, file.data(), &size, 0, a_picture.pixels.data(), RowStep(a_picture), nullptr);
  file.resize(isWritten ? size : 0);
  return file;
}

}  // namespace qorv
