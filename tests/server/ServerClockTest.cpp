#include "server/ServerClock.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"

namespace qorv {
namespace {

TEST(ServerClock, ContinuesWhenDeviceClockIsSetBack) {
  TestClock device;
  const ServerClock clock;
  const DateTime start = clock.Now();
  device.SetUtc(start + TimeSpan::FromHours(2));
  EXPECT_EQ(clock.Now(), start + TimeSpan::FromHours(2));
  device.SetUtc(start);
  device.Pass(60);
  EXPECT_EQ(clock.Now(), start + TimeSpan::FromMinutes(121));
}

TEST(ServerClock, DoesNotJumpWhenLateDeviceClockIsCorrected) {
  TestClock device;
  const DateTime last = device.Utc();
  device.SetUtc(last - TimeSpan::FromHours(5));
  ServerClock clock(last);
  EXPECT_EQ(clock.Now(), last);
  device.Pass(60);
  device.SetUtc(last + TimeSpan::FromMinutes(2));
  EXPECT_EQ(clock.Now(), last + TimeSpan::FromMinutes(2));
  clock.Advance(TimeSpan::FromHours(1));
  EXPECT_EQ(clock.Now(), last + TimeSpan::FromMinutes(62));
}

}  // namespace
}  // namespace qorv
