// A timer that counts logic ticks, 30 per second. Used in battles.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class FixedTimer : public Object {
  QORV_TYPE(FixedTimer, Object)
 public:
  static constexpr int32_t c_ticksPerSecond = 30;

  FixedTimer() = default;
  explicit FixedTimer(TimeSpan a_length)
      : FixedTimer(static_cast<int32_t>(a_length.TotalSeconds() * double{c_ticksPerSecond})) {}
  explicit FixedTimer(int32_t a_ticks) { Set(a_ticks); }

  void Tick() { m_remainingTicks -= m_remainingTicks > 0; }
  bool IsComplete() const { return m_remainingTicks < 1; }
  void ForceComplete() { m_remainingTicks = 0; }
  void Adjust(int32_t a_ticks);  // lengthens the timer, or shortens it if a_ticks is negative
  void Set(int32_t a_ticks) { m_origTickLength = m_remainingTicks = a_ticks; }

  int32_t RemainingTicks() const { return m_remainingTicks; }
  TimeSpan GetRemainingTime() const { return IsComplete() ? TimeSpan() : GetLength(); }
  float GetRemainingPercentage() const;  // elapsed share of the length, from 0 to 1
  TimeSpan GetLength() const;            // remaining time; negative if Adjust removed more than was left

 private:
  int32_t m_origTickLength = 0;
  int32_t m_remainingTicks = 0;
};

}  // namespace qorv
