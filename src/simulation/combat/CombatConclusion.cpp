// CombatManager: the conclusion of a finished fight. Reports the outcome to missions and sends the battle record to the
// server. Fights that the server does not evaluate are evaluated here.
#include <algorithm>

#include "foundation/logging/Guarded.h"
#include "net/ClientConfig.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/MapActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/CombatResults.h"
#include "simulation/combat/CombatRulesManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameInstance.h"
#include "simulation/guild/GuildSafe.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/ports/WorldMapPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/PvPRankManager.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"
#include "storage/LocalData.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

PlayerData* CombatManager::Player() const {
  return Game->Player ? Game->Player->Data.Get() : nullptr;
}
std::vector<int32_t> CombatManager::PlayerSeats() const {
  const TownArmyList* army = Game->Player ? Game->Player->Army() : nullptr;
  return army ? army->m_occupantIDs : std::vector<int32_t>();
}
void CombatManager::SetReplayRecord(Ref<BattleRecord> a_record) {
  m_replayRecord = std::move(a_record);
}

Ref<PendingCombatResult> CombatManager::ConcludeOnce(int32_t a_timeRemaining) {
  if (!m_conclusion) m_conclusion = HandleCombatConclusion(a_timeRemaining);
  return *m_conclusion;
}
// An error must not prevent the caller from saving or loading the player.
void CombatManager::ConcludeAtOnce() {
  if (CurrentStage != Stage::PostCombat) return;
  Guarded(this, "ConcludeOnce", [this] { ConcludeOnce(SecondsLeft()); });
}

Ref<PendingCombatResult> CombatManager::HandleCombatConclusion(int32_t a_timeRemaining) {
  ShutdownCombat(false);
  m_townHealth = RemainingTownHealthPercent();
  if (m_townHealth == 0) StarsAwarded = MaxStars;
  const bool isWon = IsVictory();
  CollectDestroyedTowers();
  ReportCombatEnded(CountNewStars(isWon));

  Ref<PendingCombatResult> pending;
  if (m_location.Type == OWNTOWN) {
    pending = ConcludeOwnTown(isWon && !m_initFailed, m_initFailed ? 0 : 100 - m_townHealth, a_timeRemaining);
  } else if (m_initFailed) {
    // The fight never started, so there is no result to send.
  } else if (m_location.Type == PVPTOWNS) {
    pending = ConcludePvP(a_timeRemaining);
  } else if (m_location.Type == QUEST && Quest) {
    pending = ConcludeQuest(a_timeRemaining);
  } else if (m_location.Type == SUPPLYRUN || m_location.Type == QUEST) {
    pending = ConcludeSupplyRun(a_timeRemaining);
  } else if (m_location.Type == EVENT && EventMapComponentInstance) {
    pending = ConcludeEvent(a_timeRemaining);
  } else if (m_location.Type == TUTORIAL) {
    pending = ConcludeTutorial(isWon, a_timeRemaining);
  } else if (m_location.Type == REPLAY && m_replayRecord) {
    pending = ConcludeReplay(a_timeRemaining);
  }
  m_unitsKilled.clear();
  CombatHudPort::Get().DeactivatePowerButtons();
  return pending;
}

void CombatManager::CollectDestroyedTowers() {
  m_towersDestroyed.clear();
  for (const Ref<BuildingTileOccupant>& occupant : Game->CurrentTown->Data->Grid->GetBuildings(false)) {
    const BuildingInstance* building = occupant->BuildingInstance();
    if (!building || building->HP > 0 || !As<TowerDataTemplate>(building->Template())) continue;
    m_towersDestroyed.push_back(building->TemplateID());
  }
}

// --- Mission and guild progress ---

static int32_t NewStars(const MapPOIData* a_point, int32_t a_stars) {
  return a_point ? a_stars - std::max(a_point->HighestRewardCollected(), 0) : -1;
}

