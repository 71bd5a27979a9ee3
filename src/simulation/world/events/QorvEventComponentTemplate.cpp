#include "simulation/world/events/QorvEventComponentTemplate.h"

#include <ranges>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(QorvEventComponentTemplate) {
  type.Add("m_templateID", &Self::m_templateID);
}
QORV_DESCRIBE(QorvEventMapComponentTemplate) {
  type.Add("m_regionID", &Self::m_regionID);
  type.Add("m_regionPrefabTID", &Self::m_regionPrefabTID);
}
QORV_DESCRIBE(QorvEventPriceChangeComponentTemplate) {
  type.Add("m_baseCostTableID", &Self::m_baseCostTableID);
  type.Add("m_eventCostTableID", &Self::m_eventCostTableID);
}
QORV_DESCRIBE(QorvEventLeaderboardComponentTemplate) {
  type.Add("m_rewardProgressBarID", &Self::m_rewardProgressBarID);
  type.Add("m_startingProgress", &Self::m_startingProgress);
  type.Add("m_worldEventTaskName", &Self::m_worldEventTaskName);
  type.Add("m_minRequiredPoints", &Self::m_minRequiredPoints);
  type.Add("m_rankBreakpoints", &Self::m_rankBreakpoints);
}

QorvEventLeaderboardComponentTemplate::RewardBreakpoint* QorvEventLeaderboardComponentTemplate::GetBreakpointForRank(
    int32_t a_rank) const {
  RewardBreakpoint* tier = nullptr;
  for (const Ref<RewardBreakpoint>& candidate : std::views::reverse(m_rankBreakpoints)) {
    if (candidate->m_value < a_rank) break;
    tier = candidate.Get();
  }
  return tier;
}

}  // namespace qorv
