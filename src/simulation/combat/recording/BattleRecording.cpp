/*
 * Registers the fields of a battle recording and of its starting units for serialization.
 */
#include "simulation/combat/recording/BattleRecording.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/recording/BuildingDestroyedRecord.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/player/CitizenData.h"

namespace qorv {

QORV_DESCRIBE(StartingUnitInfo) {
  type.In<InputRecorder>();
  QORV_FIELDS(m_templateID, m_position, m_rotation, m_wandering, m_useRoads, m_level);
}
QORV_DESCRIBE(BattleRecording) {
  type.In<InputRecorder>();
  QORV_FIELDS(m_deployRecords, m_destroyRecords, m_otherInputRecords, m_combatStart, m_combatDuration,
              m_initialTownStateJSON, m_rndSeed, m_army, m_startingUnits, m_pvp, m_adj, m_version);
}

BattleRecording::BattleRecording() = default;
// Defined here, where the record and citizen types are included, because the header only declares
// them and the destructor has to release the references to them.
BattleRecording::~BattleRecording() = default;

}  // namespace qorv
