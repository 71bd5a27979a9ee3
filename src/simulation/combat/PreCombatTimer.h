// The countdown while the player scouts another player's town. At its end the attack starts by itself; when that is not
// possible the countdown goes on below zero, up to the point at which the player retreats.
#pragma once

#include <cstdint>

#include "simulation/combat/GameLogicProcessManager.h"

namespace qorv {

class PreCombatTimer : public Object, public GameLogicProcessManager::IProcess {
  QORV_TYPE(PreCombatTimer, Object)
 public:
  PreCombatTimer(float a_time, float a_autoRetreatTime);  // in seconds

  void LogicUpdate() override;
  bool IsComplete() const { return m_ticksLeft < 1; }
  float GetSecondsLeft() const { return IsComplete() ? 0 : static_cast<float>(m_ticksLeft) / 30.0f; }
  bool AutoRetreat() const { return m_ticksLeft <= m_autoRetreatPoint; }

  // As the game's settings have it, in ticks, until the retreat.
  static int32_t WholeLength();

 private:
  int32_t m_ticksLeft;
  int32_t m_autoRetreatPoint;
};

}  // namespace qorv
