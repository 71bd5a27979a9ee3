#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "foundation/time/DateTimeWeeksExtension.h"
#include "net/TimeUtility.h"
#include "simulation/game/FixedTimer.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/game/SyncedTimer.h"

namespace qorv {
namespace {

TEST(FixedTimer, CountsWholeTicks) {
  for (const auto& [seconds, ticks] : {std::pair{4.1, 122}, {1.999, 59}, {0.0, 0}}) {
    EXPECT_EQ(FixedTimer(TimeSpan::FromSeconds(seconds)).RemainingTicks(), ticks);
  }
  FixedTimer timer(50);
  for (int i = 0; i < 5; ++i) timer.Tick();
  EXPECT_FLOAT_EQ(timer.GetRemainingPercentage(), 0.1f);  // elapsed share
  timer.Adjust(-95);
  EXPECT_TRUE(timer.IsComplete());
  EXPECT_EQ(timer.GetRemainingTime(), TimeSpan());
  EXPECT_NEAR(timer.GetLength().TotalSeconds(), -50 / 30.0, 0.001);
  timer.Tick();
  EXPECT_EQ(timer.RemainingTicks(), -50);
}

TEST(SyncedTimer, UsesServerTime) {
  TestClock clock;
  const DateTime now = TimeUtility::Server();
  const auto after = [&](double a_seconds) {
    return SyncedTimer(now - TimeSpan::FromSeconds(a_seconds), TimeSpan::FromSeconds(4));
  };
  EXPECT_FALSE(after(0).IsComplete());
  EXPECT_TRUE(after(0).IsComplete(5.0f));
  EXPECT_FLOAT_EQ(after(1).GetRemainingPercentage(), 0.25f);  // elapsed share
  EXPECT_TRUE(after(4).IsComplete());
  EXPECT_EQ(after(4).GetRemainingTime(), TimeSpan());
  EXPECT_EQ(after(4).GetTimeSinceFinished(), TimeSpan());
  EXPECT_TRUE(SyncedExpirationDate(now).IsExpired());
}

TEST(DateTimeWeeks, BeginOnMonday) {
  const DateTime monday(1970, 1, 5, DateTimeKind::Utc);
  EXPECT_EQ(DateTimeWeeksExtension::ToWeeks(monday), 1);
  EXPECT_EQ(DateTimeWeeksExtension::ToWeeks(monday - TimeSpan::FromSeconds(0.001)), 0);
}

}  // namespace
}  // namespace qorv
