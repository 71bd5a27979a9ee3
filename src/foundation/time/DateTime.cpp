/*
 * Converts dates between ticks, calendar fields, UTC, local time and text. A date is a count of
 * ticks since 0001-01-01 plus a kind, and the calendar fields are calculated from the day number
 * when needed. Formatting and parsing split their patterns with the same function, so both
 * understand the same letters. Parsing first collects plain numbers and checks them before it
 * builds a date, because the constructors throw for values out of range while TryParse returns
 * false.
 */
#include "foundation/time/DateTime.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "foundation/time/DigitReader.h"
#include "foundation/time/TimeZone.h"

namespace qorv {
namespace {

constexpr std::array<std::string_view, 12> c_months = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                       "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
constexpr std::array<std::string_view, 7> c_weekdays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};

// The calendar calculations count years from March, so that the leap day is the last day of a year. 400 years always
// have 146097 days.
constexpr int64_t c_daysBeforeFirstMarch = 306;  // from 0000-03-01 to 0001-01-01

// Returns the days since 0001-01-01, which is day 0: January counts as month 10 of year 0, 306
// days after 1 March, and the 306 is subtracted at the end. The date must be valid.
int64_t DaysFromCivil(int a_year, int a_month, int a_day) {
  int year = a_month <= 2 ? a_year - 1 : a_year;
  int month = a_month <= 2 ? a_month + 9 : a_month - 3;
  // Five months from March on have 31, 30, 31, 30 and 31 days, 153 together, and the pattern
  // repeats. (153 * month + 2) / 5 gives the days before a month: 0 for March, 31 for April, 61
  // for May.
  int64_t days = year * 365LL + year / 4 - year / 100 + year / 400 + (153 * month + 2) / 5 + a_day - 1;
  return days - c_daysBeforeFirstMarch;
}

DateTime::Calendar CivilFromDays(int64_t a_days) {
  uint32_t days = static_cast<uint32_t>(a_days + c_daysBeforeFirstMarch);
  uint32_t era = days / 146097, dayOfEra = days % 146097;
  // Takes out the leap days before dividing by 365. The last term matters only for day 146096, the
  // leap day that ends the 400 years: 146096 - 100 + 4 - 1 = 145999 still gives year 399, whereas
  // 146000 would give 400.
  uint32_t yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
  uint32_t dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
  uint32_t month = (5 * dayOfYear + 2) / 153;
  uint32_t day = dayOfYear - (153 * month + 2) / 5 + 1;
  // Months 10 and 11 are January and February, which belong to the next calendar year.
  uint32_t year = era * 400 + yearOfEra + (month >= 10);
  return {static_cast<int>(year), static_cast<int>(month < 10 ? month + 3 : month - 9), static_cast<int>(day)};
}

// Takes 64-bit numbers so that parsed values are checked before they are narrowed to int. Year and
// month must be tested first, because DaysInMonth throws if they are out of range.
bool IsDate(int64_t a_year, int64_t a_month, int64_t a_day) {
  return a_year >= 1 && a_year <= 9999 && a_month >= 1 && a_month <= 12 && a_day >= 1 &&
         a_day <= DateTime::DaysInMonth(static_cast<int>(a_year), static_cast<int>(a_month));
}

[[noreturn]] void ThrowNoDate() {
  throw std::out_of_range("The date does not exist or lies outside the years 1 to 9999.");
}

// The width is a minimum: 7 with width 2 gives "07", but 12 with width 1 stays "12".
void AppendPadded(std::string& a_text, int64_t a_number, int a_width) {
  const std::string digits = std::to_string(a_number);
  a_text.append(static_cast<size_t>(std::max(0, a_width - static_cast<int>(digits.size()))), '0').append(digits);
}

// An element of a pattern: a run of the same letter, or literal text (letter 0).
struct Element {
  char letter = 0;
  int count = 0;
  std::string_view text;
};

// Removes the next element from the front of the pattern, which must not be empty. The element's
// text points into the pattern and is valid only as long as that is. Quoted text without a closing
// quote extends to the end.
Element NextElement(std::string_view& a_pattern) {
  constexpr std::string_view c_letters = "yMdHmsfFK";
  char first = a_pattern.front();
  Element element;
  if (first == '\'') {
    size_t end = std::min(a_pattern.find('\'', 1), a_pattern.size());
    element.text = a_pattern.substr(1, end - 1);
    a_pattern.remove_prefix(std::min(end + 1, a_pattern.size()));
    return element;
  }
  if (a_pattern.starts_with(".F")) {
    a_pattern.remove_prefix(1);  // the decimal point is omitted together with the digits
    first = 'F';
  }
  size_t count = 1;
  if (c_letters.find(first) != std::string_view::npos) {
    element.letter = first;
    count = std::min(a_pattern.find_first_not_of(first), a_pattern.size());
    element.count = static_cast<int>(count);
  }
  element.text = a_pattern.substr(0, count);
  a_pattern.remove_prefix(count);
  return element;
}

bool SkipName(DigitReader& a_reader, const auto& a_names, int64_t& a_index) {
  for (a_index = 0; a_index < static_cast<int64_t>(a_names.size()); ++a_index)
    if (a_reader.Skip(a_names[a_index])) return true;
  return false;
}

// The defaults stand for whatever the pattern leaves out, so a pattern with only a time gives a
// time on 0001-01-01. A weekday of -1 means that none was read.
struct Reading {
  int64_t year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0, fraction = 0;
  int64_t weekday = -1;
  DateTimeKind kind = DateTimeKind::None;
  int64_t offset = 0;  // UTC offset in ticks, if the text has one
  bool hasOffset = false;
};

// A missing zone is no error and leaves the kind at None. The colon and the minutes are optional:
// "+05:30", "+0530" and "+05" are all accepted, and the first gives 5 * 60 + 30 = 330 minutes.
bool ReadZone(DigitReader& a_reader, Reading& a_reading) {
  if (a_reader.Skip('Z')) {
    a_reading.kind = DateTimeKind::Utc;
    return true;
  }
  bool isBehind = a_reader.IsAt('-');
  if (!isBehind && !a_reader.IsAt('+')) return true;
  a_reader.Skip(isBehind ? '-' : '+');
  int64_t hours, minutes = 0;
  if (!a_reader.Number(2, 2, hours)) return false;
  a_reader.Skip(':');
  if (!a_reader.IsAtEnd() && !a_reader.Number(2, 2, minutes)) return false;
  if (hours > 14 || minutes > 59) return false;
  a_reading.offset = (hours * 60 + minutes) * TimeSpan::c_ticksPerMinute * (isBehind ? -1 : 1);
  a_reading.hasOffset = true;
  return true;
}

bool ReadElement(DigitReader& a_reader, const Element& a_element, Reading& a_reading) {
  int digits = a_element.count;
  // A single letter also accepts two digits, so "M/d/yyyy" can read 12/31/2024.
  int most = digits == 1 ? 2 : digits;
  switch (a_element.letter) {
    case 'y':
      if (!a_reader.Number(digits, digits, a_reading.year)) return false;
      // 49 becomes 2049 and 50 becomes 1950.
      if (digits == 2) a_reading.year += a_reading.year < 50 ? 2000 : 1900;
      return true;
    case 'M':
      if (digits < 3) return a_reader.Number(digits, most, a_reading.month);
      if (!SkipName(a_reader, c_months, a_reading.month)) return false;
      // SkipName counts from 0: "Mar" is found at index 2 and becomes month 3.
      ++a_reading.month;
      return true;
    case 'd':
      if (digits < 3) return a_reader.Number(digits, most, a_reading.day);
      return SkipName(a_reader, c_weekdays, a_reading.weekday);
    case 'H':
      return a_reader.Number(digits, most, a_reading.hour);
    case 'm':
      return a_reader.Number(digits, most, a_reading.minute);
    case 's':
      return a_reader.Number(digits, most, a_reading.second);
    case 'f':
      return a_reader.Fraction(a_reading.fraction);
    case 'F':
      // Without a decimal point there is no fraction, and reading continues with the next element.
      if (!a_reader.Skip('.')) return true;
      if (!a_reader.Fraction(a_reading.fraction)) return false;
      a_reader.SkipDigits();  // ignore digits below one tick
      return true;
    case 'K':
      return ReadZone(a_reader, a_reading);
    default:
      return a_reader.Skip(a_element.text);
  }
}

}  // namespace

