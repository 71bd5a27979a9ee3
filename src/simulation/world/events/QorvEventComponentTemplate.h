// The authored parts of live events: a map, changed prices, a leaderboard. Markets have a file of their own.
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

// While an instance of the event exists, one cost table takes the place of another.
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

  // Of the tier to which the rank belongs; none below the last one.
  RewardBreakpoint* GetBreakpointForRank(int32_t a_rank) const;

  int32_t m_rewardProgressBarID = 0;  // counts the score
  int32_t m_startingProgress = 0;
  std::string m_worldEventTaskName;
  int32_t m_minRequiredPoints = 0;                       // more than these bring a reward
  std::vector<Ref<RewardBreakpoint>> m_rankBreakpoints;  // the value is the last rank of the tier, the best tier first
};

}  // namespace qorv
