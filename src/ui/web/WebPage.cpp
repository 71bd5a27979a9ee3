#include "ui/web/WebPage.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "foundation/text/Letters.h"
#include "foundation/text/Utf16.h"

namespace qorv {
namespace {

constexpr std::string_view c_white = " \t\r\n\f";

// Decodes the name of an HTML entity, such as "amp", "#8217" or "#x2019". Returns 0 if it is unknown.
char32_t ReadEntity(std::string_view a_name) {
  constexpr std::pair<std::string_view, char32_t> c_named[] = {
      {"amp", U'&'},  {"lt", U'<'},    {"gt", U'>'},    {"quot", U'"'},   {"apos", U'\''},
      {"nbsp", U' '}, {"ndash", U'–'}, {"mdash", U'—'}, {"hellip", U'…'}, {"rsquo", U'’'},
      {"copy", U'©'}, {"ldquo", U'“'}, {"rdquo", U'”'}, {"euro", U'€'},   {"lsquo", U'‘'}};
  for (const auto& [name, letter] : c_named) {
    if (a_name == name) return letter;
  }
  if (!a_name.starts_with('#')) return 0;
  a_name.remove_prefix(1);
  const bool isHex = a_name.starts_with('x') || a_name.starts_with('X');
  if (isHex) a_name.remove_prefix(1);
  uint32_t number = 0;
  const char* end = a_name.data() + a_name.size();
  const auto [last, error] = std::from_chars(a_name.data(), end, number, isHex ? 16 : 10);
  const bool isLetter = error == std::errc() && last == end && number >= 0x20 && number < 0x110000 &&
                        (number < 0xD800 || number > 0xDFFF);
  return isLetter ? number : 0;
}

std::string Decode(std::string_view a_text) {
  constexpr size_t c_longest = 10;
  std::string text;
  while (!a_text.empty()) {
    const size_t start = std::min(a_text.find('&'), a_text.size());
    text += a_text.substr(0, start);
    a_text.remove_prefix(start);
    const size_t end = a_text.substr(0, c_longest).find(';');
    const char32_t letter = end == std::string_view::npos ? 0 : ReadEntity(a_text.substr(1, end - 1));
    if (a_text.empty()) break;
    letter ? AppendCharacter(text, letter) : text.push_back('&');
    a_text.remove_prefix(letter ? end + 1 : 1);
  }
  return text;
}

std::string Trimmed(std::string_view a_text) {
  const size_t first = std::min(a_text.find_first_not_of(' '), a_text.size());
  const size_t last = a_text.find_last_not_of(' ');
  return std::string(a_text.substr(first, last == std::string_view::npos ? 0 : last + 1 - first));
}

std::string Attribute(std::string_view a_tag, std::string_view a_name) {
  std::string lower(a_tag);  // lower-cases only ASCII, so that positions in both strings are equal
  for (char& letter : lower) {
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  }
  for (size_t at = lower.find(a_name); at != std::string::npos; at = lower.find(a_name, at + 1)) {
    size_t value = lower.find_first_not_of(c_white, at + a_name.size());
    if (c_white.find(lower[at - 1]) == std::string::npos || value == std::string::npos || lower[value] != '=') continue;
    value = lower.find_first_not_of(c_white, value + 1);
    if (value == std::string::npos) return "";
    const bool isQuoted = lower[value] == '"' || lower[value] == '\'';
    const size_t end = isQuoted ? lower.find(lower[value], value + 1) : lower.find_first_of(c_white, value);
    value += isQuoted;
    return Trimmed(Decode(a_tag.substr(value, std::min(end, a_tag.size()) - value)));
  }
  return "";
}

bool BreaksLine(std::string_view a_element) {
  constexpr std::string_view c_blocks[] = {
      "address", "article", "aside", "blockquote", "body", "br",     "dd",    "div", "dl", "dt",   "fieldset", "footer",
      "form",    "h1",      "h2",    "h3",         "h4",   "h5",     "h6",    "hr",  "li", "main", "nav",      "ol",
      "option",  "p",       "pre",   "section",    "td",   "header", "table", "th",  "tr", "ul"};
  return std::ranges::count(c_blocks, a_element) != 0;
}

// Whether a new line that begins with this element belongs to the same paragraph.
bool ContinuesParagraph(std::string_view a_element) {
  constexpr std::string_view c_parts[] = {"br", "li", "option", "td", "th", "tr"};
  return std::ranges::count(c_parts, a_element) != 0;
}

bool IsHeading(std::string_view a_element) {
  return a_element.size() == 2 && a_element[0] == 'h' && a_element[1] >= '1' && a_element[1] <= '6';
}

class Reader {
 public:
  explicit Reader(std::string_view a_html) : m_rest(a_html) {}