DateTime::DateTime(int64_t a_ticks, DateTimeKind a_kind) : m_ticks(a_ticks), m_kind(a_kind) {
  if (a_ticks < 0 || a_ticks > c_maxTicks) ThrowNoDate();
}

DateTime::DateTime(int a_year, int a_month, int a_day, DateTimeKind a_kind)
    : DateTime(a_year, a_month, a_day, 0, 0, 0, a_kind) {}

DateTime::DateTime(int a_year, int a_month, int a_day, int a_hour, int a_minute, int a_second, DateTimeKind a_kind)
    : m_kind(a_kind) {
  if (!IsDate(a_year, a_month, a_day) || a_hour < 0 || a_hour > 23 || a_minute < 0 || a_minute > 59 || a_second < 0 ||
      a_second > 59)
    ThrowNoDate();
  m_ticks = DaysFromCivil(a_year, a_month, a_day) * TimeSpan::c_ticksPerDay + a_hour * TimeSpan::c_ticksPerHour +
            a_minute * TimeSpan::c_ticksPerMinute + a_second * TimeSpan::c_ticksPerSecond;
}

DateTime DateTime::FromUnixMilliseconds(double a_milliseconds) {
  double whole = std::trunc(a_milliseconds);
  // Written as a negation so that NaN is rejected too. The limit keeps the cast to int64_t
  // defined; the exact range is checked by the integer overload.
  if (!(std::abs(whole) < 1e15)) ThrowNoDate();
  // The fraction is converted separately, because a double cannot hold the total number of ticks exactly.
  double fraction = std::nearbyint((a_milliseconds - whole) * TimeSpan::c_ticksPerMillisecond);
  return FromUnixMilliseconds(static_cast<int64_t>(whole)) + TimeSpan(static_cast<int64_t>(fraction));
}

