// Manages combat. One instance handles all battles: scouting, the fight itself, and its end. It owns the effects and
// powers of the battle, counts energy, stars and hit points, and raises events for effects and screens. Call these
// functions in order:
//
//   combat.SetLocation(location);  // starts scouting; called again before the attack
//   combat.DeclareAttack();        // prepares the powers and, if required, declares the attack to the server
//   combat.InitiateCombat();       // starts the fight, which then runs with the logic ticks
//
// At the end of a fight, routines play the celebrations, send the battle record to the server, wait for the result and
// show it.
//
// The implementation is in CombatManager.cpp, CombatAttackPOI.cpp, CombatSetUp.cpp, CombatTick.cpp, CombatEnding.cpp,
// CombatEndSequences.cpp, CombatConclusion.cpp and CombatCinematics.cpp.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "foundation/Ref.h"
#include "foundation/events/Event.h"
#include "foundation/ids/GUID.h"
#include "foundation/math/FixedVectors.h"
#include "foundation/time/DateTime.h"
#include "platform/timers/FrameTimers.h"
#include "simulation/combat/CombatLocation.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/reports/BattleRecord.h"
#include "simulation/effects/status/PropertyModifier.h"
#include "simulation/game/FixedTimer.h"

namespace qorv {

class AttackDeclarationResponse;
class BattleRecordEvent;
class BattleRecordPvE;
class BattleRecordPvP;
class BattleResultData;
class BattleResultEventPvE;
class BattleResultPvE;
class BattleResultPvP;
class BuildingInstance;
class CitizenData;
class CitizenInstance;
class CinematicStage;
class CombatEffect;
class CombatEffectContainer;
class CombatEffectParticipant;
class CombatPower;
class CombatPowerContainer;
class CombatRulesTemplate;
class DeploymentZoneContainer;
struct FinishedBattle;
class GameInstance;
class LogSubSystem;
class MapPOIData;
class MatchMakingData;
class POIData;
class POITemplate;
class PlayerData;
class PvPTarget;
class QorvEventMapComponentInstance;
class QuestTemplate;
class Routine;
class StatusEffectSet;
class TargetableInstance;
class TownArmyList;
class TownData;
class TownInstance;
class UnitInstance;
enum class CinematicResponse : int32_t;

class CombatManager : public Object, public GameLogicProcessManager::IProcess {
  QORV_TYPE(CombatManager, Object)
 public:
  enum class Stage : int32_t { OutOfCombat, PreCombat, CombatUnderWay, PostCombat };
  // Bit flags for the parts of the tick that are active.
  enum class UpdateFlags : int32_t { None, Timer, Goo, All };
  enum class ValidationResponse : int32_t { Unknown, Invalid, Valid };

  static constexpr int32_t DEFAULT_MAX_STARS = 3;
  static constexpr float c_unitSpawnInvulnerableDuration = 0.5f;  // seconds
  static constexpr float c_unitSpawnIgnoreTargetingDuration = 0.5f;
  static LogSubSystem& SubSys;
  // Changed by console commands.
  static bool s_damageEnabled;
  static bool s_floatingTextEnabled;
  static bool s_cinematicsEnabled;

  CombatManager();
  ~CombatManager() override;

  GameInstance* Game = nullptr;

  // --- Stage and location ---
  Stage CurrentStage = Stage::OutOfCombat;  // use SetStage to raise OnCurrentStageChanged
  void SetStage(Stage a_stage);
  bool InCombat() const { return CurrentStage == Stage::CombatUnderWay; }
  bool CombatActive() const { return InCombat() && !BailOutOfCombat; }
  const Location& LastCombatLocation() const { return m_location; }
  Location::LOCATIONTYPE LastCombatLocationType() const { return m_location.Type; }
  int32_t LastCombatLocationPOITemplateID() const { return m_location.POITemplateId; }
  bool IsReplay() const { return m_location.Type == Location::LOCATIONTYPE::REPLAY; }
  bool IsInCombatType(Location::LOCATIONTYPE a_type) const { return InCombat() && m_location.Type == a_type; }
  bool IsInSupplyRun() const { return InCombat() && m_location.IsPointOfInterest(); }
  bool IsInPVP() const { return IsInCombatType(Location::LOCATIONTYPE::PVPTOWNS); }
  TownArmyList* LocationArmyList() const;  // army of the location, or else of the player; may be null

