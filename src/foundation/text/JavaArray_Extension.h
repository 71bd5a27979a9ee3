// Lists of places as the maker's services send them: "[3-7, 10]".
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace qorv {

struct JavaArray_Extension {
  // First and last place of each range; a single place is both, and what is no number is 0. None for a text that is too
  // short to hold anything between its brackets.
  static std::optional<std::vector<std::pair<int64_t, int64_t>>> TryParseJavaIndexes(std::string_view a_text);
};

}  // namespace qorv
