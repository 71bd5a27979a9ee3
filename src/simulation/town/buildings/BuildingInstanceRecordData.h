// Refers to a building in the recording of a battle, by its building id.
#pragma once

#include "simulation/units/TargetableInstanceRecordData.h"

namespace qorv {

class BuildingInstanceRecordData final : public TargetableInstanceRecordData {
  QORV_TYPE(BuildingInstanceRecordData, TargetableInstanceRecordData)
 public:
  BuildingInstanceRecordData() = default;
  explicit BuildingInstanceRecordData(int32_t a_buildingID) : TargetableInstanceRecordData(a_buildingID) {}
  Ref<TargetableInstance> GetInstance(GameInstance& a_game) const override;
};

}  // namespace qorv