int32_t CombatManager::CountNewStars(bool a_won) const {
  if (m_location.Type == SUPPLYRUN) {
    const MapPOIData* point = WorldMapPort::Get().FindPOIInCurrentRegion(m_location.POITemplateId);
    const int32_t newStars = NewStars(point, StarsAwarded);
    NotifyGuildStarProgress(GetGuildStarsEarned(point, a_won, StarsAwarded, newStars));
    return newStars;
  }
  if (m_location.Type != EVENT || !EventMapComponentInstance || !Player() || !Player()->QorvEventData) return -1;
  const auto* map = Player()->QorvEventData->m_activeMapContainer.Find(*EventMapComponentInstance->m_instanceIdentifier,
                                                                       EventMapComponentInstance->m_componentId);
  return NewStars(map ? map->LookupPOIByID(m_location.POITemplateId) : nullptr, StarsAwarded);
}

void CombatManager::ReportCombatEnded(int32_t a_newStars) {
  TellMissions({New<MissionCombatEndedData>(StarsAwarded, a_newStars, m_location)}, ToldTo::Both);
}

int32_t CombatManager::GetGuildStarsEarned(const MapPOIData* a_poiData, bool a_won, int32_t a_starsAwarded,
                                           int32_t a_newStarsAwarded) {
  const MapPOITemplate* point = a_poiData ? a_poiData->Template() : nullptr;
  if (!point) return 0;
  if (!point->m_isFarmable) return std::max(a_newStarsAwarded, 0);
  return a_won || a_poiData->HighestRewardCollected() < 1 ? a_starsAwarded : 0;
}

void CombatManager::NotifyGuildStarProgress(int32_t a_stars) {
  const Ref<GuildSafe> safe = GuildSafe::Current();
  const std::string playerID = LoginPort::Get().HandleID();
  if (safe && safe->GetTier() != safe->GetMaxTier() && !safe->PlayerIsExcluded(playerID)) {
    safe->AddStars(a_stars, playerID);
  }
}

// --- Battle records for the server ---

void CombatManager::FillRecord(BattleRecord& a_record, int32_t a_damage, int32_t a_timeRemaining) {
  Game->Input->FilterDeathRecords();
  a_record.m_guid = m_battleGUID ? m_battleGUID->ID() : "";
  a_record.m_attackerHandleID = LoginPort::Get().HandleID();
  a_record.m_attackerName = Game->PlayerTown->DisplayName();
  a_record.m_attackerLevel = Game->PlayerTown->TownLevel();
  a_record.m_attackTime = QorvTime(m_combatStart);
  a_record.m_starsAwarded = StarsAwarded;
  a_record.m_damageDone = a_damage;
  a_record.m_timeRemaining = a_timeRemaining;
  a_record.m_replayData = Game->Input->Recording();
  a_record.m_combatDuration = m_combatDuration;
  a_record.m_clientVersion = ClientConfig::AppVersion();
  a_record.m_citizenIDs = PlayerSeats();
}
void CombatManager::FillPoint(BattleRecordPvE& a_record) const {
  a_record.m_poiTID = POITemplate::IdOf(m_lastPOI.Get());
  a_record.m_loadedFromCSR = m_location.LoadedFromCSR;
}

Ref<PendingCombatResult> CombatManager::ConcludePvP(int32_t a_timeRemaining) {
  if (RetreatWhileScouting) m_battleGUID.emplace().GenerateID();
  const auto record = New<BattleRecordPvP>();
  FillRecord(*record, StarsAwarded == MaxStars ? 100 : 100 - m_townHealth, a_timeRemaining);
  if (RetreatWhileScouting) record->m_replayData = nullptr;
  record->m_defender = DefendingPlayer;
  record->m_defenderName = Game->CurrentTown->DisplayName();
  record->m_defenderLevel = Game->CurrentTown->TownLevel();
  record->m_citizenLevels = CitizenLevels(record->m_citizenIDs);
  for (const int32_t id : record->m_citizenIDs) {
    const auto killed = m_unitsKilled.find(id);
    record->m_citizensKilled.push_back(id != 0 && killed != m_unitsKilled.end() ? killed->second : 0);
  }
  record->m_energyUsed = m_usedEnergy;
  record->m_revengeTaken = IsRevenge;
  record->m_forceResim = ClientPort::Get().CSREnabled();
  record->m_towersDestroyed = m_towersDestroyed;
  if (LocalData* local = ClientPort::Get().LocalDataContainer()) local->SetLastActivePvPBattle(record);
  NotifyGuildStarProgress(StarsAwarded);
  return UploadPvPBattleResults(record, nullptr);
}

