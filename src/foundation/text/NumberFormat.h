// Numbers written by a format: for the player (with Culture::Current()), for keys, names and addresses.
//
//   F2 N0      fixed places; N also with group signs
//   x X2       hexadecimal, at least so many digits; whole numbers only
//   0000  #,##0  0.00  #.#  #0.00%  +0.00;-0.00;+0.00    digits by pattern, for positive;negative;zero
//
// Halves go away from zero, seen on the 7 or 15 digits that a float or double is good for. An empty format gives the
// plain text (Numbers.h) with the culture's decimal sign. A format that is none of these throws FormatError.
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
