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
  QORV_FIELDS(m_templateID, m_debugName, m_maxAttackCount, m_maxVictoryCount, m_maxActive, m_replenishTime,
              m_refreshTime, m_forcedResetResourceType, m_forcedResetCost, m_fullHistoryAction, m_poiGroups,
              m_requiredTutorialID, m_tutorialPOIID);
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
