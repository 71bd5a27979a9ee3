// A single picture with all letters that are drawn. Each letter is rendered once per size. Only used with a window.
#pragma once

#include <cstdint>

#include "foundation/math/Vectors.h"

namespace qorv {

class Font;
struct GlyphPicture;

struct GlyphPlace {
  Rect at;  // pixels from the pen position; an empty rectangle if there is nothing to draw
  Rect uv;
};

class GlyphAtlas {
 public:
  static constexpr int c_largestLetter = 256;

  // a_rim enlarges the letter on all sides, in quarters of a pixel.
  static GlyphPlace Find(const Font& a_font, uint32_t a_glyph, int a_pixels, bool a_bold, bool a_slanted,
                         int a_rim = 0);
  static constexpr int c_widestRim = 255;
  static const GlyphPicture& Picture();
  // Changes when the atlas is rebuilt. Results of earlier calls of Find are invalid then.
  static uint32_t Order();
};

}  // namespace qorv
