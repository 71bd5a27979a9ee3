// Hands the records of battles to the server, and applies its answers to the player.
#include <algorithm>
#include <memory>

#include "foundation/logging/Log.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/ports/CombatHudPort.h"
#include "simulation/ports/LocalBattlePort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/POIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/events/QorvEventData.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "simulation/world/events/QorvEventMapComponentInstance.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

static constexpr int32_t c_countedTicks = 3600;  // from which reports count the time that was left

// --- Uploads ---

// The answers below need the pending result that the upload has yet to give. The request lets go of both once it is
// done.

// Whatever goes wrong with an answer, the battle comes to its end. Of several states the first one counts.
template <class Answer, class Apply>
static void ApplyAnswer(PendingCombatResult* a_pending, Answer* a_answer, const Apply& a_apply) {
  try {
    if (a_answer) a_apply(*a_answer);
  } catch (const std::exception& error) {
    log::Final(CombatManager::SubSys.Error() + "The result of a battle could not be applied: " + error.what());
  }
  if (a_pending) a_pending->SetCombatCompletionState(CombatCompletionState::ERROR);
}

Ref<PendingCombatResult> CombatManager::UploadPvPBattleResults(const Ref<BattleRecord>& a_result,
                                                               PvPCallback a_callback) {
  WaitingOnPvPBattleResponse = true;
  const auto pending = std::make_shared<Ref<PendingCombatResult>>();
  const Ref<CombatManager> self = this;
  const auto onAnswer = [self, pending, callback = std::move(a_callback),
                         timeRemaining = a_result->m_timeRemaining](BattleResultPvP* a_answer) {
    if (std::exchange(self->WaitingOnPvPBattleResponse, false)) {
      if (LocalBattlePort* port = LocalBattlePort::Installed()) port->SetLastActivePvPBattle(nullptr);
      ApplyAnswer(pending->Get(), a_answer, [&](BattleResultPvP& a_battle) {
        self->ProcessBaseBattleResultResponse(&a_battle);
        self->ProcessPvPResults(a_battle, timeRemaining, pending->Get());
      });
    }
    if (callback) callback(a_answer);
  };
  *pending = AttackLedgerManager::Instance()->RegisterPvPBattle(a_result, DefendingPlayer, onAnswer);
  return *pending;
}

void CombatManager::UploadDelayedPvPBattleResults(const Ref<BattleRecordPvP>& a_battleRecord,
                                                  PvPCallback a_completeCallback, bool /*a_isInCombat*/) {
  DefendingPlayer = a_battleRecord->m_defender;
  // Missions and events hear of this battle with the answer, not of the one that was fought last.
  StarsAwarded = a_battleRecord->m_starsAwarded;
  m_towersDestroyed = a_battleRecord->m_towersDestroyed.value_or(std::vector<int32_t>());
  DestroyedBuildings = 0;
  GUID battle;
  if (GUID::TryParse(a_battleRecord->m_guid, battle)) m_battleGUID = battle;
  UploadPvPBattleResults(a_battleRecord, std::move(a_completeCallback));
}

Ref<PendingCombatResult> CombatManager::UploadPvEBattleResults(const Ref<BattleRecord>& a_record) {
  const auto pending = std::make_shared<Ref<PendingCombatResult>>();
  const Ref<CombatManager> self = this;
  const auto onAnswer = [self, pending, timeRemaining = a_record->m_timeRemaining](BattleResultPvE* a_answer) {
    ApplyAnswer(pending->Get(), a_answer, [&](BattleResultPvE& a_battle) {
      self->ProcessBaseBattleResultResponse(&a_battle);
      if (a_battle.m_won && self->m_location.Type == SUPPLYRUN) self->MarkPOIComplete(a_battle);
      self->ProcessPvEResults(&a_battle, timeRemaining, pending->Get());
    });
  };
  *pending = AttackLedgerManager::Instance()->RegisterPvEBattle(a_record, onAnswer);
  return *pending;
}

Ref<PendingCombatResult> CombatManager::UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record) {
  const auto pending = std::make_shared<Ref<PendingCombatResult>>();
  const Ref<CombatManager> self = this;
  const auto onAnswer = [self, pending, timeRemaining = a_record->m_timeRemaining](BattleResultEventPvE* a_answer) {
    ApplyAnswer(pending->Get(), a_answer, [&](BattleResultEventPvE& a_battle) {
      self->ProcessBaseBattleResultResponse(&a_battle);
      if (a_battle.m_won && self->m_location.Type == EVENT) self->MarkEventPOIComplete(a_battle);
      self->ProcessPvEResults(&a_battle, timeRemaining, pending->Get());
    });
  };
  *pending = AttackLedgerManager::Instance()->RegisterEventPvEBattle(a_record, onAnswer);
  return *pending;
}