// Combines stars and damage in one number that orders results by stars first. The lower 32 bits contain the damage in
// hundredths of a percent.
static int64_t DamageRating(int32_t a_stars, int32_t a_hpBefore, int32_t a_hpLeft) {
  const float lost = static_cast<float>(a_hpBefore - a_hpLeft) * 10000.0f;
  const int32_t damage = a_hpBefore == 0 ? 0 : FixedValue::Truncate(lost / static_cast<float>(a_hpBefore));
  return (int64_t{a_stars} << 32) | int64_t{damage};
}

Ref<PendingCombatResult> CombatManager::ConcludeSupplyRun(int32_t a_timeRemaining) {
  const bool isWhole = StarsAwarded == MaxStars;
  if (isWhole) m_currentTownHP = 0;
  const auto record = New<BattleRecordSupplyRun>();
  FillRecord(*record, isWhole ? 100 : 100 - m_townHealth, a_timeRemaining);
  FillPoint(*record);
  record->m_poiTemplateID = m_location.POITemplateId;
  record->m_regionID = m_location.MapRegionId;
  record->m_newDamageRating = DamageRating(StarsAwarded, m_precombatTownHP, m_currentTownHP);
  record->m_newTimeRemaining = std::max(0, m_location.InitialCombatTime * 30 - m_combatTime);
  record->m_currentDamageRating = m_location.PlayerHighScore;
  record->m_currentTimeRemaining = m_location.PlayerBestTime;
  record->m_energyUsed = m_usedEnergy;
  const Ref<PendingCombatResult> pending = UploadPvEBattleResults(record);
  const int64_t bestTime = std::max(m_location.PlayerBestTime, record->m_newTimeRemaining);
  if (Game->Player) {
    Game->Player->HandlePOICompletion(StarsAwarded, static_cast<int32_t>(bestTime), m_location.POITemplateId, MaxStars,
                                      StarsAwarded >= m_location.MinVictoryStars);
  }
  return pending;
}

Ref<PendingCombatResult> CombatManager::ConcludeQuest(int32_t a_timeRemaining) {
  const auto record = New<BattleRecordQuest>();
  FillRecord(*record, StarsAwarded == MaxStars ? 100 : 100 - m_townHealth, a_timeRemaining);
  FillPoint(*record);
  record->m_questTemplateID = Quest->TemplateID;
  record->m_towersDestroyed = m_towersDestroyed;
  const Ref<PendingCombatResult> pending = UploadPvEBattleResults(record);
  const POIData* point = LastPOIData();
  if (point && StarsAwarded >= point->MinStarsForVictory()) {
    m_currentTownHP = 0;
    CitizenData* citizen = Game->PlayerTown->Data->GetCitizenDataByID(Quest->CitizenID);
    if (citizen) citizen->SetQuestCompleted(true);
  }
  return pending;
}

Ref<PendingCombatResult> CombatManager::ConcludeEvent(int32_t a_timeRemaining) {
  const auto record = New<BattleRecordEvent>();
  FillRecord(*record, StarsAwarded == MaxStars ? 100 : 100 - m_townHealth, a_timeRemaining);
  FillPoint(*record);
  record->m_regionID = m_location.MapRegionId;
  record->m_poiTemplateID = m_location.POITemplateId;
  record->m_identifier = EventMapComponentInstance->m_instanceIdentifier;
  record->m_mapComponentID = EventMapComponentInstance->m_componentId;
  record->m_towersDestroyed = m_towersDestroyed;
  return UploadEventPvEBattleResults(record);
}

// --- Fights evaluated by the client ---

