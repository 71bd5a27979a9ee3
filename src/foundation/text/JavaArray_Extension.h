// Reads lists of indexes in the format of the online services: "[3-7, 10]".
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace qorv {

struct JavaArray_Extension {
  // Returns the first and last index of each range. They are equal for a single index, and 0 for text that is not a
  // number. Returns nullopt if the text is too short to hold anything between its brackets.
  static std::optional<std::vector<std::pair<int64_t, int64_t>>> TryParseJavaIndexes(std::string_view a_text);
};

}  // namespace qorv