// --- Any result ---

bool CombatManager::HasRewards(const BattleResultData& a_result) {
  return a_result.m_rewards && std::ranges::any_of(a_result.m_rewards->Rewards, [](const auto& a_reward) {
           return a_reward && a_reward->Amount >= 1;
         });
}

// Of a crate that is a meteor; 0 for all others.
static int32_t MeteorOf(const LootTableReward* a_reward) {
  const auto* crate = dynamic_cast<const CrateReward*>(a_reward);
  if (!crate) return 0;
  const SafeTemplate* kind = crate->Crate() ? crate->Crate()->Template.Get() : nullptr;
  if (!kind) kind = SafeManager::Find(crate->TemplateID());
  return kind && kind->IsMeteorSafe() ? crate->TemplateID() : 0;
}

int32_t CombatManager::GetNumMeteorRewards(const BattleResultData& a_result) {
  if (!a_result.m_rewards) return 0;
  return static_cast<int32_t>(std::ranges::count_if(
      a_result.m_rewards->Rewards, [](const auto& a_reward) { return MeteorOf(a_reward.Get()) != 0; }));
}

static void TellMissions(const PlayerData* a_player, GameEventParticipant& a_event) {
  if (a_player && a_player->Challenges && a_player->Challenges->m_playerMissionData) {
    a_player->Challenges->m_playerMissionData->HandleMissionEvent(a_event);
  }
}

void CombatManager::ProcessBaseBattleResultResponse(const BattleResultData* a_result) {
  if (!a_result) return;
  if (a_result->m_energyUsed > 0) {
    GameEventParticipant event(Game);
    const auto energy = New<MissionCombatEnergyData>();
    energy->Amount = a_result->m_energyUsed;
    event.AddData(energy);
    const auto buildings = New<MissionBuildingsDestroyedData>();
    buildings->Amount = DestroyedBuildings;
    event.AddData(buildings);
    const auto town = New<MissionTownData>();
    town->TownData = Game->PlayerTown->Data;
    event.AddData(town);
    TellMissions(Player(), event);
  }
  const auto activity = New<CombatActivityData>();
  activity->m_towersDestroyed = m_towersDestroyed;
  activity->m_unitsUsed = PlayerSeats();
  activity->m_location = m_location.Type;
  activity->m_starsEarned = StarsAwarded;
  activity->m_meteorsAcquired = GetNumMeteorRewards(*a_result);
  activity->m_regionID = m_location.MapRegionId;
  activity->m_rewardsEarned = HasRewards(*a_result);
  GameEventParticipant event(Game);
  event.AddData(activity);
  if (ClientPort* client = ClientPort::Installed()) {
    client->HandleMissionEvent(event);
    client->HandleQorvEventMissionEvent(event);
  }
}

static Ref<LootTablePurchaseData> PurchaseFor(const char* a_details) {
  const auto info = New<PurchaseInfo>(LedgerReason::Reward);
  info->transactionType = "Reward";
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  info->gameDetails = a_details;
  return New<LootTablePurchaseData>(info);
}

// --- Attacks on players ---

int32_t CombatManager::GrantPvPRewards(const BattleResultPvP& a_result, int32_t a_band, bool a_locksmithFull) {
  GameEventParticipant event(Game);
  event.AddData(PurchaseFor("Process pvp results"));
  const std::vector<Ref<LootTableReward>> rewards = a_result.m_rewards->Rewards;
  if (a_locksmithFull) {
    for (const Ref<LootTableReward>& reward : rewards) {
      if (reward && !As<SafeReward>(reward)) reward->Grant(event);
    }
    return 0;
  }
  if (a_result.m_challengeMap) event.AddData(New<CrateLootAmountLevelEventData>(a_band + 1));
  int32_t safeID = 0;
  for (const Ref<LootTableReward>& reward : rewards) {
    if (!reward) continue;
    reward->Grant(event);
    if (const auto safe = As<SafeReward>(reward)) safeID = safe->TemplateID();
  }
  AnalyticsPort& analytics = AnalyticsPort::Installed();
  if (!rewards.empty() && As<SafeReward>(rewards.back())) {
    analytics.SafeAcquired(safeID, TimeUtility::Server().ToText());
  }
  const Locksmith& locksmith = *Player()->Info->Locksmith;
  if (!locksmith.IsFull()) return safeID;
  int32_t next = -1, total = 0;
  for (int32_t slot = 0; slot < locksmith.MaxCapacity(); ++slot) {
    const SafeData* safe = locksmith.GetSafe(slot);
    if (!safe) continue;
    if (safe->IsUnlocked()) {
      next = 0;
    } else if (safe->IsUnlocking()) {
      next = safe->GetTimeRemainingInSeconds();
    }
    total += safe->GetTimeRemainingInSeconds();
  }
  analytics.SafeSlotsFull(next, total, Player()->Info->TP());
  return safeID;
}

