// Measures how long the player waits for something to load. Measuring is disabled in this build: the functions that
// mark the start and end of an event do nothing.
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
    int64_t m_startTime = Now();  // in units of 1 / c_frequency seconds
    std::optional<int64_t> m_endTime;
    std::vector<std::pair<std::string, int64_t>> m_childTimingBlocks;

    void RecordEndTime() { m_endTime = Now(); }
    bool Complete() const { return m_endTime.has_value(); }
    double GetDuration() const;  // seconds; -1 if the event has not ended
  };

  static constexpr int64_t c_frequency = 1'000'000'000;
  static LogSubSystem& SubSys;

  static void BeginTimingLoadEvent(LoadEvent /*a_event*/) {}
  static void EndTimingLoadingEvent(LoadEvent /*a_event*/) {}
  static void AddChildTimingBlock(const std::string& /*a_blockName*/, int64_t /*a_duration*/) {}
  static void LogTimingData() {}

  // Return 0 if a_timings is empty.
  static double ComputeMinTime(const std::vector<TimingData>& a_timings);
  static double ComputeMaxTime(const std::vector<TimingData>& a_timings);
  static double ComputeAverageTime(const std::vector<TimingData>& a_timings);

 private:
  static int64_t Now();
};

}  // namespace qorv
