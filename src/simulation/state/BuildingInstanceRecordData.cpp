#include "simulation/state/BuildingInstanceRecordData.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/state/GameInstance.h"
#include "simulation/state/TownInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}

Ref<TargetableInstance> BuildingInstanceRecordData::GetInstance(GameInstance& a_game) const {
  const TownInstance* town = a_game.CurrentTown.Get();
  if (!town || InstanceID() == 0) return nullptr;
  if (BuildingInstance* building = town->GetBuildingById(InstanceID())) return building;
  const auto wall =
      std::ranges::find(town->Walls(), InstanceID(), [](const auto& a_wall) { return a_wall->InstanceID(); });
  return wall == town->Walls().end() ? nullptr : *wall;
}

}  // namespace qorv
