// Templates for the components of live events: maps, changed prices and leaderboards. Markets have their own file.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "simulation/world/events/RewardProgressBarTemplate.h"

namespace qorv {

class QorvEventComponentTemplate : public Object {
  QORV_TYPE(QorvEventComponentTemplate, Object)
 public:
  int32_t m_templateID = 0;
};

class QorvEventMapComponentTemplate : public QorvEventComponentTemplate {
  QORV_TYPE(QorvEventMapComponentTemplate, QorvEventComponentTemplate)
 public:
  int32_t m_regionID = 0;
  int32_t m_regionPrefabTID = 0;
};

// Replaces one cost table with another while an instance of the event exists.
class QorvEventPriceChangeComponentTemplate : public QorvEventComponentTemplate {
  QORV_TYPE(QorvEventPriceChangeComponentTemplate, QorvEventComponentTemplate)
 public:
  int32_t m_baseCostTableID = 0;
  int32_t m_eventCostTableID = 0;
};

class QorvEventLeaderboardComponentTemplate : public QorvEventComponentTemplate {
  QORV_TYPE(QorvEventLeaderboardComponentTemplate, QorvEventComponentTemplate)
 public:
  using RewardBreakpoint = RewardProgressBarTemplate::RewardBreakpoint;

  // The breakpoint of the tier that contains the rank, or null if the rank is below the last tier.
  RewardBreakpoint* GetBreakpointForRank(int32_t a_rank) const;

  int32_t m_rewardProgressBarID = 0;  // the progress bar that counts the score
  int32_t m_startingProgress = 0;
  std::string m_worldEventTaskName;
  int32_t m_minRequiredPoints = 0;  // the score must be higher than this to get a reward
  // One for each tier, the best tier first. The value is the last rank of the tier.
  std::vector<Ref<RewardBreakpoint>> m_rankBreakpoints;
};

}  // namespace qorv
