// That a building fell in a battle. Played back, it falls in the same tick when the recorder acts on death notices.
#pragma once

#include "simulation/combat/InputRecord.h"

namespace qorv {

class BuildingDestroyedRecord final : public InputRecord {
  QORV_TYPE(BuildingDestroyedRecord, InputRecord)
 public:
  BuildingDestroyedRecord() = default;
  BuildingDestroyedRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_building,
                          Ref<TargetableInstanceRecordData> a_unit);

  void Playback() override;

  Ref<TargetableInstanceRecordData> m_building;
  Ref<TargetableInstanceRecordData> m_unit;  // who did it; may be none
};

}  // namespace qorv