Ref<PendingCombatResult> CombatManager::ConcludeOwnTown(bool a_won, int32_t a_damage, int32_t a_timeRemaining) {
  if (StarsAwarded == MaxStars) m_currentTownHP = 0;
  const auto result = New<BattleResultPvP>();
  result->m_won = a_won;
  result->m_percentDamage = a_damage;
  if (Player()) result->m_newRankData = Player()->PvP;
  auto pending = New<PendingCombatResult>();
  ProcessPvPResults(*result, a_timeRemaining, pending.Get());
  return pending;
}

Ref<PendingCombatResult> CombatManager::ConcludeTutorial(bool a_won, int32_t a_timeRemaining) {
  constexpr int32_t c_maxRecords = 10, c_maxStreak = 99;
  const auto result = New<BattleResultPvP>();
  result->m_won = a_won;
  result->m_percentDamage = 100 - m_townHealth;
  result->m_attackerVPChange = a_won;
  if (const Ref<PvPData> old = Player() ? Player()->PvP : nullptr) {
    const auto rank = New<PvPData>();
    rank->SetCurrentBandID(old->CurrentBandID());
    rank->VictoryPoints = old->VictoryPoints;
    rank->Shared->ELO = old->Shared->ELO;
    old->UpdateAttackRecord(a_won, c_maxRecords, c_maxStreak, -1, 0);
    rank->UpdateAttackRecord(a_won, c_maxRecords, c_maxStreak, -1, 0);
    if (a_won) {
      const PvPBandTemplate* band = PvPRankManager::Get().GetPvPBand(0);
      if (++rank->VictoryPoints > (band ? band->VictoryPointsNeeded : 0)) {
        rank->SetCurrentBandID(1);
        rank->VictoryPoints = 1;
        result->m_bandChanged = true;
      }
      rank->SetWinStreak(old->WinStreak());
    } else {
      rank->SetLossStreak(old->LossStreak());
    }
    result->m_newRankData = rank;
  }
  const auto action = New<UpdatePlayerPvPRecordAction>();
  action->m_win = a_won;
  ServerActionManager::SendAction(action);
  auto pending = New<PendingCombatResult>();
  ProcessPvPResults(*result, a_timeRemaining, pending.Get());
  return pending;
}

// Evaluates the replay from the defender's point of view.
Ref<PendingCombatResult> CombatManager::ConcludeReplay(int32_t a_timeRemaining) {
  StarsAwarded = m_replayRecord->m_starsAwarded;
  if (StarsAwarded == MaxStars) m_currentTownHP = 0;
  const auto result = New<BattleResultPvP>();
  result->m_won = m_combatRules && StarsAwarded < m_combatRules->m_minStarsForVictory;
  result->m_percentDamage = m_replayRecord->m_damageDone;
  if (const auto record = As<BattleRecordPvP>(m_replayRecord)) {
    result->m_attackerELOChange = record->m_defenderELOChange;
  }
  CombatHudPort::Get().SetPvPResults(*result);
  const bool isFull = Player() && Player()->Info && Player()->Info->Locksmith && Player()->Info->Locksmith->IsFull();
  auto pending = New<PendingCombatResult>();
  pending->SetCombatCompletionState({*result, StarsAwarded, a_timeRemaining, isFull, m_lastMapPOIData});
  return pending;
}

// --- FinishedBattle and CombatResults ---

FinishedBattle CombatManager::CreateFinishedBattle(int32_t a_timeRemaining) const {
  constexpr int32_t c_countedTicks = 3600;
  FinishedBattle battle;
  battle.id = m_battleGUID ? m_battleGUID->ID() : "";
  battle.location = m_location;
  battle.defender = DefendingPlayer;
  battle.townName = Game->CurrentTown->DisplayName();
  battle.layout = LastPOIData();
  battle.point = m_lastMapPOIData;
  battle.stars = StarsAwarded;
  battle.timeRemaining = a_timeRemaining;
  battle.secondsLeft = std::max(0, c_countedTicks - m_combatTime) / 30;
  battle.towersAlive = m_postCombatTowersAlive;
  battle.towersDestroyed = m_towersDestroyed;
  battle.unitsUsed = PlayerSeats();
  battle.wasConceded = m_wasConceded;
  battle.isRevenge = IsRevenge;
  battle.troops = AnalyticsPort::Get().Troops();
  battle.towers = AnalyticsPort::Get().Towers();
  return battle;
}

