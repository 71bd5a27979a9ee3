// One-time conversions of older player data. They require the current player.
#pragma once

namespace qorv {

class Routine;

class ConvertDataUtility {
 public:
  // Turns off PNEnabled in the player's record. Push notifications are now configured on the device.
  static void ConvertPNData();
  static void ClearPNFilters();
  // Daily missions now follow the regions of the map. Resets them to continue after the last completed point of
  // interest.
  static Routine ConvertDailyMissionData();
};

}  // namespace qorv
