#include "foundation/json/JsonError.h"

#include <fmt/format.h>

namespace qorv {

JsonError::JsonError(const std::string& a_message) : std::runtime_error(a_message) {}

JsonError::JsonError(const std::string& a_message, std::string_view a_text, size_t a_offset)
    : JsonError(a_message, Find(a_text, a_offset)) {}

JsonError::JsonError(const std::string& a_message, Place a_place)
    : std::runtime_error(fmt::format("{} (line {}, column {})", a_message, a_place.line, a_place.column)),
      m_line(a_place.line),
      m_column(a_place.column) {}

JsonError::Place JsonError::Find(std::string_view a_text, size_t a_offset) {
  Place place{1, 1};
  for (const char c : a_text.substr(0, a_offset)) {
    if (c == '\n') {
      ++place.line;
      place.column = 1;
    } else if ((c & 0xC0) != 0x80) {  // the first byte of a UTF-8 character
      ++place.column;
    }
  }
  return place;
}

}  // namespace qorv