  WebPage Read() {
    while (!m_rest.empty()) {
      const size_t tag = StartOfTag();
      Add(Decode(m_rest.substr(0, tag)));
      m_rest.remove_prefix(tag);
      if (!m_rest.empty()) ReadTag();
    }
    EndLink();
    EndLine();
    if (m_page.title.empty() && !m_lines.empty()) m_page.title = m_lines.front().text;
    // Removes the first line if it repeats the title, as on most pages.
    if (!m_lines.empty() && m_lines.front().text == m_page.title) m_lines.erase(m_lines.begin());
    for (const Line& line : m_lines) {
      if (line.isFirst || m_page.paragraphs.empty()) {
        m_page.paragraphs.push_back({line.text, line.isHeading});
      } else {
        m_page.paragraphs.back().text += "\n" + line.text;
      }
    }
    return std::move(m_page);
  }

 private:
  struct Line {
    std::string text;
    bool isFirst;  // of its paragraph
    bool isHeading;
  };

  size_t StartOfTag() const {
    for (size_t at = m_rest.find('<'); at != std::string_view::npos; at = m_rest.find('<', at + 1)) {
      const char next = at + 1 < m_rest.size() ? m_rest[at + 1] : ' ';
      if (next == '/' || next == '!' || next == '?' || (next >= 'a' && next <= 'z') || (next >= 'A' && next <= 'Z')) {
        return at;
      }
    }
    return m_rest.size();
  }

  std::string_view Take(std::string_view a_end) {
    const size_t end = m_rest.find(a_end);
    const std::string_view taken = m_rest.substr(0, end);
    m_rest.remove_prefix(end == std::string_view::npos ? m_rest.size() : end + a_end.size());
    return taken;
  }

  void ReadTag() {
    if (m_rest.starts_with("<!--")) {
      Take("-->");
      return;
    }
    const std::string_view tag = Take(">").substr(1);
    const bool isEnd = tag.starts_with('/');
    const std::string element = ToLower(tag.substr(isEnd, tag.find_first_of(" \t\r\n\f/", isEnd) - isEnd));
    if (!isEnd && (element == "script" || element == "style" || element == "title")) {
      const std::string_view inside = TakeElement(element);
      if (element == "title") m_page.title = Plain(Decode(inside));
      return;
    }
    if (element == "a") EndLink();
    if (BreaksLine(element)) {
      EndLine();
      if (!ContinuesParagraph(element)) {
        m_isFirst = true;
        m_isHeading = !isEnd && IsHeading(element);
      }
    }
    if (element == "a" && !isEnd) m_address = Attribute(tag, "href");
    if (element == "li" && !isEnd) m_mark = "• ";
  }

  std::string_view TakeElement(const std::string& a_name) {
    const std::string_view inside = m_rest;
    size_t length = 0;
    while (!m_rest.empty()) {
      length = inside.size() - m_rest.size() + Take("</").size();
      if (ToLower(m_rest.substr(0, a_name.size())) == a_name) break;
    }
    Take(">");
    return inside.substr(0, length);
  }

  static std::string Plain(std::string_view a_text) {
    std::string text;
    for (const char letter : a_text) {
      const bool isWhite = c_white.find(letter) != std::string_view::npos;
      if (!isWhite) text += letter;
      if (isWhite && !text.ends_with(' ')) text += ' ';
    }
    return Trimmed(text);
  }

  void Add(std::string_view a_text) {
    m_line += a_text;
    if (m_address.empty()) {
      m_hasWords |= a_text.find_first_not_of(c_white) != std::string_view::npos;
    } else {
      m_caption += a_text;
    }
  }

  void EndLink() {
    const std::string caption = Plain(std::exchange(m_caption, {}));
    const std::string address = std::exchange(m_address, {});
    if (!address.empty()) m_page.links.push_back({caption.empty() ? address : caption, address});
  }

  // Skips lines that contain only links, because links are displayed as buttons.
  void EndLine() {
    const std::string line = Plain(std::exchange(m_line, {}));
    const std::string mark = line.empty() ? "" : std::exchange(m_mark, {});
    if (std::exchange(m_hasWords, false)) {
      m_lines.push_back({mark + line, std::exchange(m_isFirst, false), m_isHeading});
    }
  }

  std::string_view m_rest;
  WebPage m_page;
  std::vector<Line> m_lines;
  std::string m_line;
  std::string m_mark;
  bool m_hasWords = false;
  bool m_isFirst = true;
  bool m_isHeading = false;
  std::string m_address;  // of the current link
  std::string m_caption;
};

}  // namespace

WebPage WebPage::Read(std::string_view a_html) {
  return Reader(a_html).Read();
}

}  // namespace qorv
