// A signed duration in ticks of 100 nanoseconds, for everything that measures, stores or sends durations. Convert to
// seconds as float or double only where an interface requires it.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class TimeSpan {
 public:
  static constexpr int64_t c_ticksPerMillisecond = 10'000;
  static constexpr int64_t c_ticksPerSecond = 1'000 * c_ticksPerMillisecond;
  static constexpr int64_t c_ticksPerMinute = 60 * c_ticksPerSecond;
  static constexpr int64_t c_ticksPerHour = 60 * c_ticksPerMinute;
  static constexpr int64_t c_ticksPerDay = 24 * c_ticksPerHour;

  constexpr TimeSpan() = default;
  constexpr explicit TimeSpan(int64_t a_ticks) : m_ticks(a_ticks) {}
  // Results out of range throw std::overflow_error, here and in the arithmetic below.
  TimeSpan(int64_t a_days, int64_t a_hours, int64_t a_minutes, int64_t a_seconds, int64_t a_milliseconds = 0);

  // Round to the nearest tick, halves to even. NaN throws std::invalid_argument.
  static TimeSpan FromDays(double a_days);
  static TimeSpan FromHours(double a_hours);
  static TimeSpan FromMinutes(double a_minutes);
  static TimeSpan FromSeconds(double a_seconds);
  static TimeSpan FromMilliseconds(double a_milliseconds);

  constexpr int64_t Ticks() const { return m_ticks; }

  // The parts of d.hh:mm:ss. All have the sign of the span.
  constexpr int Days() const { return static_cast<int>(m_ticks / c_ticksPerDay); }
  constexpr int Hours() const { return static_cast<int>(m_ticks / c_ticksPerHour % 24); }
  constexpr int Minutes() const { return static_cast<int>(m_ticks / c_ticksPerMinute % 60); }
  constexpr int Seconds() const { return static_cast<int>(m_ticks / c_ticksPerSecond % 60); }

  // The whole span in a single unit.
  constexpr double TotalDays() const { return static_cast<double>(m_ticks) / c_ticksPerDay; }
  constexpr double TotalHours() const { return static_cast<double>(m_ticks) / c_ticksPerHour; }
  constexpr double TotalMinutes() const { return static_cast<double>(m_ticks) / c_ticksPerMinute; }
  constexpr double TotalSeconds() const { return static_cast<double>(m_ticks) / c_ticksPerSecond; }
  constexpr double TotalMilliseconds() const { return static_cast<double>(m_ticks) / c_ticksPerMillisecond; }

  TimeSpan Abs() const;
  TimeSpan operator-() const;
  TimeSpan operator+(TimeSpan a_other) const;
  TimeSpan operator-(TimeSpan a_other) const;
  TimeSpan& operator+=(TimeSpan a_other) { return *this = *this + a_other; }
  TimeSpan& operator-=(TimeSpan a_other) { return *this = *this - a_other; }
  constexpr auto operator<=>(const TimeSpan&) const = default;

  // The format is [-][d.]hh:mm:ss[.fffffff]. TryParse also accepts a text without seconds, and a single integer as
  // days. For other texts it returns false and a span of zero.
  std::string ToText() const;
  static bool TryParse(std::string_view a_text, TimeSpan& a_span);

 private:
  int64_t m_ticks = 0;
};

}  // namespace qorv