Ref<PendingCombatResult> CombatManager::UploadPvPBattleResults(const Ref<BattleRecord>& a_result,
                                                               PvPCallback a_callback) {
  return New<CombatResults>(*this, CreateFinishedBattle(a_result->m_timeRemaining))
      ->UploadPvPBattleResults(a_result, std::move(a_callback));
}
void CombatManager::UploadDelayedPvPBattleResults(const Ref<BattleRecordPvP>& a_battleRecord,
                                                  PvPCallback a_completeCallback, bool /*a_isInCombat*/) {
  New<CombatResults>(*this, FinishedBattle(*a_battleRecord))
      ->UploadPvPBattleResults(a_battleRecord, std::move(a_completeCallback));
}
Ref<PendingCombatResult> CombatManager::UploadPvEBattleResults(const Ref<BattleRecord>& a_record) {
  return New<CombatResults>(*this, CreateFinishedBattle(a_record->m_timeRemaining))->UploadPvEBattleResults(a_record);
}
Ref<PendingCombatResult> CombatManager::UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record) {
  return New<CombatResults>(*this, CreateFinishedBattle(a_record->m_timeRemaining))
      ->UploadEventPvEBattleResults(a_record);
}
void CombatManager::ProcessPvPResults(BattleResultPvP& a_result, int32_t a_timeRemaining,
                                      PendingCombatResult* a_pending) {
  New<CombatResults>(*this, CreateFinishedBattle(a_timeRemaining), a_pending)->ProcessPvPResults(a_result);
}
void CombatManager::ProcessPvEResults(BattleResultPvE* a_result, int32_t a_timeRemaining,
                                      PendingCombatResult* a_pending) {
  if (a_result)
    New<CombatResults>(*this, CreateFinishedBattle(a_timeRemaining), a_pending)->ProcessPvEResults(*a_result);
}
void CombatManager::ProcessBaseBattleResultResponse(const BattleResultData* a_result) {
  if (a_result) New<CombatResults>(*this, CreateFinishedBattle(0))->ProcessBaseBattleResultResponse(*a_result);
}
void CombatManager::MarkPOIComplete(const BattleResultPvE& a_result) {
  New<CombatResults>(*this, CreateFinishedBattle(0))->MarkPOIComplete(a_result);
}
void CombatManager::MarkEventPOIComplete(const BattleResultEventPvE& a_result) {
  New<CombatResults>(*this, CreateFinishedBattle(0))->MarkEventPOIComplete(a_result);
}
bool CombatManager::HasRewards(const BattleResultData& a_result) {
  return CombatResults::HasRewards(a_result);
}
int32_t CombatManager::GetNumMeteorRewards(const BattleResultData& a_result) {
  return CombatResults::GetNumMeteorRewards(a_result);
}

// --- Retreat while scouting ---

void CombatManager::HandlePvPScoutingConceded(const Location& a_loc) {
  m_location = a_loc;
  m_precombatTownHP = 0;
  for (const Ref<BuildingTileOccupant>& building : Game->CurrentTown->Data->Grid->GetBuildings(false)) {
    m_precombatTownHP += building->BuildingInstance()->MaxHP();
  }
  m_currentTownHP = m_precombatTownHP;
  Game->CurrentTown->Data->Dirty = true;
  m_combatTime = m_checkTime = m_combatDuration = 0;
  // Reset the values of the previous fight.
  m_combatStart = TimeUtility::Server();
  m_initFailed = false;
  StarsAwarded = m_usedEnergy = 0;
  MaxStars = CountStars();  // if this were 0, it would equal StarsAwarded and count as a full victory
  CombatHudPort::Get().RegisterCombatEvents();
  EndCombat(true);
  CombatHudPort::Get().OnPvPScoutingConceded();
}

}  // namespace qorv
