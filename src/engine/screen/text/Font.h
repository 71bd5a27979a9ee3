// A font for labels, loaded from a font file. The widths of letters are not hinted, so that a text has the same width
// on every device, with or without a window. Letters that are missing in the file are taken from the fallback font of
// the content, which contains Chinese and Japanese. Letters that are missing there, too, are shown as a box.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/content/Asset.h"

namespace qorv {

class Font;

// Lengths in texts are integers in 1/64 canvas units, so that sums do not depend on their order.
using TextUnits = int32_t;
inline constexpr float c_textUnit = 1.0f / 64;

// Measurements in font units, relative to the pen position on the base line.
struct Letter {
  const Font* font = nullptr;  // the font with the glyph, if it was taken from the fallback font
  uint32_t glyph = 0;
  int16_t advance = 0;
  int16_t left = 0;
  int16_t bottom = 0;
  int16_t right = 0;
  int16_t top = 0;
};

// A rendered letter: one byte per pixel, starting with the lowest row.
struct LetterPicture {
  int left = 0;  // pixels from the pen position
  int bottom = 0;
  int width = 0;
  int height = 0;
  std::vector<uint8_t> pixels;
};

class Font : public Asset {
  QORV_TYPE(Font, Asset)
 public:
  // Bold letters are widened by 1/c_boldShare of the text size. Slanted ones are sheared by c_slant/65536.
  static constexpr int c_boldShare = 24;
  static constexpr int c_slant = 0x3333;

  Font();
  ~Font() override;
  // Returns null and logs an error if the file is not a valid font.
  static Ref<Font> Read(std::string a_file, std::string a_name = "");
  // The font of labels without a font of their own. Null if the content has none.
  static Font* Default();
  // Replaces a missing font. Each letter is half as wide as the text size, and nothing is drawn.
  static const Font& Plain();

  const Letter& Find(char32_t a_character) const;
  int UnitsPerEm() const { return m_unitsPerEm; }
  // True for a bold font. Letters from the fallback font are then drawn in bold as well.
  bool IsBold() const;
  // The height of a line above and below the base line, in font units.
  int Ascent() const { return m_ascent; }
  int Descent() const { return m_descent; }

  // Converts font units to text units at the given text size.
  TextUnits Scale(int a_fontUnits, float a_size) const;

  LetterPicture Draw(uint32_t a_glyph, int a_pixelsPerEm, bool a_bold, bool a_slanted) const;

 private:
  struct File;
  Letter Load(char32_t a_character) const;
  Letter LoadFallback(char32_t a_character) const;

  std::unique_ptr<File> m_file;
  int m_unitsPerEm = 1000;
  int m_ascent = 900;
  int m_descent = 300;
  mutable std::array<Letter, 0x180> m_common;  // an advance of -1 marks letters that were not loaded yet
  mutable std::unordered_map<char32_t, Letter> m_others;
};

}  // namespace qorv
