// Picture files to pixels and back. Files may come from anywhere.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/view/Color32.h"

namespace qorv {

struct PixelRows {
  int width = 0;
  int height = 0;
  std::vector<Color32> pixels;  // row by row, the lowest row first
};

class PictureFile {
 public:
  static constexpr int c_maxSide = 4096;
  static constexpr size_t c_maxSize = 64 << 20;

  // Of a whole PNG or JPEG file within the limits. Otherwise none, and a_fault says why.
  static PixelRows Read(std::string_view a_file, std::string& a_fault);
  static bool IsPng(std::string_view a_file);  // to look at
  // As the head of the file tells it, within the limits. False for what has none.
  static bool ReadSize(std::string_view a_file, int& a_width, int& a_height);
  static std::string WritePng(const PixelRows& a_picture);
};

}  // namespace qorv
