#include "store/offers/News.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "services/login/LoginData.h"

namespace qorv {
namespace {

struct NewsTest : testing::Test {
  TestClock clock;

  static void SetEdition(const DateTime& a_time) {
    LoginData account;
    account.SetDailyNewsUpdateTimeSecs(static_cast<int32_t>(a_time.ToUnixMilliseconds() / 1000));
    account.SaveToStorage("C");
  }
  static DateTime On(int a_year, int a_month, int a_day, int a_hour, int a_minute) {
    return DateTime(a_year, a_month, a_day, a_hour, a_minute, 0, DateTimeKind::Utc);
  }
};

TEST_F(NewsTest, EachEditionIsNewOnce) {
  EXPECT_TRUE(News::IsNewsFresh("C", false));  // unknown account
  LoginData().SaveToStorage("C");
  EXPECT_FALSE(News::IsNewsFresh("C", true));  // there is no news
  SetEdition(On(2019, 12, 1, 0, 0));
  EXPECT_TRUE(News::IsNewsFresh("C", false));
  News::SaveViewed("C");
  EXPECT_FALSE(News::IsNewsFresh("C", true));
  SetEdition(clock.Utc() + TimeSpan::FromSeconds(1));
  EXPECT_TRUE(News::IsNewsFresh("C", false));
  SetEdition(On(2019, 12, 1, 0, 0));
  EXPECT_TRUE(News::Delete("C"));
  EXPECT_FALSE(News::Delete("C"));
  EXPECT_TRUE(News::IsNewsFresh("C", false));
}

// Days and years are based on the device's time zone.
TEST_F(NewsTest, NewsIsNewAgainInNewYear) {
  clock.SetZone(TimeSpan::FromHours(2));
  SetEdition(On(2020, 6, 1, 0, 0));
  News::SetViewedTime("C", On(2020, 12, 31, 21, 50));
  clock.SetUtc(On(2020, 12, 31, 21, 59));
  EXPECT_FALSE(News::IsNewsFresh("C", true));
  clock.SetUtc(On(2020, 12, 31, 22, 10));  // 00:10 local time
  EXPECT_TRUE(News::IsNewsFresh("C", false));

  News::SetViewedTime("C", On(2021, 3, 5, 6, 0));
  clock.SetUtc(On(2021, 3, 5, 21, 59));
  EXPECT_FALSE(News::IsNewsFresh("C", true));
  clock.SetUtc(On(2021, 3, 5, 22, 1));
  EXPECT_TRUE(News::IsNewsFresh("C", true));
  EXPECT_FALSE(News::IsNewsFresh("C", false));
}

}  // namespace
}  // namespace qorv
