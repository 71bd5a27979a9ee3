/*
 * Cuts front to back at each separator, so n separators give n + 1 views into the caller's text,
 * which must outlive them.
 */
#include "foundation/text/Split.h"

namespace qorv {

std::vector<std::string_view> Split(std::string_view a_text, char a_separator) {
  std::vector<std::string_view> parts;
  for (size_t end = a_text.find(a_separator); end != a_text.npos; end = a_text.find(a_separator)) {
    parts.push_back(a_text.substr(0, end));
    a_text.remove_prefix(end + 1);
  }
  parts.push_back(a_text);
  return parts;
}

}  // namespace qorv
