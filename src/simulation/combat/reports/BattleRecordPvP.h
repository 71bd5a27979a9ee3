// The record of an attack on a player's town. The defence log shows the attacks on the player's own town.
#pragma once

#include <functional>

#include "foundation/types/Enums.h"
#include "simulation/combat/reports/BattleRecord.h"

namespace qorv {

class LogSubSystem;
class PvPTarget;
class UnitTemplate;

class BattleRecordPvP : public BattleRecord {
  QORV_TYPE(BattleRecordPvP, BattleRecord)
 public:
  static LogSubSystem& SubSys;

  BattleRecordPvP();
  ~BattleRecordPvP() override;

  // --- Defence log; changes are sent to the server ---
  std::vector<Ref<UnitTemplate>> UnitsUsed() const;  // by army seat; null for empty seats
  void RemoveRecord();
  void MarkBattleRecordWatched();
  // Starts a revenge attack on the player who attacked. When that player's town has loaded, the revenge counts as taken
  // and a_onLoaded is called.
  void GetRevengeTarget(std::function<void()> a_onLoaded);
  static void MarkAllBattleRecordsViewed();

  Ref<PvPTarget> m_defender;
  std::optional<std::string> m_defenderProfileID;  // set by the server
  std::string m_defenderName;
  int32_t m_defenderLevel = 0;
  int32_t m_defenderELOChange = 0;
  std::vector<int32_t> m_citizenLevels;   // by army seat
  std::vector<int32_t> m_citizensKilled;  // by army seat
  int32_t m_attackerELO = 0;
  int32_t m_attackerBand = 0;
  int32_t m_attackerELOChange = 0;
  Enums::SURVIVALREWARDBAND m_attackerRewardBand = Enums::SURVIVALREWARDBAND::BRONZE;
  bool m_revengeTaken = false;  // when sent: this attack was a revenge; when received: the player took revenge for it
  bool m_hasBeenViewed = false;
  bool m_hasBeenWatched = false;
};

}  // namespace qorv
