// Reads and writes picture files. The files may come from an untrusted source.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/view/Color32.h"

namespace qorv {

struct PixelRows {
  int width = 0;
  int height = 0;
  std::vector<Color32> pixels;  // row by row, starting with the lowest row
};

class PictureFile {
 public:
  static constexpr int c_maxSide = 4096;
  static constexpr size_t c_maxSize = 64 << 20;

  // Decodes a PNG or JPEG file. If it is damaged or exceeds the limits, returns an empty picture and stores the reason
  // in a_fault.
  static PixelRows Read(std::string_view a_file, std::string& a_fault);
  static bool IsPng(std::string_view a_file);  // checks only the first bytes
  // Reads the size from the file's header. Returns false if there is no valid header or the size exceeds the limits.
  static bool ReadSize(std::string_view a_file, int& a_width, int& a_height);
  static std::string WritePng(const PixelRows& a_picture);
};

}  // namespace qorv
