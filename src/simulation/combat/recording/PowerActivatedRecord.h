// Records that a combat power was used at a position.
#pragma once

#include "simulation/combat/recording/InputRecord.h"

namespace qorv {

class PowerActivatedRecord final : public InputRecord {
  QORV_TYPE(PowerActivatedRecord, InputRecord)
 public:
  PowerActivatedRecord() = default;
  PowerActivatedRecord(GameInstance* a_game, FixedVector3 a_position, int32_t a_powerID);

  bool ExecuteWhenRecorded() const override { return true; }
  void Playback() override;
  std::string PrintRecord() const override;

  int32_t m_powerID = 0;
};

}  // namespace qorv
