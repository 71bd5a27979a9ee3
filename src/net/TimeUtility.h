// The clocks that the game's rules run on: the game server's, and the device's where the latter is meant.
#pragma once

#include <cstdint>

#include "foundation/time/DateTime.h"

namespace qorv {

struct TimeUtility {
  static DateTime Server();
  static DateTime ServerAdjusted();  // its date is the game day
  static DateTime Local();           // of the device, in UTC
  static DateTime LocalTimezone();
  static DateTime NewTimeFromEpoch() { return EPOCH_START; }
  // The start of the game day in which the time lies.
  static DateTime ApplyOffset(const DateTime& a_utcTime);
  static DateTime GetServerUTCDate() { return ApplyOffset(Server()); }
  static bool HasValidServerTime();  // the clock exists

  static const DateTime EPOCH_START;
  static int32_t s_resetTimeHourOffset;  // the hour at which the game day starts
};

}  // namespace qorv
