#include "engine/screen/text/Font.h"

#include <ft2build.h>

#include <algorithm>
#include <cmath>

#include "engine/content/Content.h"
#include "engine/content/FileForm.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include FT_FREETYPE_H
#include FT_OUTLINE_H

namespace qorv {

namespace {

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("Font", LogLevel::All);
  return channel;
}

FT_Library Library() {
  static const struct Holder {
    Holder() {
      if (FT_Init_FreeType(&library)) library = nullptr;
    }
    ~Holder() { FT_Done_FreeType(library); }
    FT_Library library = nullptr;
  } holder;
  return holder.library;
}

int16_t Short(FT_Pos a_value) {
  return static_cast<int16_t>(std::clamp<FT_Pos>(a_value, INT16_MIN, INT16_MAX));
}

}  // namespace

struct Font::File {
  ~File() {
    if (face) FT_Done_Face(face);
  }
  std::string bytes;  // used by `face`
  FT_Face face = nullptr;
};

QORV_DESCRIBE(Font) {
  type.Namespace("Engine");
  type.With(New<FileForm>(".ttf .otf", [](const ContentFile& a_file) -> Ref<EngineObject> {
    return Font::Read(a_file.bytes, a_file.name);
  }));
}

Font::Font() {
  m_common.fill(Letter{.advance = -1});
}
Font::~Font() = default;

Ref<Font> Font::Read(std::string a_file, std::string a_name) {
  auto file = std::make_unique<File>();
  file->bytes = std::move(a_file);
  const auto* bytes = reinterpret_cast<const FT_Byte*>(file->bytes.data());
  if (!Library() || FT_New_Memory_Face(Library(), bytes, static_cast<FT_Long>(file->bytes.size()), 0, &file->face) ||
      !FT_IS_SCALABLE(file->face) || file->face->units_per_EM == 0) {
    log::Final(SubSys().Error() + "\"" + a_name + "\" is not a scalable font");
    return nullptr;
  }
  Ref<Font> font = New<Font>();
  font->SetName(std::move(a_name));
  font->m_unitsPerEm = file->face->units_per_EM;
  font->m_ascent = file->face->ascender;
  font->m_descent = -file->face->descender;
  font->m_file = std::move(file);
  return font;
}

Font* Font::Default() {
  static const Ref<Font> font = [] {
    const Ref<Font> chosen = Content::Load<Font>("Fonts/Text");
    return chosen ? chosen : Content::Load<Font>("Fonts/DejaVuSans");  // shipped with the program
  }();
  return font.Get();
}

const Font& Font::Plain() {
  static const Font* const font = new Font();
  return *font;
}

const Letter& Font::Find(char32_t a_character) const {
  if (a_character < m_common.size()) {
    Letter& letter = m_common[a_character];
    if (letter.advance < 0) letter = Load(a_character);
    return letter;
  }
  auto [place, isNew] = m_others.try_emplace(a_character);
  if (isNew) place->second = Load(a_character);
  return place->second;
}

Letter Font::Load(char32_t a_character) const {
  Letter letter;
  if (!m_file) {  // a font without a file: letters are half as wide as the text size
    return {.advance = Short(m_unitsPerEm / 2), .right = Short(m_unitsPerEm / 2), .top = Short(m_unitsPerEm * 7 / 10)};
  }
  letter.glyph = FT_Get_Char_Index(m_file->face, a_character);
  if (letter.glyph == 0) {
    if (const Letter borrowed = LoadFallback(a_character); borrowed.font) return borrowed;
  }
  if (FT_Load_Glyph(m_file->face, letter.glyph, FT_LOAD_NO_SCALE)) return letter;
  const FT_Glyph_Metrics& metrics = m_file->face->glyph->metrics;
  letter.advance = std::max<int16_t>(Short(metrics.horiAdvance), 0);
  letter.left = Short(metrics.horiBearingX);
  letter.right = Short(metrics.horiBearingX + metrics.width);
  letter.top = Short(metrics.horiBearingY);
  letter.bottom = Short(metrics.horiBearingY - metrics.height);
  return letter;
}

Letter Font::LoadFallback(char32_t a_character) const {
  static const Ref<Font> fallback = Content::Load<Font>("Fonts/DroidSansFallback");
  if (!fallback || fallback.Peek() == this) return {};
  Letter letter = fallback->Find(a_character);
  if (letter.glyph == 0) return {};
  letter.font = fallback.Peek();
  for (int16_t Letter::* length : {&Letter::advance, &Letter::left, &Letter::bottom, &Letter::right, &Letter::top}) {
    letter.*length = Short(letter.*length * m_unitsPerEm / fallback->m_unitsPerEm);
  }
  return letter;
}

bool Font::IsBold() const {
  return m_file && (m_file->face->style_flags & FT_STYLE_FLAG_BOLD);
}

TextUnits Font::Scale(int a_fontUnits, float a_size) const {
  return static_cast<TextUnits>(std::lround(double{a_size} * a_fontUnits * 64 / m_unitsPerEm));
}

LetterPicture Font::Draw(uint32_t a_glyph, int a_pixelsPerEm, bool a_bold, bool a_slanted) const {
  LetterPicture picture;
  if (!m_file) return picture;
  FT_Face face = m_file->face;
  if (FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(a_pixelsPerEm)) ||
      FT_Load_Glyph(face, a_glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) ||
      face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
    return picture;
  }
  FT_Outline& outline = face->glyph->outline;
  if (a_bold) FT_Outline_Embolden(&outline, a_pixelsPerEm * 64 / c_boldShare);
  if (a_slanted) {
    FT_Matrix slant{0x10000, c_slant, 0, 0x10000};
    FT_Outline_Transform(&outline, &slant);
  }
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return picture;

  const FT_Bitmap& bitmap = face->glyph->bitmap;
  picture.left = face->glyph->bitmap_left;
  picture.width = static_cast<int>(bitmap.width);
  picture.height = static_cast<int>(bitmap.rows);
  picture.bottom = face->glyph->bitmap_top - picture.height;
  picture.pixels.reserve(size_t{bitmap.width} * bitmap.rows);
  for (int row = picture.height - 1; row >= 0; --row) {
    const uint8_t* start = bitmap.buffer + static_cast<ptrdiff_t>(row) * bitmap.pitch;
    picture.pixels.insert(picture.pixels.end(), start, start + bitmap.width);
  }
  return picture;
}

}  // namespace qorv
