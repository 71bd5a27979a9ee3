#include "platform/timers/Timer.h"

#include <algorithm>

#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"

namespace qorv {

QORV_DESCRIBE(Timer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_startTime, m_length);
}

Timer::Timer(TimeSpan a_length) : Timer(Clock::Utc(), a_length) {}

Timer::Timer(QSJsonReader& a_jsonReader) {
  a_jsonReader.ProcessObject([this](QSJsonReader& a_reader, const std::string& a_name) {
    if (a_name == "m_startTime") {
      m_startTime = a_reader.ValueAsQorvTime().value_or(QorvTime());
    } else if (a_name == "m_length") {
      const std::string text = a_reader.ValueAsString();
      if (!TimeSpan::TryParse(text, m_length)) throw JsonError("\"" + text + "\" is no length of time");
    }
  });
}

DateTime Timer::EndTime() const {
  const DateTime start = StartTime(), first(0, DateTimeKind::Utc), last = QorvTime(QorvTime::MaxTime).AsDateTime();
  return start + std::clamp(m_length, first - start, last - start);
}

DateTime Timer::Now() const {
  return Clock::Utc();
}

bool Timer::IsComplete(float a_threshold) const {
  return IsComplete(Now() + TimeSpan::FromSeconds(a_threshold));
}

TimeSpan Timer::GetRemainingTime() const {
  return IsComplete() ? TimeSpan() : EndTime() - Now();
}

float Timer::GetRemainingPercentage() const {
  if (IsComplete()) return 1;
  return static_cast<float>((Now() - StartTime()).TotalSeconds() / m_length.TotalSeconds());
}

}  // namespace qorv
