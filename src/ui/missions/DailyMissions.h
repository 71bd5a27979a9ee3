// What the missions screen, its rows and the item of the town HUD ask of the missions of a day.
#pragma once

#include <cstdint>

#include "engine/routines/Routine.h"

namespace qorv {

class MissionGroupInstance;
class MissionInstance;

struct DailyMissions {
  struct Progress {
    int32_t current = 0;
    int32_t goal = 0;
    bool IsDone() const { return goal > 0 && current >= goal; }
  };

  // Brings the missions in step with the server where that is needed, and ends when they are.
  static Routine Synchronise();
  static void RequestUpdates();  // the same without waiting

  static bool IsPVPDailyMission(const MissionInstance& a_mission);
  static bool IsDailyGroupMission(const MissionInstance& a_mission);

  // The mission of the region whose turn it is, by its place in the group.
  static int32_t RegionSlot(const MissionGroupInstance& a_group);
  // By the list of the map's regions; -1 for the mission of no region.
  static int32_t RegionIndexOf(const MissionInstance& a_mission);
  // The missions of regions count the points that were won there, but for the last one of the group.
  static Progress ProgressOf(const MissionInstance& a_mission, int32_t a_subMissionIndex);
};

}  // namespace qorv
