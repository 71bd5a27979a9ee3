// Commands that change a running fight, and switches for debugging. Commands that influence a fight mark its recording
// as modified, since a replay would have another result.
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

  // Each of these commands turns a setting on or off.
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
