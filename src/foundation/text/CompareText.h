// The sort order for lists of names that players or authors read. Letters are compared first, ignoring accents and
// case; then accents; then case, lower case first (a, A, b). ASCII symbols come before digits, and digits before all
// other characters. CompareUtf16 sorts by UTF-16 code units instead.
#pragma once

#include <compare>
#include <string_view>

namespace qorv {

std::strong_ordering CompareText(std::string_view a_left, std::string_view a_right);

}  // namespace qorv