void CombatManager::ProcessPvPResults(BattleResultPvP& a_result, int32_t a_timeRemaining,
                                      PendingCombatResult* a_pending) {
  PlayerData* player = Player();
  const int32_t band = player && player->PvP ? player->PvP->CurrentBandID() : 0;
  const int32_t rating = player && player->PvP ? player->PvP->Shared->ELO : 0;
  CombatHudPort::Installed().SetPvPResults(a_result);
  const bool isFull = player && player->Info && player->Info->Locksmith && player->Info->Locksmith->IsFull();
  int32_t safeID = 0;
  if (a_result.m_won && a_result.m_rewards && player) safeID = GrantPvPRewards(a_result, band, isFull);
  if (a_pending) {
    a_pending->SetCombatCompletionState({a_result, StarsAwarded, a_timeRemaining, isFull, m_lastMapPOIData});
  }
  if (a_result.m_newRankData && player) {
    player->SetNewPvPRankData(a_result.m_newRankData);
    GameEventParticipant event(Game);
    const auto rank = New<MissionPvPRankData>();
    rank->RankData = player->PvP;
    event.AddData(rank);
    TellMissions(player, event);
  }
  if (!DefendingPlayer) return;

  PvPBattleReport report;
  report.battleID = m_battleGUID ? m_battleGUID->ID() : "";
  report.band = band;
  report.outcome = Outcome(a_result.m_won);
  report.secondsLeft = std::max(0, c_countedTicks - m_combatTime) / 30;
  report.stars = StarsAwarded;
  report.safeID = safeID;
  report.rating = rating;
  if (player && player->PvP) {
    report.ratingChange = player->PvP->Shared->ELO - rating;
    report.newBand = player->PvP->CurrentBandID();
  }
  if (!DefendingPlayer->m_player) report.townName = Game->CurrentTown->DisplayName();
  report.attackerLevel = Game->PlayerTown->TownLevel();
  report.defenderLevel = m_location.Tier;
  report.isRevenge = IsRevenge;
  report.defenderID = DefendingPlayer->m_id;
  report.verification = static_cast<int32_t>(a_result.m_verificationResult);
  AnalyticsPort::Installed().PvPOffenseAggregate(report);
  SendAnalyticsTroops();
  SendAnalyticsTowers();
}

// --- Points of interest ---

