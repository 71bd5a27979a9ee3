/*
 * Describes the fields of the event component templates for reading and finds the reward tier for
 * a leaderboard rank.
 */
#include "simulation/world/events/QorvEventComponentTemplate.h"

#include <ranges>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvEventComponentTemplate) {
  QORV_FIELDS(m_templateID);
}
QORV_DESCRIBE(QorvEventMapComponentTemplate) {
  QORV_FIELDS(m_regionID, m_regionPrefabTID);
}
QORV_DESCRIBE(QorvEventPriceChangeComponentTemplate) {
  QORV_FIELDS(m_baseCostTableID, m_eventCostTableID);
}
QORV_DESCRIBE(QorvEventLeaderboardComponentTemplate) {
  QORV_FIELDS(m_rewardProgressBarID, m_startingProgress, m_worldEventTaskName, m_minRequiredPoints, m_rankBreakpoints);
}

QorvEventLeaderboardComponentTemplate::RewardBreakpoint* QorvEventLeaderboardComponentTemplate::GetBreakpointForRank(
    int32_t a_rank) const {
  // Walks from the worst tier to the best and keeps the last one that still reaches the rank. With
  // the values 1, 10 and 100, rank 7 passes 100 and 10, stops at 1 and gets the tier of 10. Rank
  // 101 stops at once and gets null. This needs values in ascending order.
  RewardBreakpoint* tier = nullptr;
  for (const Ref<RewardBreakpoint>& candidate : std::views::reverse(m_rankBreakpoints)) {
    if (candidate->m_value < a_rank) break;
    tier = candidate.Get();
  }
  return tier;
}

}  // namespace qorv