  // --- Points of interest; the last one is kept for results, the outro and retries ---
  void AttackPOI(Ref<POITemplate> a_poiTemplate, Ref<TownData> a_townData, Location a_location,
                 bool a_cinematicsEnabled, bool a_isRetry, Ref<MapPOIData> a_poiData);
  void AttackQuestPOI(Ref<QuestTemplate> a_quest, int32_t a_lockCitizenID);
  void AttackEventPOI(Ref<QorvEventMapComponentInstance> a_map, int32_t a_poiTemplateID, bool a_isFromCSR);
  bool IsActivePeriodicPOI(const Location& a_loc) const;
  void ClearPOI();
  POITemplate* LastPOI() const;
  POIData* LastPOIData() const;
  TownData* LastPOITown() const;
  MapPOIData* LastMapPOIData() const;

  // --- Cinematics ---
  using CinematicHandler = std::function<void(CinematicResponse)>;
  bool CinematicsEnabled() const { return s_cinematicsEnabled && m_location.CinematicsEnabled; }
  bool LocationHasIntroCinematic() const;  // true if an intro plays or has played before this fight
  void PlayCinematic(int32_t a_cinematicID, const POIData& a_poi, CinematicHandler a_onComplete, bool a_isOutro,
                     bool a_tryDestroyBuildings);
  void OnIntroCinematicComplete(CinematicResponse a_response);
  void OnOutroCinematicComplete(CinematicResponse a_response);
  void SkipCurrentCinematic();
  void AdvancedCinematic();  // call this when the player advances a dialog

  // --- Set-up ---
  void LoadCombatRules();  // also resets CombatTimer
  void CombatSelected(const Location& a_loc);
  void SetLocation(const Location& a_location);
  void DeclareAttack();
  void OnDeclareAttackResponse(const AttackDeclarationResponse* a_response);  // null if the request failed
  void OnDeclareAttackPvpResponse(const AttackDeclarationResponse* a_response);
  void InitiateCombat();
  bool InitFailed() const { return m_initFailed; }  // the last start threw an exception
  void ExitWhileInScouting();

  ValidationResponse CombatDeclarationResponse = ValidationResponse::Unknown;
  bool ProcessDeclarationResponse = false;  // if true, OnDeclareAttackPvpResponse stores the battle on the device
  Ref<PvPTarget> DefendingPlayer;
  Ref<MatchMakingData> MatchData;
  Ref<QuestTemplate> Quest;
  Ref<QorvEventMapComponentInstance> EventMapComponentInstance;
  const std::optional<GUID>& BattleGUID() const { return m_battleGUID; }

  // --- Logic tick ---
  void LogicUpdate() override;
  bool UpdateCombatTimer() const { return Has(UpdateFlags::Timer); }
  void SetUpdateCombatTimer(bool a_updates) { Set(UpdateFlags::Timer, a_updates); }
  bool UpdateGooBar() const { return Has(UpdateFlags::Goo); }
  void SetUpdateGooBar(bool a_updates) { Set(UpdateFlags::Goo, a_updates); }
  bool Updating() const { return m_updateFlags != UpdateFlags::None; }
  void SetUpdating(bool a_updates) { m_updateFlags = a_updates ? UpdateFlags::All : UpdateFlags::None; }
  bool MetEndCombatCondition() const;

  // --- Energy, time, stars and town health ---
  FixedValue Goo;
  int32_t RemainingCombatTicks = 0;
  Ref<FixedTimer> CombatTimer;  // displayed time
  int32_t StarsAwarded = 0;
  int32_t MaxStars = 0;
  int32_t MinVictoryStars = 0;
  int32_t SurvivingBuildings = 0;
  bool BuildingDestructionOutOfSync = false;  // in a replay: a building was destroyed in another tick than recorded
  bool IsVictory() const { return StarsAwarded >= MinVictoryStars; }
  ScalableFixedValuePropertyModifier& GooRateModifier() { return m_gooRateModifier; }
  // Return true if the energy has changed. DeductGoo stops at 0, so compare the cost with Goo before deploying a unit.
  bool DeductGoo(int32_t a_cost);
  bool AddGoo(int32_t a_amount);
  void AddGoo(BuildingInstance& a_source, int32_t a_amount);
  // a_duration is in ticks.
  void ModifyGooRechargeRate(BuildingInstance& a_source, FixedValue a_multiplier, int32_t a_duration);
  // Adds the time that the rules grant for a star building. a_ticks is ignored.
  void AddTime(BuildingInstance& a_source, int32_t a_ticks);
  void CombatTimerAdjust(int32_t a_ticks);
  static int32_t TOTAL_COMBAT_TIME();  // seconds, including the time that stars add
  int32_t RemainingTownHealthPercent() const;
  int32_t InitTownHealth() const { return m_townHealth; }
  int32_t UsedEnergy() const { return m_usedEnergy; }
  int32_t CombatTime() const { return m_combatTime; }
  int32_t SecondsLeft() const;  // based on Location::InitialCombatTime