DateTime DateTime::FromUnixMilliseconds(int64_t a_milliseconds) {
  // Checked before the multiplication below, which could otherwise overflow.
  if (a_milliseconds < -c_epochTicks / TimeSpan::c_ticksPerMillisecond ||
      a_milliseconds > (c_maxTicks - c_epochTicks) / TimeSpan::c_ticksPerMillisecond)
    ThrowNoDate();
  return DateTime(c_epochTicks + a_milliseconds * TimeSpan::c_ticksPerMillisecond, DateTimeKind::Utc);
}

// A date of kind None counts as local time here, as in ToUtc(). The division rounds towards 1970.
int64_t DateTime::ToUnixMilliseconds() const {
  return (ToUtc().m_ticks - c_epochTicks) / TimeSpan::c_ticksPerMillisecond;
}

// Changes only the label; the ticks are not converted.
DateTime DateTime::WithKind(DateTimeKind a_kind) const {
  return DateTime(m_ticks, a_kind);
}

DateTime::Calendar DateTime::ToCalendar() const {
  return CivilFromDays(m_ticks / TimeSpan::c_ticksPerDay);
}

DateTime DateTime::Date() const {
  return DateTime(m_ticks - m_ticks % TimeSpan::c_ticksPerDay, m_kind);
}

int DateTime::DayOfYear() const {
  return static_cast<int>(m_ticks / TimeSpan::c_ticksPerDay - DaysFromCivil(Year(), 1, 1)) + 1;
}

