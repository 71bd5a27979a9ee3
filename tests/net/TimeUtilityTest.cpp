#include "net/TimeUtility.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "net/VTSServerTime.h"

namespace qorv {
namespace {

TEST(TimeUtility, ExtrapolatesFromTheLastServerTime) {
  TestClock clock;
  const DateTime made = Clock::Utc();
  EXPECT_EQ(TimeUtility::Server(), made + TimeSpan::FromSeconds(45));
  VTSServerTimeResponse reading;
  reading.UTCNow = DateTime(2026, 3, 5, DateTimeKind::Utc) + TimeSpan::FromHours(3);
  reading.ResetTimeHourOffset = 7;
  VTSServerTime& server = VTSServerTime::Get();
  server.HandleResponse(&reading);
  server.HandleResponse(nullptr);
  EXPECT_EQ(TimeUtility::Server(), reading.UTCNow);
  EXPECT_EQ(TimeUtility::GetServerUTCDate(), reading.UTCNow - TimeSpan::FromHours(20));

  VTSServerTimeResponse none, far, odd = reading;
  far.UTCNow = DateTime(9999, 12, 31, DateTimeKind::Utc);
  odd.ResetTimeHourOffset = INT32_MAX;
  for (const VTSServerTimeResponse* impossible : {&none, &far, &odd}) server.HandleResponse(impossible);
  EXPECT_EQ(TimeUtility::Server(), reading.UTCNow);
  EXPECT_EQ(TimeUtility::s_resetTimeHourOffset, 7);

  server.OnPaused(false);
  EXPECT_EQ(TimeUtility::Server(), reading.UTCNow);
  server.OnPaused(true);
  clock.Pass(60);
  server.OnPaused(false);
  EXPECT_EQ(TimeUtility::Server(), reading.UTCNow + TimeSpan::FromMinutes(1));
}

TEST(TimeUtility, GameDayStartsAtTheResetHour) {
  TimeUtility::s_resetTimeHourOffset = 7;
  const DateTime date(2026, 3, 5, DateTimeKind::Utc);
  const auto at = [&](int a_hours) { return date + TimeSpan::FromHours(a_hours); };
  EXPECT_EQ(TimeUtility::ApplyOffset(at(3)), at(7 - 24));
  EXPECT_EQ(TimeUtility::ApplyOffset(at(8)), at(7));
}

}  // namespace
}  // namespace qorv