  // --- Calls from buildings, effects and recorded inputs ---
  // ReportBuildingDestroyed and ReportBuildingDamage must not be called for walls, which do not count as buildings of
  // the town.
  void ReportBuildingDestroyed(BuildingInstance& a_building, TargetableInstance* a_source);
  void ReportBuildingDamage(BuildingInstance& a_building, int32_t a_damageAmount);
  void AddTempBuilding(Ref<BuildingInstance> a_building);
  void UpdateCombatTownHPBuildingAdded(BuildingInstance& a_instance, int32_t a_amount, bool a_newBuilding);
  Ref<CitizenInstance> DeployCitizen(FixedVector3 a_townPos, Ref<CitizenData> a_citizen, int32_t a_townID);
  BattleRecord::VerifyResult Verify(const BattleRecord& a_record) const;

  // --- End of combat ---
  bool BailOutOfCombat = false;  // set to true when the attacker concedes
  bool RunOutofTimeCombat = false;
  bool RetreatWhileScouting = false;
  bool ForceReturnToTown = false;
  bool IsRetrying = false;
  bool IsRevenge = false;
  void EndCombat(bool a_bailedOutOfCombat);
  void ShutdownCombat(bool a_bCompleteShutdown);
  void ClearCombatState();
  void FinalCombatCleanup();
  void RemoveTempBuildings();
  void ClearCombatEvents();
  void HandlePostCombatUnitSequence(const std::vector<Ref<UnitInstance>>& a_units, bool a_winner);
  // Sends the player's message to the defender: a predefined message by its id, or a_message if a_id is 0.
  void SetPVPCombatMessage(int32_t a_id, const std::string& a_message);

  // --- Conclusion ---
  // Must be called once per battle. a_timeRemaining is in seconds. Returns null if there is no result to wait for.
  Ref<PendingCombatResult> HandleCombatConclusion(int32_t a_timeRemaining);
  // Call this before replacing the town. If the sequence after a fight is still running, the battle is concluded
  // immediately, so that its result is not lost.
  void ConcludeAtOnce();
  // Returns true if an error has interrupted the sequence after the fight. The fight then does not end by itself.
  bool IsEndInterrupted() const;
  void HandlePvPScoutingConceded(const Location& a_loc);
  void SetReplayRecord(Ref<BattleRecord> a_record);  // record of the replay that is shown
  static int32_t GetGuildStarsEarned(const MapPOIData* a_poiData, bool a_won, int32_t a_starsAwarded,
                                     int32_t a_newStarsAwarded);
  static void NotifyGuildStarProgress(int32_t a_stars);

  bool WaitingOnPvPBattleResponse = false;
  using PvPCallback = std::function<void(BattleResultPvP*)>;  // called with null if there is no result
  Ref<PendingCombatResult> UploadPvPBattleResults(const Ref<BattleRecord>& a_result, PvPCallback a_callback);
  Ref<PendingCombatResult> UploadPvEBattleResults(const Ref<BattleRecord>& a_record);
  Ref<PendingCombatResult> UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record);
  // Uploads a battle that was not registered before the program ended.
  void UploadDelayedPvPBattleResults(const Ref<BattleRecordPvP>& a_battleRecord, PvPCallback a_completeCallback,
                                     bool a_isInCombat);
  // Apply a result to the current battle. a_pending may be null. Results of earlier battles are applied by
  // CombatResults.
  void ProcessPvPResults(BattleResultPvP& a_result, int32_t a_timeRemaining, PendingCombatResult* a_pending);
  void ProcessPvEResults(BattleResultPvE* a_result, int32_t a_timeRemaining, PendingCombatResult* a_pending);
  void ProcessBaseBattleResultResponse(const BattleResultData* a_result);
  void MarkPOIComplete(const BattleResultPvE& a_result);
  void MarkEventPOIComplete(const BattleResultEventPvE& a_result);
  static bool HasRewards(const BattleResultData& a_result);
  static int32_t GetNumMeteorRewards(const BattleResultData& a_result);

