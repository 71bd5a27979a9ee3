#include "simulation/world/PeriodicPOIControllerTemplate.h"

#include "foundation/types/Describe.h"
#include "simulation/player/PlayerInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(PeriodicPOIControllerTemplate::FullHistoryAction) {
  using enum PeriodicPOIControllerTemplate::FullHistoryAction;
  type.In<PeriodicPOIControllerTemplate>();
  type.Members("Clear, FIFO", {Clear, FIFO});
}
QORV_DESCRIBE(PeriodicPOIControllerTemplate) {
  type.Namespace("QorvSim.Common");
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_debugName", &Self::m_debugName);
  type.Add("m_maxAttackCount", &Self::m_maxAttackCount);
  type.Add("m_maxVictoryCount", &Self::m_maxVictoryCount);
  type.Add("m_maxActive", &Self::m_maxActive);
  type.Add("m_replenishTime", &Self::m_replenishTime);
  type.Add("m_refreshTime", &Self::m_refreshTime);
  type.Add("m_forcedResetResourceType", &Self::m_forcedResetResourceType);
  type.Add("m_forcedResetCost", &Self::m_forcedResetCost);
  type.Add("m_fullHistoryAction", &Self::m_fullHistoryAction);
  type.Add("m_poiGroups", &Self::m_poiGroups);
  type.Add("m_requiredTutorialID", &Self::m_requiredTutorialID);
  type.Add("m_tutorialPOIID", &Self::m_tutorialPOIID);
}

int32_t PeriodicPOIControllerTemplate::GetMaxActivePOIs(int32_t a_townLevel) const {
  const bool isTold = a_townLevel >= 1 && static_cast<size_t>(a_townLevel) <= m_maxActive.size();
  return isTold ? m_maxActive[a_townLevel - 1] : -1;
}

int32_t PeriodicPOIControllerTemplate::GetResetCostAmount(const PlayerInstance* a_player) const {
  const int32_t level = a_player ? a_player->TownLevel() : 0;
  const bool isTold = level > 0 && static_cast<size_t>(level) <= m_forcedResetCost.size();
  return isTold ? m_forcedResetCost[level - 1] : 0;
}

}  // namespace qorv
