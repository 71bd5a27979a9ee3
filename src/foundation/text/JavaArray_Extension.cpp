/*
 * Turns a list of indexes into pairs: it drops the first and last character, whatever they are,
 * splits the rest at commas and spaces, then each part at its hyphen. "[3-7, 10]" gives (3, 7) and
 * (10, 10).
 */
#include "foundation/text/JavaArray_Extension.h"

#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"

namespace qorv {

std::optional<std::vector<std::pair<int64_t, int64_t>>> JavaArray_Extension::TryParseJavaIndexes(
    std::string_view a_text) {
  if (a_text.size() < 3) return std::nullopt;
  std::vector<std::pair<int64_t, int64_t>> ranges;
  a_text = a_text.substr(1, a_text.size() - 2);
  for (const std::string_view part : String_Extension::Split(a_text, {",", " "}, SplitOptions::DropEmpty)) {
    const std::vector<std::string_view> ends = String_Extension::Split(part, "-");
    int64_t first = 0, last = 0;
    TryParse(ends[0], first);
    if (ends.size() == 2) {
      TryParse(ends[1], last);
    } else {
      last = first;
    }
    ranges.emplace_back(first, last);
  }
  return ranges;
}

}  // namespace qorv