  // --- Effects and powers of the battle ---
  StatusEffectSet& CombatStatusEffects();
  CombatPowerContainer& Powers();
  Ref<CombatEffectContainer> m_combatEffects;
  void AddCombatEffect(Ref<CombatEffect> a_effect);  // runs from the next update of m_combatEffects on

  CombatPower* FindCombatPower(int32_t a_templateID) const;  // null if the battle has no such power

  // Assigns ids to participants of effects in order. A replay must assign the same ids.
  int32_t GetNextCombatEffectID() { return m_nextCombatEffectID++; }
  int32_t ParticipantCount() const { return m_nextCombatEffectID; }
  void ResetCombatEffectID() { m_nextCombatEffectID = 0; }
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant();
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant(TargetableInstance* a_target,
                                                                TargetableInstance* a_source);
  Ref<CombatEffectParticipant> CreateNewCombatEffectParticipant(CombatPower* a_power);

  // --- Events; participants are only created for events with listeners ---
  using CombatEvent = Event<CombatEffectParticipant&>;
  Event<Stage> OnCurrentStageChanged;
  Event<bool> OnCombatStarted;
  Event<> OnStartCombatComplete;                                // raised at the END of a fight
  static Event<const CombatCompletionState&> OnCombatComplete;  // raised before the summary is shown
  Event<BuildingInstance*> OnBuildingAdded;
  Event<UnitInstance*> OnUnitDeployed;
  Event<int32_t> OnDamageChange;  // town health in percent
  CombatEvent OnInstanceActivate;
  CombatEvent OnInstanceAttack;
  CombatEvent OnUnitDeath;
  CombatEvent OnBuildingDestroyed;
  CombatEvent OnInstanceSpawned;
  CombatEvent OnCombatPowerUsed;

  void NotifyInstanceActivate(TargetableInstance* a_instance);
  void NotifyInstanceAttack(TargetableInstance* a_attacker, TargetableInstance* a_target);
  void NotifyInstanceSpawned(TargetableInstance* a_spawn, TargetableInstance* a_source);
  void NotifyCombatPowerUsed(CombatPower* a_power);
  void NotifyUnitDeath(TargetableInstance* a_target, TargetableInstance* a_source);
  void ReportAttackingUnitDeath(UnitInstance& a_unit, TargetableInstance* a_source);
  void ReportDefenderDeath(UnitInstance& a_unit, TargetableInstance* a_source);
  void ReportCitizenDeath(UnitInstance& a_citizen, TargetableInstance* a_source);

 private:
  bool Has(UpdateFlags a_flag) const { return (int32_t(m_updateFlags) & int32_t(a_flag)) != 0; }
  void Set(UpdateFlags a_flag, bool a_on);
  static Routine WaitForCombatRulesManagerCR(Ref<CombatManager> a_self);

  void StartFight();
  void OpenDeploymentZones();
  void EndScoutingEffects();
  void CountTown();
  void AddProcesses();
  std::vector<Ref<CitizenData>> RegisterArmyPowers();
  int32_t CountStars() const;

  std::vector<int32_t> CitizenLevels(const std::vector<int32_t>& a_seats) const;  // 0 for empty seats
  void StoreDeclaredBattle();  // stores the battle, so that it reaches the server even if the program ends

  void RenewEnergy();
  void RewardStar(BuildingInstance& a_building);
  void RestoreBuildings();

