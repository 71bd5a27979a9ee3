// A span of time counted in logic ticks, 30 a second: the clock of a battle.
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
  void Adjust(int32_t a_ticks);  // longer or shorter
  void Set(int32_t a_ticks) { m_origTickLength = m_remainingTicks = a_ticks; }

  int32_t RemainingTicks() const { return m_remainingTicks; }
  TimeSpan GetRemainingTime() const { return IsComplete() ? TimeSpan() : GetLength(); }
  float GetRemainingPercentage() const;  // the share that has passed
  TimeSpan GetLength() const;            // what remains; below zero when more was taken off than there was

 private:
  int32_t m_origTickLength = 0;
  int32_t m_remainingTicks = 0;
};

}  // namespace qorv
