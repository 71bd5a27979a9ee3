// A date and time in ticks of 100 nanoseconds since 0001-01-01 00:00, up to the end of 9999. Its kind says whether it
// is in UTC, in the device's local time, or unspecified. Comparisons and differences ignore the kind. For the current
// time see Clock.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/time/TimeSpan.h"

namespace qorv {

enum class DateTimeKind : uint8_t { None, Utc, Local };
enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

class DateTime {
 public:
  static constexpr int64_t c_maxTicks = 3'155'378'975'999'999'999;
  static constexpr int64_t c_epochTicks = 621'355'968'000'000'000;  // 1970-01-01

  constexpr DateTime() = default;
  // Invalid dates throw std::out_of_range, here and in the arithmetic below.
  explicit DateTime(int64_t a_ticks, DateTimeKind a_kind = DateTimeKind::None);
  DateTime(int a_year, int a_month, int a_day, DateTimeKind a_kind = DateTimeKind::None);
  DateTime(int a_year, int a_month, int a_day, int a_hour, int a_minute, int a_second,
           DateTimeKind a_kind = DateTimeKind::None);

  // Convert from and to milliseconds since 1970-01-01 UTC. Fractions are rounded to the nearest tick, halves to even.
  // ToUnixMilliseconds rounds toward zero.
  static DateTime FromUnixMilliseconds(double a_milliseconds);
  static DateTime FromUnixMilliseconds(int64_t a_milliseconds);
  static DateTime FromUnixMilliseconds(int a_milliseconds) { return FromUnixMilliseconds(int64_t{a_milliseconds}); }
  int64_t ToUnixMilliseconds() const;

  constexpr int64_t Ticks() const { return m_ticks; }
  constexpr DateTimeKind Kind() const { return m_kind; }
  DateTime WithKind(DateTimeKind a_kind) const;  // changes the kind, not the ticks

  struct Calendar {
    int year, month, day;
  };
  Calendar ToCalendar() const;  // faster than Year(), Month() and Day() separately
  int Year() const { return ToCalendar().year; }
  int Month() const { return ToCalendar().month; }
  int Day() const { return ToCalendar().day; }
  constexpr int Hour() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerHour % 24); }
  constexpr int Minute() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerMinute % 60); }
  constexpr int Second() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerSecond % 60); }
  DateTime Date() const;  // midnight of the same day, with the same kind
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(m_ticks % TimeSpan::c_ticksPerDay); }
  constexpr qorv::DayOfWeek DayOfWeek() const {
    return static_cast<qorv::DayOfWeek>((m_ticks / TimeSpan::c_ticksPerDay + 1) % 7);
  }
  int DayOfYear() const;
  static int DaysInMonth(int a_year, int a_month);
  static bool IsLeapYear(int a_year);

  // Convert by the device's time zone (TimeZone::Local). ToUtc treats a date of kind None as local, ToLocal as UTC.
  DateTime ToUtc() const;
  DateTime ToLocal() const;

  DateTime operator+(TimeSpan a_span) const;
  DateTime operator-(TimeSpan a_span) const;
  DateTime& operator+=(TimeSpan a_span) { return *this = *this + a_span; }
  DateTime& operator-=(TimeSpan a_span) { return *this = *this - a_span; }
  constexpr TimeSpan operator-(const DateTime& a_other) const { return TimeSpan(m_ticks - a_other.m_ticks); }
  constexpr bool operator==(const DateTime& a_other) const { return m_ticks == a_other.m_ticks; }
  constexpr std::strong_ordering operator<=>(const DateTime& a_other) const { return m_ticks <=> a_other.m_ticks; }

  // Patterns for ToText and TryParse, independent of language and machine:
  //   yyyy yy  MMM MM M  ddd dd d  HH H  mm  ss    parts of the date and time; MMM and ddd are English names
  //   fff    digits of the second's fraction            .FFF   the same without trailing zeros
  //   K      "Z", "+02:00" or nothing, by kind          'text' literal text
  // All other characters are literal.
  static constexpr std::string_view c_default = "MM/dd/yyyy HH:mm:ss";
  static constexpr std::string_view c_iso8601 = "yyyy-MM-dd'T'HH:mm:ss.FFFFFFFK";
  static constexpr std::string_view c_rfc1123 = "ddd, dd MMM yyyy HH:mm:ss 'GMT'";  // for dates in UTC
  std::string ToText(std::string_view a_pattern = c_default) const;

  // White space is allowed between the elements of the pattern. If the text does not match, returns false and sets
  // a_date to DateTime().
  static bool TryParse(std::string_view a_text, std::string_view a_pattern, DateTime& a_date);
  // Accepts the three formats above, the first two also without seconds or time. "Z" and "GMT" give a date in UTC, an
  // offset one in local time.
  static bool TryParse(std::string_view a_text, DateTime& a_date);

 private:
  int64_t m_ticks = 0;
  DateTimeKind m_kind = DateTimeKind::None;
  // True for a local time on the day before clocks are set back: a repeated hour then counts as the first one.
  bool m_isFirst = false;
};

}  // namespace qorv
