#include "simulation/state/BuildingInstanceRecordData.h"

#include "foundation/types/Describe.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/state/GameInstance.h"
#include "simulation/state/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}

Ref<TargetableInstance> BuildingInstanceRecordData::GetInstance(GameInstance& a_game) const {
  return a_game.CurrentTown ? a_game.CurrentTown->GetBuildingById(InstanceID()) : nullptr;
}

}  // namespace qorv
