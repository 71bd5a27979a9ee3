#include "simulation/combat/BuildingDestroyedRecord.h"

#include "foundation/types/Describe.h"
#include "simulation/combat/InputRecorder.h"
#include "simulation/state/GameInstance.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

QORV_DESCRIBE(BuildingDestroyedRecord) {
  type.Namespace("QorvSim.Common");
  type.Add("m_building", &Self::m_building);
  type.Add("m_unit", &Self::m_unit);
}

BuildingDestroyedRecord::BuildingDestroyedRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_building,
                                                 Ref<TargetableInstanceRecordData> a_unit)
    : InputRecord(a_game), m_building(std::move(a_building)), m_unit(std::move(a_unit)) {}

void BuildingDestroyedRecord::Playback() {
  const Ref<TargetableInstance> building = m_building ? m_building->GetInstance(*Game) : nullptr;
  if (!building || !Game->Input->ActOnDeathNotices) return;
  const Ref<TargetableInstance> unit = m_unit ? m_unit->GetInstance(*Game) : nullptr;
  building->ApplyDamage(unit.Get(), building->HP, nullptr, true);
}

}  // namespace qorv
