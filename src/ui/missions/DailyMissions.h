// Queries about daily missions, shared by the missions screen, its rows and the town HUD.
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

  // Synchronises the missions with the server if necessary. Ends when they are up to date.
  static Routine Synchronise();
  static void RequestUpdates();  // like Synchronise, but does not wait

  static bool IsPVPDailyMission(const MissionInstance& a_mission);
  static bool IsDailyGroupMission(const MissionInstance& a_mission);

  // Returns the index of the current region's mission in the group.
  static int32_t RegionSlot(const MissionGroupInstance& a_group);
  // Returns an index into the map's list of regions, or -1 if the mission belongs to no region.
  static int32_t RegionIndexOf(const MissionInstance& a_mission);
  // For missions of a region, counts the points of interest won there, except for the last mission of the group.
  static Progress ProgressOf(const MissionInstance& a_mission, int32_t a_subMissionIndex);
};

}  // namespace qorv
