// Records that a building was destroyed. If InputRecorder::ActOnDeathNotices is set, playback destroys it in the same
// tick. Recordings contain many of these records, so each is serialized as a short string.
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
  Ref<TargetableInstanceRecordData> m_unit;  // the attacker; may be null
};

}  // namespace qorv
