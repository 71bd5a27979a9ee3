// Describes groups of periodic points of interest, such as the meteors: how many are active, when they are replaced,
// and what a forced reset costs.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/time/TimeSpan.h"
#include "foundation/types/Enums.h"

namespace qorv {

class PlayerInstance;

class PeriodicPOIControllerTemplate : public Object {
  QORV_TYPE(PeriodicPOIControllerTemplate, Object)
 public:
  // What happens when the list of a group's previous points is full.
  enum class FullHistoryAction : int32_t { Clear, FIFO };

  TimeSpan ReplenishTime() const { return TimeSpan::FromHours(m_replenishTime); }
  TimeSpan RefreshTime() const { return TimeSpan::FromHours(m_refreshTime); }
  int32_t GetMaxActivePOIs(int32_t a_townLevel) const;  // -1 if the list has no entry for the level
  int32_t GetResetCostAmount(const PlayerInstance* a_player) const;

  int32_t m_templateID = 0;
  std::string m_debugName;
  int32_t m_maxAttackCount = 0;  // no limit if less than 1
  int32_t m_maxVictoryCount = 0;
  std::vector<int32_t> m_maxActive;  // by town level
  int32_t m_replenishTime = 0;       // in hours
  int32_t m_refreshTime = 0;         // in hours
  Enums::RTYPE m_forcedResetResourceType = Enums::RTYPE::GOLD;
  std::vector<int32_t> m_forcedResetCost;  // by town level
  FullHistoryAction m_fullHistoryAction = FullHistoryAction::Clear;
  std::vector<int32_t> m_poiGroups;
  int32_t m_requiredTutorialID = 0;  // none if less than 1
  int32_t m_tutorialPOIID = -1;      // -1 for none, because 0 is a valid id
};
QORV_ENUM(PeriodicPOIControllerTemplate::FullHistoryAction)

}  // namespace qorv
