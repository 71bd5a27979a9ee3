// All letters that are drawn, in one picture: a letter is drawn once for each size that it is seen in. Made only for
// a window.
#pragma once

#include <cstdint>

#include "foundation/math/Vectors.h"

namespace qorv {

class Font;
struct GlyphPicture;

struct GlyphPlace {
  Rect at;  // pixels from the pen; without a size: nothing to draw
  Rect uv;
};

class GlyphAtlas {
 public:
  static constexpr int c_largestLetter = 256;

  // With a rim it is a letter that is grown by so many quarters of a pixel on all sides.
  static GlyphPlace Find(const Font& a_font, uint32_t a_glyph, int a_pixels, bool a_bold, bool a_slanted,
                         int a_rim = 0);
  static constexpr int c_widestRim = 255;
  static const GlyphPicture& Picture();
  // Another number: letters found before lie elsewhere now.
  static uint32_t Order();
};

}  // namespace qorv
