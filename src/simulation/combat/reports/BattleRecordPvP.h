// An attack on a player's town. Those on the player's own town make up the defence log.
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

  // --- For the defence log; the server is told ---
  std::vector<Ref<UnitTemplate>> UnitsUsed() const;  // by seat
  void RemoveRecord();
  void MarkBattleRecordWatched();
  // Starts an attack on the attacker. It counts once his town is there.
  void GetRevengeTarget(std::function<void()> a_onLoaded);
  static void MarkAllBattleRecordsViewed();

  Ref<PvPTarget> m_defender;
  std::optional<std::string> m_defenderProfileID;  // from the server
  std::string m_defenderName;
  int32_t m_defenderLevel = 0;
  int32_t m_defenderELOChange = 0;
  std::vector<int32_t> m_citizenLevels;   // by seat
  std::vector<int32_t> m_citizensKilled;  // by seat
  int32_t m_attackerELO = 0;
  int32_t m_attackerBand = 0;
  int32_t m_attackerELOChange = 0;
  Enums::SURVIVALREWARDBAND m_attackerRewardBand = Enums::SURVIVALREWARDBAND::BRONZE;
  bool m_revengeTaken = false;  // sent: it was one; received: it was answered with one
  bool m_hasBeenViewed = false;
  bool m_hasBeenWatched = false;
};

}  // namespace qorv
