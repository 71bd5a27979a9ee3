// A span of time that began at some moment: safes, crates and guild timers of the player's data. It runs on the
// device's clock; a subclass may bring another one.
#pragma once

#include "foundation/Ref.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class QSJsonReader;

class Timer : public Object {
  QORV_TYPE(Timer, Object)
 public:
  Timer() = default;
  explicit Timer(TimeSpan a_length);  // from now on
  Timer(const DateTime& a_startTime, TimeSpan a_length) : m_startTime(a_startTime), m_length(a_length) {}
  // {"m_startTime": 1488326400000.0, "m_length": "1.02:03:04"}. A length that is none throws JsonError.
  explicit Timer(QSJsonReader& a_jsonReader);

  DateTime StartTime() const { return m_startTime.AsDateTime(); }
  TimeSpan Length() const { return m_length; }
  DateTime EndTime() const;  // the last moment of the calendar for one that ends later

  bool IsComplete(const DateTime& a_dateTime) const { return a_dateTime >= EndTime(); }
  virtual bool IsComplete() const { return IsComplete(Now()); }
  // Counts as complete so many seconds early.
  virtual bool IsComplete(float a_threshold) const;
  virtual TimeSpan GetRemainingTime() const;  // never below zero
  // The share that has passed: 0 at the start, 1 at the end.
  virtual float GetRemainingPercentage() const;

  // Complete from its start on.
  void ForceComplete() { m_length = TimeSpan(); }

 protected:
  virtual DateTime Now() const;

  QorvTime m_startTime;
  TimeSpan m_length;
};

}  // namespace qorv
