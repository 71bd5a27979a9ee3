/*
 * Turns the recorded building id back into the building of the current town, and gives null while
 * the game has no current town.
 */
#include "simulation/town/buildings/BuildingInstanceRecordData.h"

#include "foundation/types/Describe.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}

Ref<TargetableInstance> BuildingInstanceRecordData::GetInstance(GameInstance& a_game) const {
  return a_game.CurrentTown ? a_game.CurrentTown->GetBuildingById(InstanceID()) : nullptr;
}

}  // namespace qorv
