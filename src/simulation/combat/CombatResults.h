// Sends the record of a finished battle to the server, and applies the server's result to the player's data, the
// missions and the analytics.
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

// The data of a finished battle. This is a copy, because the next battle may have started when the server responds.
struct FinishedBattle {
  FinishedBattle() = default;
  explicit FinishedBattle(const BattleRecordPvP& a_record);  // for an attack of which only the record is left

  std::string id;
  Location location;
  Ref<PvPTarget> defender;  // null except for attacks on players
  std::string townName;
  Ref<POIData> layout;  // layout and map data of the last point of interest; may be null
  Ref<MapPOIData> point;
  int32_t stars = 0;
  int32_t timeRemaining = 0;  // seconds
  int32_t secondsLeft = 0;    // seconds, as reported to analytics
  int32_t towersAlive = 0;
  std::vector<int32_t> towersDestroyed;  // template ids
  std::vector<int32_t> unitsUsed;        // template ids by army seat; 0: empty
  bool wasConceded = false;
  bool isRevenge = false;
  std::vector<TroopEntry> troops;
  std::vector<TowerEntry> towers;
};

// Create one instance per battle. The request keeps it alive until the server has responded.
class CombatResults final : public Object {
 public:
  using PvPCallback = std::function<void(BattleResultPvP*)>;  // called with null if there is no result

  // a_pending is only needed for battles that are not uploaded. The upload functions create their own.
  CombatResults(CombatManager& a_combat, FinishedBattle a_battle, Ref<PendingCombatResult> a_pending = nullptr);
  ~CombatResults() override;

  Ref<PendingCombatResult> UploadPvPBattleResults(const Ref<BattleRecord>& a_record, PvPCallback a_callback);
  Ref<PendingCombatResult> UploadPvEBattleResults(const Ref<BattleRecord>& a_record);
  Ref<PendingCombatResult> UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record);

  void ProcessBaseBattleResultResponse(const BattleResultData& a_result);
  void ProcessPvPResults(BattleResultPvP& a_result);
  void ProcessPvEResults(const BattleResultPvE& a_result);
  // Update the stars of the point. Only a victory raises its OnStateChanged.
  void MarkPOIComplete(const BattleResultPvE& a_result);
  void MarkEventPOIComplete(const BattleResultEventPvE& a_result);
  static bool HasRewards(const BattleResultData& a_result);
  static int32_t GetNumMeteorRewards(const BattleResultData& a_result);
  static void CountMeteors(const LootTableRewards& a_rewards);  // reports meteors to the missions and the server

 private:
  template <class Result, class Process>
  void Apply(Result* a_answer, const Process& a_process);
  PlayerData* Player() const;  // may be null
  int32_t Outcome(bool a_won) const { return m_battle.wasConceded ? 2 : a_won; }
  int32_t GrantPvPRewards(const BattleResultPvP& a_result, int32_t a_band, bool a_locksmithFull);
  void GrantPvERewards(const BattleResultPvE& a_result);
  void ReportMapComplete();
  void SendAnalyticsTroops() const;
  void SendAnalyticsTowers() const;

  const Ref<CombatManager> m_combat;
  const FinishedBattle m_battle;
  Ref<PendingCombatResult> m_pending;
};

}  // namespace qorv
