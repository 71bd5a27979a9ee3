#include "simulation/units/TargetableInstanceRecordData.h"

#include "foundation/types/Describe.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE(TargetableInstanceRecordData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_instanceID);
}
QORV_DESCRIBE(UnitInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(AttackerUnitInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(DefenderUnitInstanceRecordData) {
  type.Namespace("QorvSim.Common");
}

Ref<TargetableInstance> AttackerUnitInstanceRecordData::GetInstance(GameInstance& a_game) const {
  return a_game.CurrentTown ? a_game.CurrentTown->GetAttackerByID(InstanceID()) : nullptr;
}
Ref<TargetableInstance> DefenderUnitInstanceRecordData::GetInstance(GameInstance& a_game) const {
  return a_game.CurrentTown ? a_game.CurrentTown->GetDefenderByID(InstanceID()) : nullptr;
}

}  // namespace qorv
