// Commands for missions and for periodic points of interest on the map.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

// Groups static methods that the QORV_DESCRIBE block exposes as console commands, so no instance
// is needed and the class keeps no state between calls.
class MissionCommands final : public Object {
  QORV_TYPE(MissionCommands, Object)
 public:
  static void ForceResetAllPeriodicPOIControllers();
  static void ResetPeriodicPOIControllerRefreshTimer(int32_t a_controllerID);
  static void ExpirePeriodicPOIControllerReplenishTimer(int32_t a_controllerID);
  static void ForceResetPeriodicPOIController(int32_t a_controllerID);  // the player pays the usual price
  static void ForcePeriodicPOIActive(int32_t a_poiID);
  static void LogPeriodicPOIControllerTimers(int32_t a_controllerID);
  static void LogPOIsForPeriodicPOIControllerGroup(int32_t a_groupID);
  // The time is given in whole minutes, as in the group variant below, and the server's answer
  // replaces the local timers.
  static void SetPeriodicPOIControllerReplenishTimeRemaining(int32_t a_controllerID, int32_t a_timeRemainingInMinutes);
  static void SetPeriodicPOIControllerGroupRefreshTimeRemaining(int32_t a_groupID, int32_t a_timeRemainingInMinutes);
  static void ForceResetAllMissions();
  static void ForceResetDailyMissions();
  // Stops with an error while the daily missions panel still has actions.
  static void ResetDailyMissionsTimer();
  static void CompleteDailyMissions();
};

}  // namespace qorv
