// Commands that bend a running fight, and switches that show how it works. Who changes a fight marks its recording:
// fought again it would end differently.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class CombatCommands final : public Object {
  QORV_TYPE(CombatCommands, Object)
 public:
  static void SimulateSuspend(int32_t a_timeSeconds);
  static void DestroyAllBuildingsAndWin();
  static void RefreshPowerCooldowns();
  static void StunUnits(int32_t a_time);
  static void StunTowers(int32_t a_time);
  static void StunAll(int32_t a_time);
  static void BuildingDamageFactor(float a_factor);
  static void EnergyAlwaysFull(bool a_full);
  static void ForceEndCombat(int32_t a_starsEarned);
  static void UnitInstancePoolStats();

  // Each switches to the other state.
  static void ToggleGrid();
  static void ToggleShowPathNodes();
  static void ToggleDebugUnitPathFindingOnSpawn();
  static void ToggleDebugUnitLogicDriverOnSpawn();
  static void ToggleCombatTimerPaused();
  static void ToggleDisplayGridCoords();
  static void ToggleCombatDamage();
  static void ToggleCombatFloatingText();
  static void ToggleAllDefenseTowersPaused();
  static void TogglePOIUnits();
  static void TogglePOICinematics();
  static void ToggleDisplayUnitCounts();
};

}  // namespace qorv
