// The one order of every list of names that players or authors read: letters first, accents and case aside; then
// accents; then small before large (a, B, C). Digits come before letters, signs before digits. Order by 16-bit units
// is CompareUtf16.
#pragma once

#include <compare>
#include <string_view>

namespace qorv {

std::strong_ordering CompareText(std::string_view a_left, std::string_view a_right);

}  // namespace qorv
