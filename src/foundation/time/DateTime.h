// A moment in ticks of 100 nanoseconds since 0001-01-01 00:00, up to the end of 9999. Its kind says how to read it:
// as UTC, as the device's local time, or as nothing in particular. Comparing and subtracting look at the ticks only.
// The current time comes from the clocks, never from here.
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
  // A date that does not exist throws std::out_of_range, here and in the arithmetic below.
  explicit DateTime(int64_t a_ticks, DateTimeKind a_kind = DateTimeKind::None);
  DateTime(int a_year, int a_month, int a_day, DateTimeKind a_kind = DateTimeKind::None);
  DateTime(int a_year, int a_month, int a_day, int a_hour, int a_minute, int a_second,
           DateTimeKind a_kind = DateTimeKind::None);

  // Milliseconds since 1970-01-01 UTC: read to the nearest tick, halves to even; given back cut toward zero.
  static DateTime FromUnixMilliseconds(double a_milliseconds);
  static DateTime FromUnixMilliseconds(int64_t a_milliseconds);
  static DateTime FromUnixMilliseconds(int a_milliseconds) { return FromUnixMilliseconds(int64_t{a_milliseconds}); }
  int64_t ToUnixMilliseconds() const;

  constexpr int64_t Ticks() const { return m_ticks; }
  constexpr DateTimeKind Kind() const { return m_kind; }
  DateTime WithKind(DateTimeKind a_kind) const;  // the same ticks, read otherwise

  struct Calendar {
    int year, month, day;
  };
  Calendar ToCalendar() const;  // faster than asking for each
  int Year() const { return ToCalendar().year; }
  int Month() const { return ToCalendar().month; }
  int Day() const { return ToCalendar().day; }
  constexpr int Hour() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerHour % 24); }
  constexpr int Minute() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerMinute % 60); }
  constexpr int Second() const { return static_cast<int>(m_ticks / TimeSpan::c_ticksPerSecond % 60); }
  DateTime Date() const;  // midnight, same kind
  constexpr TimeSpan TimeOfDay() const { return TimeSpan(m_ticks % TimeSpan::c_ticksPerDay); }
  constexpr qorv::DayOfWeek DayOfWeek() const {
    return static_cast<qorv::DayOfWeek>((m_ticks / TimeSpan::c_ticksPerDay + 1) % 7);
  }
  int DayOfYear() const;
  static int DaysInMonth(int a_year, int a_month);
  static bool IsLeapYear(int a_year);

  // By the device's time zone (TimeZone::Local). A date of kind None counts as local in ToUtc and as UTC in ToLocal.
  DateTime ToUtc() const;
  DateTime ToLocal() const;

  DateTime operator+(TimeSpan a_span) const;
  DateTime operator-(TimeSpan a_span) const;
  DateTime& operator+=(TimeSpan a_span) { return *this = *this + a_span; }
  DateTime& operator-=(TimeSpan a_span) { return *this = *this - a_span; }
  constexpr TimeSpan operator-(const DateTime& a_other) const { return TimeSpan(m_ticks - a_other.m_ticks); }
  constexpr bool operator==(const DateTime& a_other) const { return m_ticks == a_other.m_ticks; }
  constexpr std::strong_ordering operator<=>(const DateTime& a_other) const { return m_ticks <=> a_other.m_ticks; }

  // Writes and reads by pattern, the same on every machine: yyyy yy, MMM MM M, ddd dd d, HH H, mm, ss, fff for
  // digits of the second's fraction, .FFF for the same without zeros at the end, K for "Z", "+02:00" or nothing by
  // kind, text in single quotes. All else stands for itself.
  static constexpr std::string_view c_default = "MM/dd/yyyy HH:mm:ss";
  static constexpr std::string_view c_iso8601 = "yyyy-MM-dd'T'HH:mm:ss.FFFFFFFK";
  static constexpr std::string_view c_rfc1123 = "ddd, dd MMM yyyy HH:mm:ss 'GMT'";  // for moments in UTC
  std::string ToText(std::string_view a_pattern = c_default) const;

  // Blanks may stand anywhere. A text that does not fit gives false and the first moment.
  static bool TryParse(std::string_view a_text, std::string_view a_pattern, DateTime& a_date);
  // Any of the three forms above, the first two also without seconds or without a time. "Z" and "GMT" give UTC, an
  // offset gives the device's local time.
  static bool TryParse(std::string_view a_text, DateTime& a_date);

 private:
  int64_t m_ticks = 0;
  DateTimeKind m_kind = DateTimeKind::None;
  bool m_isFirst =
      false;  // a local time from the day before clocks are put back: of an hour that comes twice the first
};

}  // namespace qorv
