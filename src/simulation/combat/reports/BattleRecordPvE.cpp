#include "simulation/combat/reports/BattleRecordPvE.h"

#include "foundation/types/Describe.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"

namespace qorv {

QORV_DESCRIBE(BattleRecordPvE) {
  QORV_FIELDS(m_poiTID, m_regionID);
}
QORV_DESCRIBE(BattleRecordSupplyRun) {
  QORV_FIELDS(m_newDamageRating, m_newTimeRemaining, m_currentDamageRating, m_currentTimeRemaining, m_poiTemplateID);
}
QORV_DESCRIBE(BattleRecordQuest) {
  QORV_FIELDS(m_questTemplateID);
}
QORV_DESCRIBE(BattleRecordEvent) {
  QORV_FIELDS(m_identifier, m_mapComponentID, m_poiTemplateID);
}

BattleRecordEvent::BattleRecordEvent() = default;
BattleRecordEvent::~BattleRecordEvent() = default;

}  // namespace qorv
