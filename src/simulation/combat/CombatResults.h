// What becomes of a battle once it was fought: its record goes to the server, and the answer to the player, the
// missions and the reports.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/ports/AnalyticsPort.h"

namespace qorv {

class BattleRecord;
class BattleRecordEvent;
class BattleRecordPvP;
class BattleResultData;
class BattleResultEventPvE;
class BattleResultPvE;
class BattleResultPvP;
class CombatManager;
class LootTableRewards;
class MapPOIData;
class PendingCombatResult;
class PlayerData;
class POIData;
class PvPTarget;

// A battle as it ended. A value: the next one may have begun when the server answers.
struct FoughtBattle {
  FoughtBattle() = default;
  explicit FoughtBattle(const BattleRecordPvP& a_record);  // an attack of which no more is known

  std::string id;
  Location location;
  Ref<PvPTarget> defender;  // none but for attacks on players
  std::string townName;
  Ref<POIData> layout;  // of the last point of interest, as is the next one; both may be none
  Ref<MapPOIData> point;
  int32_t stars = 0;
  int32_t timeRemaining = 0;  // in seconds
  int32_t secondsLeft = 0;    // as reports count them, without the time that stars add
  int32_t towersAlive = 0;
  std::vector<int32_t> towersDestroyed;  // template ids
  std::vector<int32_t> unitsUsed;        // by seat; 0: empty
  bool wasConceded = false;
  bool isRevenge = false;
  std::vector<TroopEntry> troops;
  std::vector<TowerEntry> towers;
};

// One for each battle. It lives until the server has answered.
class CombatResults final : public Object {
 public:
  using PvPCallback = std::function<void(BattleResultPvP*)>;  // gets none when there is no result

  // The pending result of a battle that needs no upload is given here.
  CombatResults(CombatManager& a_combat, FoughtBattle a_battle, Ref<PendingCombatResult> a_pending = nullptr);
  ~CombatResults() override;

  Ref<PendingCombatResult> UploadPvPBattleResults(const Ref<BattleRecord>& a_record, PvPCallback a_callback);
  Ref<PendingCombatResult> UploadPvEBattleResults(const Ref<BattleRecord>& a_record);
  Ref<PendingCombatResult> UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record);

  void ProcessBaseBattleResultResponse(const BattleResultData& a_result);
  void ProcessPvPResults(BattleResultPvP& a_result);
  void ProcessPvEResults(const BattleResultPvE& a_result);
  void MarkPOIComplete(const BattleResultPvE& a_result);
  void MarkEventPOIComplete(const BattleResultEventPvE& a_result);
  static bool HasRewards(const BattleResultData& a_result);
  static int32_t GetNumMeteorRewards(const BattleResultData& a_result);
  static void CountMeteors(const LootTableRewards& a_rewards);  // for the missions

 private:
  template <class Result, class Process>
  void Apply(Result* a_answer, const Process& a_process);
  PlayerData* Player() const;  // may be none
  int32_t Outcome(bool a_won) const { return m_battle.wasConceded ? 2 : a_won; }
  int32_t GrantPvPRewards(const BattleResultPvP& a_result, int32_t a_band, bool a_locksmithFull);
  void GrantPvERewards(const BattleResultPvE& a_result);
  void ReportMapComplete();
  void SendAnalyticsTroops() const;
  void SendAnalyticsTowers() const;

  const Ref<CombatManager> m_combat;
  const FoughtBattle m_battle;
  Ref<PendingCombatResult> m_pending;
};

}  // namespace qorv
