// Numbers weeks, which begin on Monday. Week 1 begins on 1970-01-05.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"

namespace qorv {

struct DateTimeWeeksExtension {
  static int32_t ToWeeks(const DateTime& a_date) {
    constexpr double c_threeDays = 259200000.0, c_week = 604800000.0;
    return static_cast<int32_t>((static_cast<double>(a_date.ToUnixMilliseconds()) + c_threeDays) / c_week);
  }
};

}  // namespace qorv
