// A time as used by the game server and in stored records: milliseconds since 1970-01-01 UTC in a double, limited to
// the start of the year 9999. Use std::optional<QorvTime> for a field that may be empty.
#pragma once

#include <compare>

#include "foundation/Object.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class QorvTime {
  QORV_STRUCT(QorvTime)
  static constexpr double MaxTime = 253370764800000.0;

  QorvTime() = default;
  explicit QorvTime(double a_epochTime) : m_epochTime(MaxTime < a_epochTime ? MaxTime : a_epochTime) {}
  explicit QorvTime(const DateTime& a_time) : QorvTime(static_cast<double>(a_time.ToUnixMilliseconds())) {}

  double AsEpochTime() const { return m_epochTime; }
  DateTime AsDateTime() const { return DateTime::FromUnixMilliseconds(m_epochTime); }  // in UTC

  auto operator<=>(const QorvTime&) const = default;

 private:
  double m_epochTime = 0;
};

}  // namespace qorv
