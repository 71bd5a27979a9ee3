// An attack on a player's town. Those on the player's own town make up the defence log.
#pragma once

#include "simulation/combat/BattleRecord.h"

namespace qorv {

class BattleRecordPvP : public BattleRecord {
  QORV_TYPE(BattleRecordPvP, BattleRecord)
 public:
  BattleRecordPvP() = default;

  std::string m_defenderName;
  int32_t m_defenderLevel = 0;
  std::vector<int32_t> m_citizenLevels;   // by seat
  std::vector<int32_t> m_citizensKilled;  // by seat
  bool m_revengeTaken = false;            // sent: it was one; received: it was answered with one
  bool m_hasBeenViewed = false;
  bool m_hasBeenWatched = false;
};

}  // namespace qorv
