#include "driver/screens/ContactSheet.h"

#include <algorithm>
#include <cmath>

namespace qorv {

void ContactSheet::Add(const PixelRows& a_picture) {
  PixelRows half{a_picture.width / 2, a_picture.height / 2, {}};
  for (int y = 0; y < half.height; ++y) {
    for (int x = 0; x < half.width; ++x) {
      int sums[3] = {};
      for (int i = 0; i < 4; ++i) {
        const Color32& pixel = a_picture.pixels[static_cast<size_t>((2 * y + i / 2) * a_picture.width + 2 * x + i % 2)];
        sums[0] += pixel.r;
        sums[1] += pixel.g;
        sums[2] += pixel.b;
      }
      half.pixels.emplace_back(static_cast<uint8_t>(sums[0] / 4), static_cast<uint8_t>(sums[1] / 4),
                               static_cast<uint8_t>(sums[2] / 4));
    }
  }
  m_pictures.push_back(std::move(half));
}

PixelRows ContactSheet::Make() const {
  if (m_pictures.empty()) return {};
  constexpr int c_gap = 4;
  const int width = m_pictures[0].width + c_gap;
  const int height = m_pictures[0].height + c_gap;
  const int count = static_cast<int>(m_pictures.size());
  const int columns = std::max(
      static_cast<int>(std::lround(std::sqrt(static_cast<float>(count * height) / static_cast<float>(width)))), 1);
  const int rows = (count + columns - 1) / columns;
  PixelRows sheet{columns * width, rows * height, {}};
  sheet.pixels.resize(static_cast<size_t>(sheet.width) * static_cast<size_t>(sheet.height), Color32(24, 22, 40));
  for (int i = 0; i < count; ++i) {
    const PixelRows& picture = m_pictures[static_cast<size_t>(i)];
    const int left = i % columns * width;
    const int low = (rows - 1 - i / columns) * height;
    for (int y = 0; y < picture.height; ++y) {
      std::copy_n(picture.pixels.begin() + y * picture.width, picture.width,
                  sheet.pixels.begin() + (low + y) * sheet.width + left);
    }
  }
  return sheet;
}

}  // namespace qorv
