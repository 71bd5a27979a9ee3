#include "simulation/combat/BattleRecording.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/BuildingDestroyedRecord.h"
#include "simulation/combat/DeployCitizenRecord.h"
#include "simulation/combat/InputRecorder.h"
#include "simulation/player/CitizenData.h"

namespace qorv {

QORV_DESCRIBE(StartingUnitInfo) {
  type.In<InputRecorder>();
  type.Add("m_templateID", &Self::m_templateID);
  type.Add("m_position", &Self::m_position);
  type.Add("m_rotation", &Self::m_rotation);
  type.Add("m_wandering", &Self::m_wandering);
  type.Add("m_useRoads", &Self::m_useRoads);
  type.Add("m_level", &Self::m_level);
}
QORV_DESCRIBE(BattleRecording) {
  type.In<InputRecorder>();
  type.Add("m_deployRecords", &Self::m_deployRecords);
  type.Add("m_destroyRecords", &Self::m_destroyRecords);
  type.Add("m_otherInputRecords", &Self::m_otherInputRecords);
  type.Add("m_combatStart", &Self::m_combatStart);
  type.Add("m_combatDuration", &Self::m_combatDuration);
  type.Add("m_initialTownStateJSON", &Self::m_initialTownStateJSON);
  type.Add("m_rndSeed", &Self::m_rndSeed);
  type.Add("m_army", &Self::m_army);
  type.Add("m_startingUnits", &Self::m_startingUnits);
  type.Add("m_pvp", &Self::m_pvp);
  type.Add("m_adj", &Self::m_adj);
  type.Add("m_version", &Self::m_version);
}

BattleRecording::BattleRecording() = default;
BattleRecording::~BattleRecording() = default;

}  // namespace qorv
