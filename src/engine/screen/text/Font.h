// A typeface for labels, read from the bytes of a font file. Widths come from the letters' own units without hinting,
// so that a text is as wide on every machine, with or without a window. Letters that the file lacks come from the
// content's fallback font, which has those of Chinese and Japanese; what that one lacks too is a box.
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

// Lengths in texts are whole 64ths of a canvas unit: sums do not depend on their order.
using TextUnits = int32_t;
inline constexpr float c_textUnit = 1.0f / 64;

// In the font's own units, from the pen on the base line.
struct Letter {
  const Font* font = nullptr;  // that has the glyph, when it is another one
  uint32_t glyph = 0;
  int16_t advance = 0;
  int16_t left = 0;
  int16_t bottom = 0;
  int16_t right = 0;
  int16_t top = 0;
};

// A letter as it is drawn: one byte for each pixel, the lowest row first.
struct LetterPicture {
  int left = 0;  // pixels from the pen
  int bottom = 0;
  int width = 0;
  int height = 0;
  std::vector<uint8_t> pixels;
};

class Font : public Asset {
  QORV_TYPE(Font, Asset)
 public:
  // Bold letters are made wider by this part of the text size, slanted ones lean by this share of 65,536.
  static constexpr int c_boldShare = 24;
  static constexpr int c_slant = 0x3333;

  Font();
  ~Font() override;
  // None when the bytes are no font; said in the log.
  static Ref<Font> Read(std::string a_file, std::string a_name = "");
  // What labels without a font of their own are written in; none when the content has none.
  static Font* Default();
  // Stands in for a missing one: every letter is half as wide as the text is high, and nothing is drawn.
  static const Font& Plain();

  const Letter& Find(char32_t a_character) const;
  int UnitsPerEm() const { return m_unitsPerEm; }
  // Letters that it borrows are drawn bold, to stand beside its own.
  bool IsHeavy() const;
  // Of a line, above and below the base line, in the font's own units.
  int Ascent() const { return m_ascent; }
  int Descent() const { return m_descent; }

  // Font units at a text size, rounded once.
  TextUnits Scale(int a_fontUnits, float a_size) const;

  LetterPicture Draw(uint32_t a_glyph, int a_pixelsPerEm, bool a_bold, bool a_slanted) const;

 private:
  struct File;
  Letter Load(char32_t a_character) const;
  Letter Borrow(char32_t a_character) const;

  std::unique_ptr<File> m_file;
  int m_unitsPerEm = 1000;
  int m_ascent = 900;
  int m_descent = 300;
  mutable std::array<Letter, 0x180> m_common;  // an advance of -1: not looked up yet
  mutable std::unordered_map<char32_t, Letter> m_others;
};

}  // namespace qorv
