// The records of fights at points of interest: on region maps, in quests and in live events.
#pragma once

#include "simulation/combat/reports/BattleRecord.h"

namespace qorv {

class QorvEventInstanceIdentifier;

class BattleRecordPvE : public BattleRecord {
  QORV_TYPE(BattleRecordPvE, BattleRecord)
 public:
  int32_t m_poiTID = 0;  // template id of the layout
  int32_t m_regionID = 0;

 protected:
  BattleRecordPvE() = default;
};

// A damage rating combines stars and damage in one number. Times are remaining ticks.
class BattleRecordSupplyRun final : public BattleRecordPvE {
  QORV_TYPE(BattleRecordSupplyRun, BattleRecordPvE)
 public:
  BattleRecordSupplyRun() = default;

  int64_t m_newDamageRating = 0;
  int64_t m_newTimeRemaining = 0;
  int64_t m_currentDamageRating = 0;  // best result before this battle
  int64_t m_currentTimeRemaining = 0;
  int32_t m_poiTemplateID = 0;  // template id of the point on the map
};

class BattleRecordQuest final : public BattleRecordPvE {
  QORV_TYPE(BattleRecordQuest, BattleRecordPvE)
 public:
  BattleRecordQuest() = default;

  int32_t m_questTemplateID = 0;
};

class BattleRecordEvent final : public BattleRecordPvE {
  QORV_TYPE(BattleRecordEvent, BattleRecordPvE)
 public:
  BattleRecordEvent();
  ~BattleRecordEvent() override;

  Ref<QorvEventInstanceIdentifier> m_identifier;
  int32_t m_mapComponentID = 0;
  int32_t m_poiTemplateID = 0;
};

}  // namespace qorv
