// Brings data of players from earlier times into today's form, once each. The client runs these when its player exists.
#pragma once

namespace qorv {

class Routine;

class ConvertDataUtility {
 public:
  // Push notifications that were set in the player's data are set on the device now.
  static void ConvertPNData();
  static void ClearPNFilters();
  // Daily missions lead through the regions of the map now; they begin behind the farthest point that was completed.
  static Routine ConvertDailyMissionData();
};

}  // namespace qorv
