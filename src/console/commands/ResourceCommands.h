// Commands for the resources and experience of the player, for time, and for unlocking the world map.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class ResourceCommands final : public Object {
  QORV_TYPE(ResourceCommands, Object)
 public:
  static void AddGold(int32_t a_amount);  // negative amounts are subtracted, also by AddDust and AddTP
  static void AddDust(int32_t a_amount);
  static void AddTP(int32_t a_amount);
  static void ClearResources();
  static void AddXP(int32_t a_amount);
  static void SetCombatSpeed(int32_t a_multiplier);
  static void SetSuspendTimeout(int32_t a_seconds);
  static void LogTownVersion();
  static void LogCurrencies();
  static void LogCrystalInventory();
  static void ResetGuildSafeAlert(bool a_forceImmediateCheck);
  static void UnlockAllPOI();
  static void CompleteAllPOIs();
  static void CompleteAllPOIsInRegion(int32_t a_regionID, bool a_mainlineOnly);
};

}  // namespace qorv
