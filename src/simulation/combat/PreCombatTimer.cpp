/*
 * Counts a pre-combat period down in ticks, 30 to the second. LogicUpdate takes off one tick per
 * call and lets the count pass zero down to a negative limit, where AutoRetreat becomes true.
 */
#include "simulation/combat/PreCombatTimer.h"

#include "foundation/math/FixedValue.h"
#include "foundation/types/Describe.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/TownViewPort.h"

namespace qorv {

QORV_DESCRIBE(PreCombatTimer) {
  type.Namespace("QorvSim.Common");
}

// Times of 60 and 10 seconds give a count that runs from 1800 down to -300.
PreCombatTimer::PreCombatTimer(float a_time, float a_autoRetreatTime)
    : m_ticksLeft(FixedValue::Truncate(a_time * 30.0f)),
      m_autoRetreatPoint(-FixedValue::Truncate(a_autoRetreatTime * 30.0f)) {}

void PreCombatTimer::LogicUpdate() {
  // The count pauses while a player is reconnecting.
  if (!ClientPort::Get().ReconnectingPlayer() && m_ticksLeft > m_autoRetreatPoint) --m_ticksLeft;
}

int32_t PreCombatTimer::TotalTicks() {
  const GameDataContainer* settings = GameDataContainer::Instance();
  const float countdown = settings ? settings->m_pvpCombatStartTimer : 60.0f;
  return FixedValue::Truncate((TownViewPort::Get().PreCombatRetreatTimeout() + countdown) * 30.0f);
}

}  // namespace qorv
