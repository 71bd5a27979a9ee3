// Commands for the points of the map that come and go, and for the missions.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class MissionCommands final : public Object {
  QORV_TYPE(MissionCommands, Object)
 public:
  static void ForceResetAllPeriodicPOIControllers();
  static void ResetPeriodicPOIControllerRefreshTimer(int32_t a_controllerID);
  static void ExpirePeriodicPOIControllerReplenishTimer(int32_t a_controllerID);
  static void ForceResetPeriodicPOIController(int32_t a_controllerID);  // paid, as by the player
  static void ForcePeriodicPOIActive(int32_t a_poiID);
  static void LogPeriodicPOIControllerTimers(int32_t a_controllerID);
  static void LogPOIsForPeriodicPOIControllerGroup(int32_t a_groupID);
  static void SetPeriodicPOIControllerReplenishTimeRemaining(int32_t a_controllerID, int32_t a_timeRemainingInMinutes);
  static void SetPeriodicPOIControllerGroupRefreshTimeRemaining(int32_t a_groupID, int32_t a_timeRemainingInMinutes);
  static void ForceResetAllMissions();
  static void ForceResetDailyMissions();
  static void ResetDailyMissionsTimer();
  static void CompleteDailyMissions();
};

}  // namespace qorv
