// An expiration date in server time.
#pragma once

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

// Holds nothing but the time. Whether it has expired is worked out from the server clock on each
// call, so the answer can change without any change to the object.
class SyncedExpirationDate : public Object {
  QORV_TYPE(SyncedExpirationDate, Object)
 public:
  SyncedExpirationDate() = default;  // already expired
  explicit SyncedExpirationDate(const DateTime& a_date) : m_time(a_date) {}
  explicit SyncedExpirationDate(double a_milliseconds) : m_time(a_milliseconds) {}
  explicit SyncedExpirationDate(QorvTime a_time) : m_time(a_time) {}

  // Replaces the date completely, so an expired object becomes valid again if a_date is in the
  // future.
  void SetNewExperation(const DateTime& a_date) { m_time = QorvTime(a_date); }
  bool IsExpired() const;
  TimeSpan GetRemainingTime() const;  // never negative
  TimeSpan GetTimeFromDate(const SyncedExpirationDate& a_other) const;
  DateTime GetExpirationTime() const { return m_time.AsDateTime(); }
  std::string ToString() const override;

 private:
  QorvTime m_time;
};

}  // namespace qorv
