#include "foundation/time/DateTime.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>
#include <stdexcept>

#include "foundation/time/TimeZone.h"

namespace qorv {
namespace {

constexpr TimeSpan c_day(TimeSpan::c_ticksPerDay);
constexpr TimeSpan c_hour(TimeSpan::c_ticksPerHour);

void UseDeviceZone(const char* a_rules) {
  setenv("TZ", a_rules, 1);
  TimeZone::SetLocal(TimeZone::Device());
}

TEST(DateTime, MatchesCalendar) {
  EXPECT_EQ((DateTime(2024, 2, 29) + TimeSpan(366, 0, 0, 0)).ToText("yyyy-MM-dd"), "2025-03-01");

  // Compares every day of the years 1 to 9999 with a calendar that is counted up here.
  int year = 1, month = 1, day = 1, dayOfYear = 1;
  for (int64_t i = 0; i <= DateTime::c_maxTicks / TimeSpan::c_ticksPerDay; ++i) {
    DateTime date(i * TimeSpan::c_ticksPerDay);
    ASSERT_TRUE(date.Year() == year && date.Month() == month && date.Day() == day) << i;
    ASSERT_EQ(date.DayOfYear(), dayOfYear) << i;
    ASSERT_EQ(DateTime(year, month, day), date) << i;
    ++dayOfYear;
    if (++day <= DateTime::DaysInMonth(year, month)) continue;
    day = 1;
    if (++month <= 12) continue;
    month = 1;
    dayOfYear = 1;
    ++year;
  }
  EXPECT_EQ(year, 10000);
}

TEST(DateTime, ReturnsParts) {
  DateTime date(2026, 3, 7, 14, 5, 9, DateTimeKind::Utc);
  EXPECT_EQ(date.DayOfWeek(), DayOfWeek::Saturday);
  EXPECT_EQ(date.Date(), DateTime(2026, 3, 7));
  EXPECT_EQ(date.TimeOfDay(), TimeSpan(0, 14, 5, 9));
  EXPECT_EQ(date, date.WithKind(DateTimeKind::Local)) << "the kind does not count";
}

TEST(DateTime, ThrowsForInvalidDates) {
  EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
  EXPECT_THROW(DateTime(2023, 1, 1, 24, 0, 0), std::out_of_range);
  EXPECT_THROW(DateTime() - TimeSpan(1), std::out_of_range);
  EXPECT_THROW(DateTime(DateTime::c_maxTicks) + TimeSpan(1), std::out_of_range);
  EXPECT_THROW(DateTime::FromUnixMilliseconds(3e14), std::out_of_range);
}

TEST(DateTime, ConvertsUnixMilliseconds) {
  DateTime epoch(1970, 1, 1, DateTimeKind::Utc);
  EXPECT_EQ(DateTime::FromUnixMilliseconds(1000.5) - epoch, TimeSpan(10'005'000));
  EXPECT_EQ(DateTime::FromUnixMilliseconds(0.00025) - epoch, TimeSpan(2)) << "2.5 ticks, to even";
  EXPECT_EQ(DateTime::FromUnixMilliseconds(253402300799999.0).ToUnixMilliseconds(), 253402300799999);
  EXPECT_EQ((epoch + TimeSpan(9'000)).ToUnixMilliseconds(), 0);
  EXPECT_EQ((epoch - TimeSpan(15'000)).ToUnixMilliseconds(), -1);
}

TEST(DateTime, ConvertsToLocalTime) {
  TimeZone::SetLocal(TimeZone::Fixed(c_hour + c_hour));
  DateTime utc(1970, 1, 1, DateTimeKind::Utc);
  EXPECT_EQ(utc.ToLocal() - utc, c_hour + c_hour);
  EXPECT_EQ(DateTime(1970, 1, 1, 2, 0, 1).ToUnixMilliseconds(), 1000) << "without a kind it counts as local";
  EXPECT_EQ(DateTime().ToUtc(), DateTime()) << "stays within the years";
}

TEST(DateTime, ConvertsAroundDaylightSavingChanges) {
  // Irish rules define winter time as the daylight saving time, with a negative offset.
  for (const char* zone : {"IST-1GMT0,M10.5.0,M3.5.0/1", "CET-1CEST,M3.5.0,M10.5.0/3"}) {
    UseDeviceZone(zone);
    for (DateTime utc = DateTime(2024, 3, 30, DateTimeKind::Utc); utc.Year() == 2024; utc += TimeSpan(0, 0, 30, 0))
      ASSERT_EQ(utc.ToLocal().ToUtc(), utc) << zone << ": " << utc.ToText();
  }

  auto utcOf = [](std::string_view a_text) {
    DateTime local;
    EXPECT_TRUE(DateTime::TryParse(a_text, local));
    return local.ToUtc().ToText("HH:mm");
  };
  EXPECT_EQ(utcOf("2024-07-01 12:00"), "10:00");
  EXPECT_EQ(utcOf("2024-03-31 02:30"), "01:30") << "an hour that was left out";
  EXPECT_EQ(utcOf("2024-10-27 02:30"), "01:30") << "an hour that came twice";
}

TEST(DateTime, FormatsByPattern) {
  TimeZone::SetLocal(TimeZone::Fixed(TimeSpan(0, -5, -30, 0)));
  DateTime date = DateTime(2026, 3, 7, 14, 5, 9, DateTimeKind::Utc) + TimeSpan(1'200'000);
  struct {
    std::string_view pattern, text;
  } cases[] = {
      {DateTime::c_default, "03/07/2026 14:05:09"},
      {"MM/dd/yy HH:mm:ss", "03/07/26 14:05:09"},
      {"yyyy-MM-dd HH:mm", "2026-03-07 14:05"},
      {DateTime::c_iso8601, "2026-03-07T14:05:09.12Z"},
      {DateTime::c_rfc1123, "Sat, 07 Mar 2026 14:05:09 GMT"},
      {"HH:mm:ss.fff", "14:05:09.120"},
      {"yyyyyyyyyyyyyyyyyyyyyyyyy", "0000000000000000000002026"},
  };
  for (const auto& row : cases) EXPECT_EQ(date.ToText(row.pattern), row.text);
  EXPECT_EQ(DateTime(2026, 3, 7).ToText(DateTime::c_iso8601), "2026-03-07T00:00:00");
  EXPECT_EQ(DateTime(2026, 3, 7, DateTimeKind::Local).ToText(DateTime::c_iso8601), "2026-03-07T00:00:00-05:30");
}

TEST(DateTime, ParsesText) {
  TimeZone::SetLocal(TimeZone::Fixed(c_hour));
  struct {
    std::string_view text;
    DateTime date;
  } cases[] = {
      {"2017-01-02T03:04:05Z", DateTime(2017, 1, 2, 3, 4, 5, DateTimeKind::Utc)},
      {"2017-01-02T03:04:05.1234567Z", DateTime(2017, 1, 2, 3, 4, 5, DateTimeKind::Utc) + TimeSpan(1'234'567)},
      {"2017-01-02T03:04:05.123456789", DateTime(2017, 1, 2, 3, 4, 5) + TimeSpan(1'234'567)},
      {"2017-01-02T03:04:05+02:00", DateTime(2017, 1, 2, 2, 4, 5, DateTimeKind::Local)},
      {"2017-01-02 03:04", DateTime(2017, 1, 2, 3, 4, 0)},
      {"2017-01-02", DateTime(2017, 1, 2)},
      {" 01/02/2017 03:04:05 ", DateTime(2017, 1, 2, 3, 4, 5)},
      {"1/2/2017", DateTime(2017, 1, 2)},
      {"Mon, 02 Jan 2017 03:04:05 GMT", DateTime(2017, 1, 2, 3, 4, 5, DateTimeKind::Utc)},
  };
  for (const auto& row : cases) {
    DateTime date;
    EXPECT_TRUE(DateTime::TryParse(row.text, date)) << row.text;
    EXPECT_EQ(date, row.date) << row.text;
    EXPECT_EQ(date.Kind(), row.date.Kind()) << row.text;
  }
  for (std::string_view text : {"", "soon", "2017-02-29", "13/01/2017", "2017-01-02T24:00:00", "2017-01-02T03:04:05123",
                                "2017-01-02x", "0000-01-01", "Sun, 02 Jan 2017 03:04:05 GMT"}) {
    DateTime date(2000, 1, 1);
    EXPECT_FALSE(DateTime::TryParse(text, date)) << text;
    EXPECT_EQ(date, DateTime()) << text;
  }
}

TEST(DateTime, ParsesByPatternIgnoringWhiteSpace) {
  DateTime date;
  EXPECT_TRUE(DateTime::TryParse(" 2026 - 03-07  14:05 ", "yyyy-MM-dd HH:mm", date));
  EXPECT_EQ(date, DateTime(2026, 3, 7, 14, 5, 0));
  EXPECT_FALSE(DateTime::TryParse("2026-3-7 14:05", "yyyy-MM-dd HH:mm", date));
  EXPECT_FALSE(DateTime::TryParse("2026-03-07 14:05:00", "yyyy-MM-dd HH:mm", date));
  EXPECT_FALSE(DateTime::TryParse(std::string(30, '9'), std::string(30, 'y'), date));
}

TEST(TimeSpan, ConvertsToAndFromText) {
  struct {
    std::string_view text;
    int64_t ticks;
    std::string_view written;
  } cases[] = {
      {"1.02:03:04.5", 937'845'000'000, "1.02:03:04.5000000"},
      {"3", 3 * TimeSpan::c_ticksPerDay, "3.00:00:00"},
      {"-00:00:01", -TimeSpan::c_ticksPerSecond, "-00:00:01"},
      {" 12:30 ", 450'000'000'000, "12:30:00"},
      {"-10675199.02:48:05.4775808", INT64_MIN, "-10675199.02:48:05.4775808"},
  };
  for (const auto& row : cases) {
    TimeSpan span;
    EXPECT_TRUE(TimeSpan::TryParse(row.text, span)) << row.text;
    EXPECT_EQ(span.Ticks(), row.ticks) << row.text;
    EXPECT_EQ(span.ToText(), row.written);
  }
  for (std::string_view text :
       {"", "-", "24:00:00", "1:60", "1.5", "1.", "x", "1:2:3:4", "10675199.02:48:05.4775808"}) {
    TimeSpan span = c_day;
    EXPECT_FALSE(TimeSpan::TryParse(text, span)) << text;
    EXPECT_EQ(span, TimeSpan()) << text;
  }
}

TEST(TimeSpan, ReturnsPartsAndTotals) {
  TimeSpan span(1, 2, 3, 4, 500);
  EXPECT_DOUBLE_EQ(span.TotalHours(), 26.05125);
  EXPECT_EQ((-span).Hours(), -2);
  EXPECT_EQ(TimeSpan::FromSeconds(0.00000025), TimeSpan(2));
  EXPECT_THROW(TimeSpan(INT64_MAX) + TimeSpan(1), std::overflow_error);
  EXPECT_THROW(TimeSpan::FromDays(1e9), std::overflow_error);
  EXPECT_THROW(TimeSpan::FromSeconds(0.0 / 0.0), std::invalid_argument);
}

}  // namespace
}  // namespace qorv
