#include "engine/screen/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <unordered_map>

#include "engine/screen/ScreenDrawing.h"
#include "engine/screen/text/Font.h"

namespace qorv {

namespace {

constexpr int c_firstSide = 512;
constexpr int c_largestSide = 4096;
constexpr int c_gap = 1;  // transparent pixels around each letter, so that filtering does not blend neighbours

struct Atlas {
  Atlas() { Clear(c_firstSide); }

  void Clear(int a_side) {
    picture.width = picture.height = a_side;
    picture.pixels.assign(static_cast<size_t>(a_side) * static_cast<size_t>(a_side), 0);
    picture.rowChanges.assign(static_cast<size_t>(a_side), ++picture.change);
    places.clear();
    x = y = c_gap;
    shelf = 0;
    ++order;
  }

  // Finds space for a letter. Letters are placed in rows, each as high as its highest letter. Returns false if the
  // picture is full.
  bool Place(int a_width, int a_height) {
    if (x + a_width + c_gap > picture.width) {
      x = c_gap;
      y += shelf + c_gap;
      shelf = 0;
    }
    shelf = std::max(shelf, a_height);
    return y + a_height + c_gap <= picture.height;
  }

  GlyphPicture picture;
  std::unordered_map<uint64_t, GlyphPlace> places;
  int x = 0;
  int y = 0;
  int shelf = 0;
  uint32_t order = 0;
};

Atlas& TheAtlas() {
  static Atlas atlas;
  return atlas;
}

// Enlarges a letter by combining copies that are shifted in eight directions.
LetterPicture Grow(const LetterPicture& a_letter, float a_by) {
  const int reach = static_cast<int>(std::ceil(a_by)) + 1;
  LetterPicture grown{.left = a_letter.left - reach,
                      .bottom = a_letter.bottom - reach,
                      .width = a_letter.width + 2 * reach,
                      .height = a_letter.height + 2 * reach,
                      .pixels = {}};
  grown.pixels.assign(static_cast<size_t>(grown.width) * static_cast<size_t>(grown.height), 0);
  auto inkAt = [&](int a_x, int a_y) {
    const bool isInside = a_x >= 0 && a_y >= 0 && a_x < a_letter.width && a_y < a_letter.height;
    return isInside ? static_cast<float>(a_letter.pixels[static_cast<size_t>(a_y * a_letter.width + a_x)]) : 0;
  };
  for (int side = 0; side < 8; ++side) {
    const float angle = static_cast<float>(side) * std::numbers::pi_v<float> / 4;
    const float right = static_cast<float>(reach) + a_by * std::cos(angle);
    const float up = static_cast<float>(reach) + a_by * std::sin(angle);
    const int x = static_cast<int>(right);
    const int y = static_cast<int>(up);
    const float xShare = right - static_cast<float>(x);
    const float yShare = up - static_cast<float>(y);
    for (int row = 0; row < grown.height; ++row) {
      for (int column = 0; column < grown.width; ++column) {
        const float ink =
            Lerp(Lerp(inkAt(column - x, row - y), inkAt(column - x - 1, row - y), xShare),
                 Lerp(inkAt(column - x, row - y - 1), inkAt(column - x - 1, row - y - 1), xShare), yShare);
        uint8_t& pixel = grown.pixels[static_cast<size_t>(row * grown.width + column)];
        pixel = static_cast<uint8_t>(std::lround(255 - static_cast<float>(255 - pixel) * (1 - ink / 255)));
      }
    }
  }
  return grown;
}

}  // namespace

GlyphPlace GlyphAtlas::Find(const Font& a_font, uint32_t a_glyph, int a_pixels, bool a_bold, bool a_slanted,
                            int a_rim) {
  Atlas& atlas = TheAtlas();
  const uint64_t key = uint64_t{a_font.Id()} << 40 | uint64_t(a_rim & 0xff) << 32 | (a_glyph & 0xffff) << 12 |
                       static_cast<uint32_t>(a_pixels) << 2 | static_cast<uint32_t>(a_bold) << 1 |
                       static_cast<uint32_t>(a_slanted);
  if (const auto found = atlas.places.find(key); found != atlas.places.end()) return found->second;

  LetterPicture letter = a_font.Draw(a_glyph, a_pixels, a_bold, a_slanted);
  if (a_rim > 0 && !letter.pixels.empty()) letter = Grow(letter, static_cast<float>(a_rim) / 4);
  GlyphPlace place;
  if (!letter.pixels.empty()) {
    if (!atlas.Place(letter.width, letter.height)) {
      atlas.Clear(std::min(atlas.picture.width * 2, c_largestSide));
      if (!atlas.Place(letter.width, letter.height)) return place;
    }
    GlyphPicture& picture = atlas.picture;
    for (int row = 0; row < letter.height; ++row) {
      const auto from = letter.pixels.begin() + static_cast<ptrdiff_t>(row) * letter.width;
      std::copy(from, from + letter.width,
                picture.pixels.begin() + static_cast<ptrdiff_t>(atlas.y + row) * picture.width + atlas.x);
    }
    std::fill_n(picture.rowChanges.begin() + atlas.y, letter.height, ++picture.change);
    const auto side = static_cast<float>(picture.width);
    const auto width = static_cast<float>(letter.width);
    const auto height = static_cast<float>(letter.height);
    place.at = {static_cast<float>(letter.left), static_cast<float>(letter.bottom), width, height};
    place.uv = {static_cast<float>(atlas.x) / side, static_cast<float>(atlas.y) / side, width / side, height / side};
    atlas.x += letter.width + c_gap;
  }
  atlas.places.emplace(key, place);
  return place;
}

const GlyphPicture& GlyphAtlas::Picture() {
  return TheAtlas().picture;
}

uint32_t GlyphAtlas::Order() {
  return TheAtlas().order;
}

}  // namespace qorv
