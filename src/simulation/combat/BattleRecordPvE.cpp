#include "simulation/combat/BattleRecordPvE.h"

#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(BattleRecordPvE) {
  type.Add("m_poiTID", &Self::m_poiTID);
  type.Add("m_regionID", &Self::m_regionID);
}
QORV_DESCRIBE(BattleRecordSupplyRun) {
  type.Add("m_newDamageRating", &Self::m_newDamageRating);
  type.Add("m_newTimeRemaining", &Self::m_newTimeRemaining);
  type.Add("m_currentDamageRating", &Self::m_currentDamageRating);
  type.Add("m_currentTimeRemaining", &Self::m_currentTimeRemaining);
  type.Add("m_poiTemplateID", &Self::m_poiTemplateID);
}
QORV_DESCRIBE(BattleRecordQuest) {
  type.Add("m_questTemplateID", &Self::m_questTemplateID);
}
QORV_DESCRIBE(BattleRecordEvent) {
  type.Add("m_identifier", &Self::m_identifier);
  type.Add("m_mapComponentID", &Self::m_mapComponentID);
  type.Add("m_poiTemplateID", &Self::m_poiTemplateID);
}

BattleRecordEvent::BattleRecordEvent() = default;
BattleRecordEvent::~BattleRecordEvent() = default;

}  // namespace qorv
