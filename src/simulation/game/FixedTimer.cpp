/*
 * Implements the parts of the tick timer that relate the remaining ticks to the original length or
 * to seconds.
 */
#include "simulation/game/FixedTimer.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(FixedTimer) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_origTickLength, m_remainingTicks);
}

void FixedTimer::Adjust(int32_t a_ticks) {
  m_origTickLength += a_ticks;
  m_remainingTicks += a_ticks;
}

float FixedTimer::GetRemainingPercentage() const {
  if (IsComplete()) return 1;
  // With a length of 90 ticks and 30 left this gives 60 / 90, about 0.67.
  return static_cast<float>(m_origTickLength - m_remainingTicks) / static_cast<float>(m_origTickLength);
}

TimeSpan FixedTimer::GetLength() const {
  return TimeSpan::FromSeconds(static_cast<float>(m_remainingTicks) / static_cast<float>(c_ticksPerSecond));
}

}  // namespace qorv