  static Routine AttackPOICR(Ref<CombatManager> a_self, Ref<POITemplate> a_poiTemplate, Ref<TownData> a_townData,
                             Location a_location, bool a_isRetry, Ref<MapPOIData> a_poiData);
  static Routine WaitForCinematicUIToLoadThenAnimateAway(bool a_isQuest, bool a_isRetry,
                                                         std::function<void()> a_onComplete);
  static Routine WaitForSceneInitialized(std::optional<float> a_firstKeyFrame);
  static Routine HideCombatHUDCR();
  void CleanupCinematic();
  static Routine ReportMissingCinematicStage();

  static Routine EndOfCombatSequence(Ref<CombatManager> a_self, bool a_attackerWon, int32_t a_timeRemaining);
  static Routine SharedEndOfCombatSequence(Ref<CombatManager> a_self, int32_t a_timeRemaining, Ref<POIData> a_poi,
                                           Ref<TownInstance> a_town);
  static Routine WaitForResultCR(Ref<CombatManager> a_self, Ref<PendingCombatResult> a_result, Ref<TownInstance> a_town,
                                 bool a_hasMessage);
  Ref<PendingCombatResult> ConcludeOnce(int32_t a_timeRemaining);
  static Routine DestroyBuildingsAsyncCR(Ref<CombatManager> a_self, bool a_attackerWon);
  int32_t FindOutro(const CombatCompletionState& a_state, const POIData* a_poi) const;  // returns 0 if there is none

  PlayerData* Player() const;  // may be null
  std::vector<int32_t> PlayerSeats() const;
  void CollectDestroyedTowers();
  int32_t CountNewStars(bool a_won) const;
  void ReportCombatEnded(int32_t a_newStars);
  void FillRecord(BattleRecord& a_record, int32_t a_damage, int32_t a_timeRemaining);
  void FillPoint(BattleRecordPvE& a_record) const;
  Ref<PendingCombatResult> ConcludePvP(int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeSupplyRun(int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeQuest(int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeEvent(int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeOwnTown(bool a_won, int32_t a_damage, int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeTutorial(bool a_won, int32_t a_timeRemaining);
  Ref<PendingCombatResult> ConcludeReplay(int32_t a_timeRemaining);

  FinishedBattle CreateFinishedBattle(int32_t a_timeRemaining) const;

  Location m_location;
  Ref<CombatRulesTemplate> m_combatRules;
  UpdateFlags m_updateFlags = UpdateFlags::All;
  int32_t m_combatTime = 0;      // m_combatDuration minus the time added by stars
  int32_t m_checkTime = 0;       // ticks since changes of the town health were last reported
  int32_t m_combatDuration = 0;  // ticks of the fight, without those during which the timer was stopped
  FixedValue m_gooFrameIncrement;
  int32_t m_usedEnergy = 0;
  DateTime m_combatStart;
  std::optional<GUID> m_battleGUID;
  bool m_initFailed = false;
  bool m_wasConceded = false;                            // refers to the last fight
  std::optional<Ref<PendingCombatResult>> m_conclusion;  // result of the last fight; empty until it is concluded
  int32_t m_postCombatTowersAlive = 0;
  bool m_waitingForPVPMessage = true;
  std::vector<int32_t> m_towersDestroyed;  // template ids
  Ref<BattleRecord> m_replayRecord;

  Ref<POITemplate> m_lastPOI;
  Ref<TownData> m_lastPOITown;
  Ref<MapPOIData> m_lastMapPOIData;
  Ref<CinematicStage> m_cinematicStage;
  EventToken m_cinematicHandler;
  TimerPausable m_closeTimer{9999, false};
  TimerPausable m_tappedTimer{9999, false};
  bool m_skippedCinematic = false;
  bool m_playsIntro = false;
  int32_t m_tappedTime = 0;  // seconds until the player first advanced a dialog; 0: not yet

  Ref<StatusEffectSet> m_combatStatusEffects;
  Ref<CombatPowerContainer> m_powers;
  Ref<DeploymentZoneContainer> m_deploymentZones;
  ScalableFixedValuePropertyModifier m_gooRateModifier;
  int32_t m_nextCombatEffectID = 0;
  int32_t m_precombatTownHP = 0;
  int32_t m_currentTownHP = 0;
  int32_t m_townHealth = 100;  // percent, as last reported
  bool m_healthChanged = false;
  std::vector<Ref<BuildingInstance>> m_tempBuildings;
  std::map<int32_t, int32_t> m_unitsKilled;  // number of killed citizens by unit template id
};

}  // namespace qorv
