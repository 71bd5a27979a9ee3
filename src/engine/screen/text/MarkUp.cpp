#include "engine/screen/text/MarkUp.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>

#include "foundation/patterns/Pattern.h"
#include "foundation/text/Letters.h"
#include "foundation/text/Numbers.h"

namespace qorv {

namespace {

enum class TagKind { Bold, Slanted, Size, Color };

struct Tag {
  int first;
  int end;
  TagKind kind;
  bool closes;
  bool pairs = false;  // has a matching opening or closing tag
  float size = 0;
  Color color{};
};

constexpr int c_longestTag = 32;
constexpr float c_largestSize = 500;

struct NamedColor {
  std::string_view name;
  uint32_t value;
};
constexpr NamedColor c_colors[] = {
    {"aqua", 0x00ffff},  {"black", 0x000000},   {"blue", 0x0000ff},   {"brown", 0xa52a2a},     {"cyan", 0x00ffff},
    {"darkblue", 0xa0},  {"fuchsia", 0xff00ff}, {"gray", 0x808080},   {"green", 0x008000},     {"grey", 0x808080},
    {"lime", 0x00ff00},  {"magenta", 0xff00ff}, {"maroon", 0x800000}, {"lightblue", 0xadd8e6}, {"navy", 0x000080},
    {"olive", 0x808000}, {"orange", 0xffa500},  {"purple", 0x800080}, {"red", 0xff0000},       {"silver", 0xc0c0c0},
    {"teal", 0x008080},  {"white", 0xffffff},   {"yellow", 0xffff00},
};

Color FromBytes(uint32_t a_value) {
  auto share = [a_value](int a_shift) { return static_cast<float>(a_value >> a_shift & 0xff) / 255; };
  return {share(24), share(16), share(8), share(0)};
}

std::optional<Color> ReadColor(std::string_view a_text) {
  if (a_text.starts_with('#')) {
    uint32_t value;
    if (!TryParseHex(a_text.substr(1), value)) return std::nullopt;
    if (a_text.size() == 7) return FromBytes(value << 8 | 0xff);
    if (a_text.size() == 9) return FromBytes(value);
    return std::nullopt;
  }
  for (const NamedColor& color : c_colors) {
    if (color.name == a_text) return FromBytes(color.value << 8 | 0xff);
  }
  return std::nullopt;
}

// Parses the tag that starts with the "<" at a_start. Returns std::nullopt if it is not a valid tag.
std::optional<Tag> ReadTag(std::u16string_view a_text, size_t a_start) {
  const size_t end = a_text.substr(0, a_start + c_longestTag).find(u'>', a_start);
  if (end == std::u16string_view::npos) return std::nullopt;
  std::string inside;
  for (char16_t unit : a_text.substr(a_start + 1, end - a_start - 1)) {
    if (unit >= 0x80) return std::nullopt;
    inside += static_cast<char>(unit);
  }
  inside = ToLower(inside);

  Tag tag{.first = static_cast<int>(a_start), .end = static_cast<int>(end) + 1, .kind = TagKind::Bold, .closes = false};
  std::string_view name = inside;
  tag.closes = name.starts_with('/');
  if (tag.closes) name.remove_prefix(1);
  std::string_view value;
  if (const size_t equals = name.find('='); equals != std::string_view::npos && !tag.closes) {
    value = name.substr(equals + 1);
    name = name.substr(0, equals + 1);
  }
  if (name == "b") return tag;
  if (name == "i") {
    tag.kind = TagKind::Slanted;
  } else if (name == (tag.closes ? "size" : "size=")) {
    tag.kind = TagKind::Size;
    if (!tag.closes && (!TryParse(value, tag.size) || !(tag.size >= 1 && tag.size <= c_largestSize)))
      return std::nullopt;
  } else if (name == (tag.closes ? "color" : "color=")) {
    tag.kind = TagKind::Color;
    if (!tag.closes) {
      const std::optional<Color> color = ReadColor(value);
      if (!color) return std::nullopt;
      tag.color = *color;
    }
  } else {
    return std::nullopt;
  }
  return tag;
}

// Matches each closing tag with the nearest open one of its kind. Tags that were opened in between remain text.
void Pair(std::vector<Tag>& a_tags) {
  std::vector<size_t> open;
  std::map<TagKind, int> openOf;  // avoids searching for a tag that is not open
  for (size_t i = 0; i < a_tags.size(); ++i) {
    if (!a_tags[i].closes) {
      open.push_back(i);
      ++openOf[a_tags[i].kind];
      continue;
    }
    if (openOf[a_tags[i].kind] == 0) continue;
    const auto partner =
        std::find_if(open.rbegin(), open.rend(), [&](size_t a_open) { return a_tags[a_open].kind == a_tags[i].kind; });
    a_tags[*partner].pairs = a_tags[i].pairs = true;
    const auto first = std::prev(partner.base());
    for (auto dropped = first; dropped != open.end(); ++dropped) --openOf[a_tags[*dropped].kind];
    open.erase(first, open.end());
  }
}

void Apply(const Tag& a_tag, TextSpan& a_look) {
  switch (a_tag.kind) {
    case TagKind::Bold:
      a_look.bold = true;
      break;
    case TagKind::Slanted:
      a_look.slanted = true;
      break;
    case TagKind::Size:
      a_look.size = a_tag.size;
      break;
    case TagKind::Color:
      a_look.isColored = true;
      a_look.color = a_tag.color;
      break;
  }
}

}  // namespace

std::vector<TextSpan> ReadMarkUp(std::u16string_view a_text) {
  std::vector<Tag> tags;
  for (size_t i = a_text.find(u'<'); i != std::u16string_view::npos; i = a_text.find(u'<', i + 1)) {
    if (std::optional<Tag> tag = ReadTag(a_text, i)) tags.push_back(*tag);
  }
  Pair(tags);

  std::vector<TextSpan> spans;
  std::vector<TextSpan> looks{TextSpan()};  // the styles of the open tags, the innermost last
  int place = 0;
  auto addUntil = [&](int a_end) {
    if (a_end <= place) return;
    TextSpan span = looks.back();
    span.first = place;
    span.end = a_end;
    spans.push_back(span);
  };
  for (const Tag& tag : tags) {
    if (!tag.pairs) continue;
    addUntil(tag.first);
    place = tag.end;
    if (tag.closes) {
      looks.pop_back();
    } else {
      looks.push_back(looks.back());
      Apply(tag, looks.back());
    }
  }
  addUntil(static_cast<int>(a_text.size()));
  return spans;
}

// Inserts an invisible character after each of a_signs, so that they have no special meaning.
static std::string EscapeSigns(std::string_view a_text, std::string_view a_signs) {
  std::string text;
  for (const char letter : a_text) {
    text += letter;
    if (a_signs.find(letter) != a_signs.npos) text += "\ufeff";
  }
  return text;
}

std::string EscapeTags(std::string_view a_text) {
  return EscapeSigns(a_text, "<]#$&{}%\\");
}

// Also removes tags without a partner. The result may contain new tags, so these are disabled.
std::string RemoveTags(std::string_view a_text) {
  static const Pattern c_tag("</?(?:b|i|size|color)(?:=[^<>]{0,30})?>", Pattern::IgnoreCase);
  std::string words;
  for (const std::string_view piece : c_tag.Split(a_text)) words += piece;
  return EscapeSigns(words, "<");
}

}  // namespace qorv
