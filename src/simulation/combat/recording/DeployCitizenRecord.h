// Records that the player deployed a member of the army. The constructor assigns the id of the new unit, so that ids
// follow the order of the player's actions.
#pragma once

#include "simulation/combat/recording/InputRecord.h"

namespace qorv {

class DeployCitizenRecord final : public InputRecord {
  QORV_TYPE(DeployCitizenRecord, InputRecord)
 public:
  DeployCitizenRecord() = default;
  DeployCitizenRecord(GameInstance* a_game, FixedVector3 a_position, int32_t a_citizenTemplateID);

  bool ExecuteWhenRecorded() const override { return true; }
  void Playback() override;
  std::string PrintRecord() const override;

  int32_t m_armyIndex = -1;
  int32_t m_townID = 0;
};

}  // namespace qorv
