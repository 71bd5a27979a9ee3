// Formats numbers for players (with Culture::Current()), and for keys, names and URLs.
//
//   F2 N0      fixed number of decimal places; N with group separators
//   x X2       hexadecimal, with a minimum number of digits; integers only
//   0000  #,##0  0.00  #.#  #0.00%  +0.00;-0.00;+0.00    patterns, optionally for positive;negative;zero
//
// Halves are rounded away from zero, based on the 7 or 15 significant digits of a float or double. An empty format
// gives the plain text (Numbers.h) with the culture's decimal separator. Invalid formats throw FormatError.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/text/Culture.h"

namespace qorv {

class Decimal;

struct FormatError : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
};

std::string FormatNumber(int32_t a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(uint32_t a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(int64_t a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(uint64_t a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(float a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(double a_value, std::string_view a_format, const Culture& a_culture = Culture::Invariant());
std::string FormatNumber(const Decimal& a_value, std::string_view a_format,
                         const Culture& a_culture = Culture::Invariant());

}  // namespace qorv
