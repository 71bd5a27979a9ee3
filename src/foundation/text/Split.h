// Cuts texts such as "1,4,2,6" into their parts, without copying them.
#pragma once

#include <string_view>
#include <vector>

namespace qorv {

// The parts between the separators, empty ones too; a text without one is a single part.
std::vector<std::string_view> Split(std::string_view a_text, char a_separator);

}  // namespace qorv
