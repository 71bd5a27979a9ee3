// The current time of the game server and of the device. Game rules use the server's time.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"

namespace qorv {

struct TimeUtility {
  static DateTime Server();
  static DateTime ServerAdjusted();  // its date is the game day
  static DateTime Local();           // device time in UTC
  static DateTime LocalTimezone();
  static DateTime NewTimeFromEpoch() { return EPOCH_START; }
  // Returns the start of the game day that contains a_utcTime.
  static DateTime ApplyOffset(const DateTime& a_utcTime);
  static DateTime GetServerUTCDate() { return ApplyOffset(Server()); }
  static bool HasValidServerTime();  // true even before the first response from the server

  static const DateTime EPOCH_START;
  static int32_t s_resetTimeHourOffset;  // UTC hour at which the game day starts
};

}  // namespace qorv
