// Converts dates to and from milliseconds since 1970-01-01 UTC, as servers send them. Throws std::out_of_range for
// times outside the years 1 to 9999.
#pragma once

#include <string_view>

#include "foundation/time/DateTime.h"

namespace qorv {

struct EpochTimeConversion_Extension {
  // Fractions are kept, with a precision of 100 nanoseconds.
  static DateTime TryParseUTC(double a_milliseconds) { return DateTime::FromUnixMilliseconds(a_milliseconds); }
  static DateTime TryParseUTC(std::string_view a_text);  // a text that is not a number counts as 0
  static DateTime TryParseLocalTime(double a_milliseconds) { return TryParseUTC(a_milliseconds).ToLocal(); }
  static DateTime TryParseLocalTime(std::string_view a_text) { return TryParseUTC(a_text).ToLocal(); }

  // Rounds toward zero. A date that is not marked as UTC counts as local time.
  static int64_t ToUnixMS(const DateTime& a_date) { return a_date.ToUnixMilliseconds(); }
};

}  // namespace qorv
