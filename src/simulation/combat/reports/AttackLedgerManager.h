// Client of the game server's attack ledger. Declares attacks, registers the records of battles, and requests the
// latest attacks on the player's own town every 120 seconds.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "net/ServerActionManager.h"
#include "platform/instances/Singleton.h"
#include "platform/timers/FrameTimers.h"

namespace qorv {

class AttackDeclarationResponse;
class BattleRecord;
class BattleRecordEvent;
class BattleRecordPvP;
class BattleResultEventPvE;
class BattleResultPvE;
class BattleResultPvP;
class LogSubSystem;
class PendingCombatResult;
class PvPData;
class PvPTarget;

using BattleLedger = std::vector<Ref<BattleRecordPvP>>;

// The latest attacks on the player's town.
class DefenseReport : public Object {
  QORV_TYPE(DefenseReport, Object)
 public:
  DefenseReport();
  ~DefenseReport() override;

  Ref<PvPData> m_latestScore;  // the player's rank data; may be null
  BattleLedger m_battleRecords;
};

class AttackLedgerManager final : public Singleton<AttackLedgerManager> {
  QORV_TYPE(AttackLedgerManager, Singleton<AttackLedgerManager>)
 public:
  static constexpr const char* PERIODIC_UPDATE_NAME = "AttackLedgerManager::PeriodicUpdate";
  static constexpr float c_checkInterval = 120;  // seconds
  static LogSubSystem& SubSys;

  // Called once, with null if there is no result.
  template <class T>
  using Callback = std::function<void(T*)>;

  AttackLedgerManager();
  ~AttackLedgerManager() override;
  void Init();  // call once after the program has started

  // Calls are counted: the checks continue after as many calls with false as with true.
  bool Paused() const { return m_pauseCount > 0; }
  void SetPaused(bool a_paused) { m_pauseCount = std::max(0, m_pauseCount + (a_paused ? 1 : -1)); }
  void ForceBattleRecordUpdate() { m_defenseReportCheckTimer.Invalidate(); }
  void CheckBattleRecordsUpdate();
  void GetBattleRecords();
  DefenseReport* LastDefenseReport() const { return m_lastDefenseReport.Get(); }

  // --- Battles of the player ---
  void DeclarePvPAttack(const std::string& a_guid, std::vector<int32_t> a_army, const std::string& a_locName,
                        Callback<AttackDeclarationResponse> a_completeCallback);
  void DeclarePvEAttack(const std::string& a_guid, std::vector<int32_t> a_army, const std::string& a_locName,
                        Callback<AttackDeclarationResponse> a_completeCallback);
  Ref<PendingCombatResult> RegisterPvPBattle(const Ref<BattleRecord>& a_result, const Ref<PvPTarget>& a_target,
                                             Callback<BattleResultPvP> a_completeCallback);
  // Return null if a_result is null.
  Ref<PendingCombatResult> RegisterPvEBattle(const Ref<BattleRecord>& a_result,
                                             Callback<BattleResultPvE> a_completeCallback);
  Ref<PendingCombatResult> RegisterEventPvEBattle(const Ref<BattleRecordEvent>& a_result,
                                                  Callback<BattleResultEventPvE> a_completeCallback);

  // --- Entries of the defence log ---
  void DismissBattleRecord(int32_t a_id);
  void MarkBattleRecordWatched(int32_t a_id);
  void LogRevengeTaken(int32_t a_id);
  void MarkAllBattleRecordsViewed();

  // --- Customer service; see AttackLedgerConsole.cpp ---
  void CSRLookForDodgyReplays();
  void CSRVTSReplay(const std::string& a_attacker, const std::string& a_defender);
  void CSRVerifyCombat(const std::string& a_savedRecording);  // empty: verifies the current recording
  void CSRAddVP(int32_t a_amount);
  void CSRFetchBattleRecordsByName(const std::string& a_name);
  void CSRFetchPlayerBattleRecords(const std::string& a_playerID, const std::string& a_playerUsername);
  void CSROutputBattleLedgerSummary() const;  // writes to the log
  void CSRReplayRecord(int32_t a_index);

 private:
  static Routine CSRReplayRecordWaitForLoadingScreen(Ref<BattleRecordPvP> a_record);
  Routine PeriodicUpdateCR();
  void SendAttackDeclaration(const char* a_url, const std::string& a_guid, std::vector<int32_t> a_army,
                             const std::string& a_locName, Callback<AttackDeclarationResponse> a_completeCallback);
  void HandleDefenseReport(const ServerActionManager::Response* a_response);

  int32_t m_pauseCount = 0;
  Ref<DefenseReport> m_lastDefenseReport;
  TimerAbsolute m_defenseReportCheckTimer{c_checkInterval, true};
  bool m_defenseReportCheckRunning = false;
  BattleLedger m_csrBattleLedger;  // battles of another player
  std::string m_csrBattleLedgerPlayerName;
};

}  // namespace qorv
