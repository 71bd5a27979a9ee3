// Marks where the player begins to wait for something, and where he no longer does. Nothing is measured in this build;
// the marks stand where a build that measures would need them.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

class LogSubSystem;

enum class LoadEvent : int32_t {
  None,
  WorldMap,
  RegionMap,
  RegionPOI,
  QuestPOI,
  ExitCombatSummary,
  LoadPvPTown,
  LoadFriendTown,
  OpenSafe,
  OpenGlobalChat,
  OpenMeteor,
};
QORV_ENUM(LoadEvent)

class LoadTimer {
 public:
  using LoadEvent = qorv::LoadEvent;

  struct TimingData {
    int64_t m_startTime = Now();  // ticks of c_frequency a second
    std::optional<int64_t> m_endTime;
    std::vector<std::pair<std::string, int64_t>> m_childTimingBlocks;

    void RecordEndTime() { m_endTime = Now(); }
    bool Complete() const { return m_endTime.has_value(); }
    double GetDuration() const;  // seconds; -1 before its end
  };

  static constexpr int64_t c_frequency = 1'000'000'000;
  static LogSubSystem& SubSys;

  static void BeginTimingLoadEvent(LoadEvent /*a_event*/) {}
  static void EndTimingLoadingEvent(LoadEvent /*a_event*/) {}
  static void AddChildTimingBlock(const std::string& /*a_blockName*/, int64_t /*a_duration*/) {}
  static void LogTimingData() {}

  // Of the durations; 0 without any.
  static double ComputeMinTime(const std::vector<TimingData>& a_timings);
  static double ComputeMaxTime(const std::vector<TimingData>& a_timings);
  static double ComputeAverageTime(const std::vector<TimingData>& a_timings);

 private:
  static int64_t Now();
};

}  // namespace qorv
