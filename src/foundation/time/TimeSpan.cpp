#include "foundation/time/TimeSpan.h"

#include <fmt/format.h>

#include <cmath>
#include <limits>
#include <stdexcept>

#include "foundation/time/DigitReader.h"

namespace qorv {
namespace {

[[noreturn]] void ThrowTooLong() {
  throw std::overflow_error("The time span is too long.");
}

TimeSpan FromUnits(double a_count, int64_t a_ticksPerUnit) {
  if (std::isnan(a_count)) throw std::invalid_argument("NaN cannot be converted to a time span.");
  double ticks = std::nearbyint(a_count * static_cast<double>(a_ticksPerUnit));
  constexpr double c_limit = 9223372036854775808.0;  // 2^63
  if (ticks < -c_limit || ticks >= c_limit) ThrowTooLong();
  return TimeSpan(static_cast<int64_t>(ticks));
}

int64_t Sum(int64_t a_total, int64_t a_count, int64_t a_ticksPerUnit) {
  int64_t ticks, sum;
  if (__builtin_mul_overflow(a_count, a_ticksPerUnit, &ticks) || __builtin_add_overflow(a_total, ticks, &sum))
    ThrowTooLong();
  return sum;
}

}  // namespace

TimeSpan::TimeSpan(int64_t a_days, int64_t a_hours, int64_t a_minutes, int64_t a_seconds, int64_t a_milliseconds) {
  m_ticks = Sum(m_ticks, a_days, c_ticksPerDay);
  m_ticks = Sum(m_ticks, a_hours, c_ticksPerHour);
  m_ticks = Sum(m_ticks, a_minutes, c_ticksPerMinute);
  m_ticks = Sum(m_ticks, a_seconds, c_ticksPerSecond);
  m_ticks = Sum(m_ticks, a_milliseconds, c_ticksPerMillisecond);
}

TimeSpan TimeSpan::FromDays(double a_days) {
  return FromUnits(a_days, c_ticksPerDay);
}
TimeSpan TimeSpan::FromHours(double a_hours) {
  return FromUnits(a_hours, c_ticksPerHour);
}
TimeSpan TimeSpan::FromMinutes(double a_minutes) {
  return FromUnits(a_minutes, c_ticksPerMinute);
}
TimeSpan TimeSpan::FromSeconds(double a_seconds) {
  return FromUnits(a_seconds, c_ticksPerSecond);
}
TimeSpan TimeSpan::FromMilliseconds(double a_milliseconds) {
  return FromUnits(a_milliseconds, c_ticksPerMillisecond);
}

TimeSpan TimeSpan::Abs() const {
  return m_ticks < 0 ? -*this : *this;
}

TimeSpan TimeSpan::operator-() const {
  return TimeSpan() - *this;
}

TimeSpan TimeSpan::operator+(TimeSpan a_other) const {
  int64_t ticks;
  if (__builtin_add_overflow(m_ticks, a_other.m_ticks, &ticks)) ThrowTooLong();
  return TimeSpan(ticks);
}

TimeSpan TimeSpan::operator-(TimeSpan a_other) const {
  int64_t ticks;
  if (__builtin_sub_overflow(m_ticks, a_other.m_ticks, &ticks)) ThrowTooLong();
  return TimeSpan(ticks);
}

std::string TimeSpan::ToText() const {
  // Takes the absolute value of each part, because the most negative span has no positive counterpart.
  std::string text = m_ticks < 0 ? "-" : "";
  if (int days = Days()) text += fmt::format("{}.", std::abs(days));
  text += fmt::format("{:02}:{:02}:{:02}", std::abs(Hours()), std::abs(Minutes()), std::abs(Seconds()));
  if (int64_t fraction = m_ticks % c_ticksPerSecond) text += fmt::format(".{:07}", std::abs(fraction));
  return text;
}

bool TimeSpan::TryParse(std::string_view a_text, TimeSpan& a_span) {
  a_span = TimeSpan();
  DigitReader reader(a_text);
  reader.SkipBlanks();
  bool isNegative = reader.Skip('-');
  int64_t days = 0, hours = 0, minutes = 0, seconds = 0, fraction = 0;
  if (!reader.Number(1, 8, days)) return false;
  if (reader.IsAt(':')) {
    hours = days;
    days = 0;
  } else if (reader.Skip('.')) {
    if (!reader.Number(1, 2, hours) || !reader.IsAt(':')) return false;
  }
  if (reader.Skip(':')) {
    if (!reader.Number(1, 2, minutes)) return false;
    if (reader.Skip(':')) {
      if (!reader.Number(1, 2, seconds)) return false;
      if (reader.Skip('.') && !reader.Fraction(fraction)) return false;
    }
  }
  reader.SkipBlanks();
  if (!reader.IsAtEnd() || hours > 23 || minutes > 59 || seconds > 59) return false;

  // Calculated in 128 bits, because the negative range is one tick larger than the positive one.
  __extension__ typedef __int128 Wide;
  Wide ticks = static_cast<Wide>(days) * c_ticksPerDay + hours * c_ticksPerHour + minutes * c_ticksPerMinute +
               seconds * c_ticksPerSecond + fraction;
  if (isNegative) ticks = -ticks;
  if (ticks < std::numeric_limits<int64_t>::min() || ticks > std::numeric_limits<int64_t>::max()) return false;
  a_span = TimeSpan(static_cast<int64_t>(ticks));
  return true;
}

}  // namespace qorv
