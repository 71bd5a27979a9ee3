// A duration that starts at a given time, such as the timers of safes, crates and guilds in the player's data. It uses
// the device's clock; derived classes can override Now().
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
  explicit Timer(TimeSpan a_length);  // starts now
  Timer(const DateTime& a_startTime, TimeSpan a_length) : m_startTime(a_startTime), m_length(a_length) {}
  // Reads {"m_startTime": 1488326400000.0, "m_length": "1.02:03:04"}. Throws JsonError if the length is invalid.
  explicit Timer(QSJsonReader& a_jsonReader);

  DateTime StartTime() const { return m_startTime.AsDateTime(); }
  TimeSpan Length() const { return m_length; }
  DateTime EndTime() const;  // limited to the latest possible date

  bool IsComplete(const DateTime& a_dateTime) const { return a_dateTime >= EndTime(); }
  virtual bool IsComplete() const { return IsComplete(Now()); }
  // True if at most a_threshold seconds remain.
  virtual bool IsComplete(float a_threshold) const;
  virtual TimeSpan GetRemainingTime() const;  // never negative
  // Despite its name, returns the part that has passed: 0 at the start, 1 at the end.
  virtual float GetRemainingPercentage() const;

  // Sets the length to 0, so that the timer is complete from its start.
  void ForceComplete() { m_length = TimeSpan(); }

 protected:
  virtual DateTime Now() const;

  QorvTime m_startTime;
  TimeSpan m_length;
};

}  // namespace qorv