void CombatManager::GrantPvERewards(const BattleResultPvE& a_result) {
  GameEventParticipant event(Game);
  event.AddData(PurchaseFor("Process pve results"));
  const std::vector<Ref<LootTableReward>> rewards = a_result.m_rewards->Rewards;
  std::vector<int32_t> meteors;
  for (const Ref<LootTableReward>& reward : rewards) {
    if (const auto safe = As<SafeReward>(reward)) safe->Grant(event);
    if (const int32_t meteor = MeteorOf(reward.Get())) meteors.push_back(meteor);
  }
  if (meteors.empty()) return;
  GameEventParticipant collected(Game);
  const auto data = New<MissionCollectMeteorsData>();
  data->Amount = static_cast<int32_t>(meteors.size());
  collected.AddData(data);
  TellMissions(Player(), collected);
  const auto action = New<CollectMeteorsAction>();
  action->MeteorsCollected = std::move(meteors);
  action->m_playerHandle = LoginPort::Installed().HandleID();
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void CombatManager::ProcessPvEResults(BattleResultPvE* a_result, int32_t a_timeRemaining,
                                      PendingCombatResult* a_pending) {
  if (!a_result) return;
  const PlayerData* player = Player();
  if (a_result->m_rewards && player) GrantPvERewards(*a_result);
  if (a_result->m_exhaustionData && player && player->PlayerExhaustionData) {
    player->PlayerExhaustionData->SyncExhaustion(*a_result->m_exhaustionData);
  }
  if (a_pending) {
    a_pending->SetCombatCompletionState({*a_result, StarsAwarded, a_timeRemaining, false, m_lastMapPOIData});
  }
  m_combatDuration = std::max(1, m_combatDuration);

  PvEBattleReport report;
  report.battleID = m_battleGUID ? m_battleGUID->ID() : "";
  report.outcome = Outcome(a_result->m_won);
  report.poiID = m_location.POITemplateId;
  report.secondsLeft = std::max(0, c_countedTicks - m_combatTime) / 30;
  report.towersAlive = m_postCombatTowersAlive;
  report.stars = StarsAwarded;
  report.regionID = m_location.MapRegionId;
  report.isPeriodic = IsActivePeriodicPOI(m_location);
  report.verification = static_cast<int32_t>(a_result->m_verificationResult);
  AnalyticsPort::Installed().PvEPvQQuestMatchAggregate(report);
  SendAnalyticsTroops();
  SendAnalyticsTowers();
  ReportMapComplete();
}

void CombatManager::ReportMapComplete() {
  if (!LastPOIData()) return;
  std::string name = LastPOIData()->DebugName;
  const size_t slash = name.find('/');
  if (slash != name.npos && slash > 0) name.erase(0, slash + 1);
  AnalyticsPort::Installed().MapComplete(name);
  AnalyticsPort::Installed().CheckForDMOffers();
  const GameDataContainer* settings = GameDataContainer::Instance();
  const bool isSurveyed = settings && std::ranges::count(settings->m_secondSurveyTriggerMaps, name) > 0;
  PlayerInfoData* info = Player() ? Player()->Info.Get() : nullptr;
  // They bring the second question: before the first one, which comes at zero, they do not count.
  if (isSurveyed && info && info->SurveyMapsCompleted() > 0) info->AddSurveyMapComplete();
}

static void Complete(MapPOIData& a_point, const BattleResultPvE& a_result) {
  a_point.SetHighestRewardCollected(a_result.m_highestCollectedReward);
  a_point.POICompleted();
}
void CombatManager::MarkPOIComplete(const BattleResultPvE& a_result) {
  if (!Player() || !Player()->MapData) return;
  for (const Ref<RegionData>& region : Player()->MapData->RegionsData) {
    if (MapPOIData* point = region->LookupPOIByID(m_location.POITemplateId)) return Complete(*point, a_result);
  }
}
void CombatManager::MarkEventPOIComplete(const BattleResultEventPvE& a_result) {
  if (!Player() || !Player()->QorvEventData || !a_result.m_identifier) return;
  const auto* map =
      Player()->QorvEventData->m_activeMapContainer.Find(*a_result.m_identifier, a_result.m_mapComponentID);
  MapPOIData* point = map ? map->LookupPOIByID(m_location.POITemplateId) : nullptr;
  if (point) Complete(*point, a_result);
}

// --- Reports on units and towers ---

void CombatManager::SendAnalyticsTroops() const {
  AnalyticsPort& analytics = AnalyticsPort::Installed();
  const std::vector<TroopEntry> troops = analytics.Troops();
  int32_t sum = 0;
  for (const TroopEntry& troop : troops) sum += troop.totalDamage;
  const CrystalScoreManager* scores = CrystalScoreManager::Instance();
  for (const TroopEntry& troop : troops) {
    const float share = sum < 1 ? 0 : static_cast<float>(troop.totalDamage) / static_cast<float>(sum);
    const CitizenData* citizen = Game->PlayerTown->Data->GetCitizenDataByID(troop.id);
    FixedValue efficiency;
    if (scores && citizen) efficiency = scores->CalculateCrystalEfficiency(*citizen, Game->PlayerTown->TownLevel());
    analytics.TroopUsed(m_battleGUID ? m_battleGUID->ID() : "", troop, FixedValue::Truncate(share * 100.0f),
                        (efficiency * FixedValue(100)).ToInt());
  }
}
void CombatManager::SendAnalyticsTowers() const {
  AnalyticsPort& analytics = AnalyticsPort::Installed();
  for (const TowerEntry& tower : analytics.Towers()) {
    analytics.TowerUsed(m_battleGUID ? m_battleGUID->ID() : "", tower);
  }
}

}  // namespace qorv
