#include "client/start/LoadTimer.h"

#include <chrono>

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LoadEvent) {
  QORV_MEMBERS(LoadEvent, None, WorldMap, RegionMap, RegionPOI, QuestPOI, ExitCombatSummary, LoadPvPTown,
               LoadFriendTown, OpenSafe, OpenGlobalChat, OpenMeteor);
}

LogSubSystem& LoadTimer::SubSys = LogSubSystem::Create("LoadTimer", LogLevel::All);

int64_t LoadTimer::Now() {
  return std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

double LoadTimer::TimingData::GetDuration() const {
  return m_endTime ? static_cast<double>(*m_endTime - m_startTime) / c_frequency : -1;
}

double LoadTimer::ComputeMinTime(const std::vector<TimingData>& a_timings) {
  if (a_timings.empty()) return 0;
  double least = a_timings.front().GetDuration();
  for (const TimingData& timing : a_timings) least = std::min(least, timing.GetDuration());
  return least;
}
double LoadTimer::ComputeMaxTime(const std::vector<TimingData>& a_timings) {
  if (a_timings.empty()) return 0;
  double most = a_timings.front().GetDuration();
  for (const TimingData& timing : a_timings) most = std::max(most, timing.GetDuration());
  return most;
}
double LoadTimer::ComputeAverageTime(const std::vector<TimingData>& a_timings) {
  if (a_timings.empty()) return 0;
  double sum = 0;
  for (const TimingData& timing : a_timings) sum += timing.GetDuration();
  return sum / static_cast<double>(a_timings.size());
}

}  // namespace qorv
