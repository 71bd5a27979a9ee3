// Between dates and milliseconds since 1970-01-01 UTC, the time of all servers. A number beyond the years 1 to 9999
// throws std::out_of_range.
#pragma once

#include <string_view>

#include "foundation/time/DateTime.h"

namespace qorv {

struct EpochTimeConversion_Extension {
  // Fractions count to 100 nanoseconds.
  static DateTime TryParseUTC(double a_milliseconds) { return DateTime::FromUnixMilliseconds(a_milliseconds); }
  static DateTime TryParseUTC(std::string_view a_text);  // a text that is no number counts as 0
  static DateTime TryParseLocalTime(double a_milliseconds) { return TryParseUTC(a_milliseconds).ToLocal(); }
  static DateTime TryParseLocalTime(std::string_view a_text) { return TryParseUTC(a_text).ToLocal(); }

  // Cut toward zero. A date that is not marked as UTC is one of the device's local time.
  static int64_t ToUnixMS(const DateTime& a_date) { return a_date.ToUnixMilliseconds(); }
};

}  // namespace qorv
