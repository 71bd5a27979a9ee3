// That a building fell in a battle. Played back, it falls in the same tick when the recorder acts on death notices.
// Recordings hold many, so each is written as one short text.
#pragma once

#include "simulation/combat/recording/InputRecord.h"

namespace qorv {

class BuildingDestroyedRecord final : public InputRecord {
  QORV_TYPE(BuildingDestroyedRecord, InputRecord)
 public:
  BuildingDestroyedRecord() = default;
  BuildingDestroyedRecord(GameInstance* a_game, Ref<TargetableInstanceRecordData> a_building,
                          Ref<TargetableInstanceRecordData> a_unit);

  void Playback() override;
  std::string PrintRecord() const override;

  Ref<TargetableInstanceRecordData> m_building;
  Ref<TargetableInstanceRecordData> m_unit;  // who did it; may be none
};

}  // namespace qorv