int DateTime::DaysInMonth(int a_year, int a_month) {
  constexpr int c_days[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  if (a_year < 1 || a_year > 9999 || a_month < 1 || a_month > 12) ThrowNoDate();
  return c_days[a_month - 1] + (a_month == 2 && IsLeapYear(a_year));
}

bool DateTime::IsLeapYear(int a_year) {
  return a_year % 4 == 0 && (a_year % 100 != 0 || a_year % 400 == 0);
}

// A date of kind None is taken as UTC here, whereas ToUtc() takes it as local time.
DateTime DateTime::ToLocal() const {
  if (m_kind == DateTimeKind::Local) return *this;
  TimeZone zone = TimeZone::Local();
  TimeSpan offset = zone.OffsetAt(m_ticks);
  // Close to either end of the range the offset could lead outside it, and the constructor would
  // throw without the clamp.
  DateTime local(std::clamp<int64_t>(m_ticks + offset.Ticks(), 0, c_maxTicks), DateTimeKind::Local);
  // A smaller offset one day later means that the clocks are about to be set back, so this may be
  // the first pass of a repeated hour. ToUtc() uses the flag only where both offsets fit, so it
  // may also be set for other times of that day.
  local.m_isFirst = zone.OffsetAt(m_ticks + TimeSpan::c_ticksPerDay) < offset;
  return local;
}

DateTime DateTime::ToUtc() const {
  if (m_kind == DateTimeKind::Utc) return *this;
  // When clocks are set back, an hour occurs twice; when they are set forward, an hour is missing. The UTC offsets one
  // day earlier and later reveal this. A repeated hour counts as the second one, unless m_isFirst is set. For a missing
  // hour the earlier offset is used.
  TimeZone zone = TimeZone::Local();
  TimeSpan before = zone.OffsetAt(m_ticks - TimeSpan::c_ticksPerDay);
  TimeSpan after = zone.OffsetAt(m_ticks + TimeSpan::c_ticksPerDay);
  TimeSpan fromUtc = before;
  if (before != after) {
    // Example: at 01:00 UTC the offset falls from +2 to +1 hours, and the local time is 02:30.
    // Both 00:30 UTC with +2 and 01:30 UTC with +1 are consistent, so m_isFirst decides. If the
    // offset rises from +1 to +2 instead, neither fits 02:30 and the earlier offset gives 01:30
    // UTC.
    bool isBefore = zone.OffsetAt(m_ticks - before.Ticks()) == before;
    bool isAfter = zone.OffsetAt(m_ticks - after.Ticks()) == after;
    if (isAfter && !(isBefore && m_isFirst)) fromUtc = after;
  }
  return DateTime(std::clamp<int64_t>(m_ticks - fromUtc.Ticks(), 0, c_maxTicks), DateTimeKind::Utc);
}

DateTime DateTime::operator+(TimeSpan a_span) const {
  int64_t ticks;
  // Signed overflow would be undefined, so it is caught here; the constructor then checks the
  // range of the sum.
  if (__builtin_add_overflow(m_ticks, a_span.Ticks(), &ticks)) ThrowNoDate();
  return DateTime(ticks, m_kind);
}

DateTime DateTime::operator-(TimeSpan a_span) const {
  int64_t ticks;
  if (__builtin_sub_overflow(m_ticks, a_span.Ticks(), &ticks)) ThrowNoDate();
  return DateTime(ticks, m_kind);
}

std::string DateTime::ToText(std::string_view a_pattern) const {
  Calendar date = ToCalendar();
  int64_t fraction = m_ticks % TimeSpan::c_ticksPerSecond;
  std::string text;
  text.reserve(a_pattern.size() + 8);
  while (!a_pattern.empty()) {
    Element element = NextElement(a_pattern);
    switch (element.letter) {
      case 'y':
        // One or two letters give the year within the century, more give the full year: 2024
        // becomes "24" with "yy".
        AppendPadded(text, element.count < 3 ? date.year % 100 : date.year, element.count);
        break;
      case 'M':
        if (element.count < 3)
          AppendPadded(text, date.month, element.count);
        else
          text += c_months[date.month - 1];
        break;
      case 'd':
        if (element.count < 3)
          AppendPadded(text, date.day, element.count);
        else
          text += c_weekdays[static_cast<int>(DayOfWeek())];
        break;
      case 'H':
        AppendPadded(text, Hour(), element.count);
        break;
      case 'm':
        AppendPadded(text, Minute(), element.count);
        break;
      case 's':
        AppendPadded(text, Second(), element.count);
        break;
      case 'f':
      case 'F': {
        if (element.letter == 'F') text += '.';
        size_t start = text.size();
        // Padding to seven digits before cutting keeps leading zeros: 50000 ticks become
        // "0050000", and "fff" leaves "005". Digits are cut off, not rounded.
        AppendPadded(text, fraction, 7);
        text.resize(start + std::min(element.count, 7));
        if (element.letter == 'F') {
          // The point written above stops the search, so zeros of earlier elements stay.
          // ".2500000" becomes ".25", and a fraction of zero leaves only the point, which is then
          // removed.
          text.erase(text.find_last_not_of('0') + 1);
          if (text.ends_with('.')) text.pop_back();
        }
        break;
      }
      case 'K':
        if (m_kind == DateTimeKind::Utc) text += 'Z';
        if (m_kind == DateTimeKind::Local) {
          // The offset is the difference between the local and the UTC ticks. The sign is written
          // separately because -30 / 60 is 0 and would lose it; -30 minutes give "-00:30".
          int64_t minutes = (m_ticks - ToUtc().m_ticks) / TimeSpan::c_ticksPerMinute;
          text += minutes < 0 ? '-' : '+';
          AppendPadded(text, std::abs(minutes) / 60, 2);
          text += ':';
          AppendPadded(text, std::abs(minutes) % 60, 2);
        }
        break;
      default:
        text += element.text;
    }
  }
  return text;
}

// Sets a_date to the default date first, so that is what the caller finds after a failure. The
// pattern must account for the whole text, apart from blanks.
bool DateTime::TryParse(std::string_view a_text, std::string_view a_pattern, DateTime& a_date) {
  a_date = DateTime();
  DigitReader reader(a_text);
  Reading reading;
  while (!a_pattern.empty()) {
    Element element = NextElement(a_pattern);
    reader.SkipBlanks();
    // Blanks were skipped just before, so a space in the pattern has nothing left to read and the
    // text may omit it.
    if (element.text != " " && !ReadElement(reader, element, reading)) return false;
  }
  reader.SkipBlanks();
  if (!reader.IsAtEnd() || !IsDate(reading.year, reading.month, reading.day) || reading.hour > 23 ||
      reading.minute > 59 || reading.second > 59)
    return false;
  DateTime date(static_cast<int>(reading.year), static_cast<int>(reading.month), static_cast<int>(reading.day),
                static_cast<int>(reading.hour), static_cast<int>(reading.minute), static_cast<int>(reading.second),
                reading.kind);
  date.m_ticks += reading.fraction;
  // A weekday in the text must agree with the date.
  if (reading.weekday >= 0 && reading.weekday != static_cast<int64_t>(date.DayOfWeek())) return false;
  if (reading.hasOffset) {
    // 12:00 with offset +02:00 is 10:00 UTC. The result is then converted to the local time of the
    // device, so the offset of the text is not kept.
    int64_t utc = date.m_ticks - reading.offset;
    if (utc < 0 || utc > c_maxTicks) return false;
    date = DateTime(utc, DateTimeKind::Utc).ToLocal();
  }
  a_date = date;
  return true;
}

// Tries the patterns in order, and the first that fits the whole text wins. With slashes the month
// comes first: 3/4/2024 is 4 March.
bool DateTime::TryParse(std::string_view a_text, DateTime& a_date) {
  constexpr std::string_view c_patterns[] = {"yyyy-MM-dd'T'HH:mm:ss.FK",
                                             "yyyy-MM-dd HH:mm:ss.FK",
                                             "yyyy-MM-dd'T'HH:mmK",
                                             "yyyy-MM-dd HH:mmK",
                                             "yyyy-MM-dd",
                                             "M/d/yyyy H:mm:ss",
                                             "M/d/yyyy H:mm",
                                             "M/d/yyyy"};
  for (std::string_view pattern : c_patterns)
    if (TryParse(a_text, pattern, a_date)) return true;
  if (!TryParse(a_text, c_rfc1123, a_date)) return false;
  // Dates in this format are in GMT, so the kind is set without changing the ticks.
  a_date.m_kind = DateTimeKind::Utc;
  return true;
}

}  // namespace qorv
