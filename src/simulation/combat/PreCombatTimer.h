// The countdown while the player scouts another player's town. When it ends, the attack starts automatically. If that
// is not possible, the countdown continues below zero until the player retreats automatically.
#pragma once

#include <cstdint>

#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

class PreCombatTimer : public Object, public GameLogicProcessManager::IProcess {
  QORV_TYPE(PreCombatTimer, Object)
 public:
  PreCombatTimer(float a_time, float a_autoRetreatTime);  // both in seconds

  void LogicUpdate() override;
  bool IsComplete() const { return m_ticksLeft < 1; }
  float GetSecondsLeft() const { return IsComplete() ? 0 : static_cast<float>(m_ticksLeft) / 30.0f; }
  bool AutoRetreat() const { return m_ticksLeft <= m_autoRetreatPoint; }

  // Returns the number of ticks until the automatic retreat, as defined by the game's settings.
  static int32_t TotalTicks();

 private:
  int32_t m_ticksLeft;
  int32_t m_autoRetreatPoint;
};

}  // namespace qorv
