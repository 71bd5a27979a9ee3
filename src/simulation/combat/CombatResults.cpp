#include "simulation/combat/CombatResults.h"

#include <algorithm>

#include "foundation/logging/Guarded.h"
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
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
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
#include "storage/LocalData.h"

namespace qorv {

using enum Location::LOCATIONTYPE;

// --- FinishedBattle ---

FinishedBattle::FinishedBattle(const BattleRecordPvP& a_record)
    : id(a_record.m_guid),
      defender(a_record.m_defender),
      townName(a_record.m_defenderName),
      stars(a_record.m_starsAwarded),
      timeRemaining(a_record.m_timeRemaining),
      secondsLeft(a_record.m_timeRemaining),
      towersDestroyed(a_record.m_towersDestroyed.value_or(std::vector<int32_t>())),
      unitsUsed(a_record.m_citizenIDs),
      isRevenge(a_record.m_revengeTaken) {
  location.Type = PVPTOWNS;
  location.Tier = a_record.m_defenderLevel;
}

// --- Uploads ---

CombatResults::CombatResults(CombatManager& a_combat, FinishedBattle a_battle, Ref<PendingCombatResult> a_pending)
    : m_combat(&a_combat), m_battle(std::move(a_battle)), m_pending(std::move(a_pending)) {}
CombatResults::~CombatResults() = default;

PlayerData* CombatResults::Player() const {
  const PlayerInstance* player = m_combat->Game->Player.Get();
  return player ? player->Data.Get() : nullptr;
}

// Applies the server's response. Exceptions are only logged, so that the battle always ends. If no completion state was
// set, it ends with an error.
template <class Result, class Process>
void CombatResults::Apply(Result* a_answer, const Process& a_process) {
  try {
    if (a_answer) {
      ProcessBaseBattleResultResponse(*a_answer);
      a_process();
    }
  } catch (const std::exception& error) {
    log::Final(CombatManager::SubSys.Error() + "The result of a battle could not be applied: " + LogText(error));
  }
  // Stars and missions were already counted at the end of the fight. If the server has rejected the battle or has not
  // responded, reload the player's data to correct them.
  const bool isPaid = a_answer && a_answer->m_verificationResult <= BattleRecord::VerifyResult::Passed;
  if (!isPaid) ClientPort::Get().ReloadWhenIdle();
}

// The callbacks hold a reference to this object. The request releases them when it is done.
Ref<PendingCombatResult> CombatResults::UploadPvPBattleResults(const Ref<BattleRecord>& a_record,
                                                               PvPCallback a_callback) {
  m_combat->WaitingOnPvPBattleResponse = true;
  const auto onAnswer = [self = Ref(this), callback = std::move(a_callback)](BattleResultPvP* a_answer) {
    const bool isWaiting = std::exchange(self->m_combat->WaitingOnPvPBattleResponse, false);
    // An undelivered duel remains stored and is uploaded after the next reload.
    const bool isUndelivered = self->m_pending && self->m_pending->IsUndelivered();
    if (isWaiting && !isUndelivered) {
      if (LocalData* local = ClientPort::Get().LocalDataContainer()) local->SetLastActivePvPBattle(nullptr);
      self->Apply(a_answer, [&] { self->ProcessPvPResults(*a_answer); });
    }
    if (callback) callback(a_answer);
  };
  m_pending = AttackLedgerManager::Get().RegisterPvPBattle(a_record, m_battle.defender, onAnswer);
  return m_pending;
}

Ref<PendingCombatResult> CombatResults::UploadPvEBattleResults(const Ref<BattleRecord>& a_record) {
  const auto onAnswer = [self = Ref(this)](BattleResultPvE* a_answer) {
    self->Apply(a_answer, [&] {
      if (self->m_battle.location.Type == SUPPLYRUN) self->MarkPOIComplete(*a_answer);
      self->ProcessPvEResults(*a_answer);
    });
  };
  m_pending = AttackLedgerManager::Get().RegisterPvEBattle(a_record, onAnswer);
  return m_pending;
}

Ref<PendingCombatResult> CombatResults::UploadEventPvEBattleResults(const Ref<BattleRecordEvent>& a_record) {
  const auto onAnswer = [self = Ref(this)](BattleResultEventPvE* a_answer) {
    self->Apply(a_answer, [&] {
      if (self->m_battle.location.Type == EVENT) self->MarkEventPOIComplete(*a_answer);
      self->ProcessPvEResults(*a_answer);
    });
  };
  m_pending = AttackLedgerManager::Get().RegisterEventPvEBattle(a_record, onAnswer);
  return m_pending;
}

// --- Results of all kinds of battles ---

bool CombatResults::HasRewards(const BattleResultData& a_result) {
  return a_result.m_rewards && std::ranges::any_of(a_result.m_rewards->Rewards, [](const auto& a_reward) {
           return a_reward && a_reward->Amount >= 1;
         });
}

// Returns the template id of the crate if it is a meteor, or 0 for other rewards.
static int32_t MeteorTemplateID(const LootTableReward* a_reward) {
  const auto* crate = dynamic_cast<const CrateReward*>(a_reward);
  if (!crate) return 0;
  const SafeTemplate* kind = crate->Crate() ? crate->Crate()->Template.Get() : nullptr;
  if (!kind) kind = SafeManager::Find(crate->TemplateID());
  return kind && kind->IsMeteorSafe() ? crate->TemplateID() : 0;
}

int32_t CombatResults::GetNumMeteorRewards(const BattleResultData& a_result) {
  if (!a_result.m_rewards) return 0;
  return static_cast<int32_t>(std::ranges::count_if(
      a_result.m_rewards->Rewards, [](const auto& a_reward) { return MeteorTemplateID(a_reward.Get()) != 0; }));
}

void CombatResults::ProcessBaseBattleResultResponse(const BattleResultData& a_result) {
  if (a_result.m_energyUsed > 0) {
    const auto energy = New<MissionCombatEnergyData>();
    energy->Amount = a_result.m_energyUsed;
    TellMissions({energy, TownOfPlayer()}, ToldTo::Missions);
  }
  const auto activity = New<CombatActivityData>();
  activity->m_towersDestroyed = m_battle.towersDestroyed;
  activity->m_unitsUsed = m_battle.unitsUsed;
  activity->m_location = m_battle.location.Type;
  activity->m_starsEarned = m_battle.stars;
  activity->m_meteorsAcquired = GetNumMeteorRewards(a_result);
  activity->m_regionID = m_battle.location.MapRegionId;
  activity->m_rewardsEarned = HasRewards(a_result);
  TellMissions({activity}, ToldTo::Both);
}

static Ref<LootTablePurchaseData> PurchaseFor(const char* a_details) {
  const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
  info->transactionReferenceNumber = QorvCurrencyManager::GenerateTransactionID();
  info->gameDetails = a_details;
  return New<LootTablePurchaseData>(info);
}

// --- Attacks on players ---

int32_t CombatResults::GrantPvPRewards(const BattleResultPvP& a_result, int32_t a_band, bool a_locksmithFull) {
  GameEventParticipant event(m_combat->Game);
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
  AnalyticsPort& analytics = AnalyticsPort::Get();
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

void CombatResults::ProcessPvPResults(BattleResultPvP& a_result) {
  PlayerData* player = Player();
  const int32_t band = player && player->PvP ? player->PvP->CurrentBandID() : 0;
  const int32_t rating = player && player->PvP ? player->PvP->Shared->ELO : 0;
  CombatHudPort::Get().SetPvPResults(a_result);
  const bool isFull = player && player->Info && player->Info->Locksmith && player->Info->Locksmith->IsFull();
  int32_t safeID = 0;
  if (a_result.m_won && a_result.m_rewards && player) safeID = GrantPvPRewards(a_result, band, isFull);
  if (m_pending) {
    m_pending->SetCombatCompletionState({a_result, m_battle.stars, m_battle.timeRemaining, isFull, m_battle.point});
  }
  if (a_result.m_newRankData && player) {
    player->SetNewPvPRankData(a_result.m_newRankData);
    const auto rank = New<MissionPvPRankData>();
    rank->RankData = player->PvP;
    TellMissions({rank}, ToldTo::Missions);
  }
  if (!m_battle.defender) return;

  PvPBattleReport report;
  report.battleID = m_battle.id;
  report.band = band;
  report.outcome = Outcome(a_result.m_won);
  report.secondsLeft = m_battle.secondsLeft;
  report.stars = m_battle.stars;
  report.safeID = safeID;
  report.rating = rating;
  if (player && player->PvP) {
    report.ratingChange = player->PvP->Shared->ELO - rating;
    report.newBand = player->PvP->CurrentBandID();
  }
  if (!m_battle.defender->m_player) report.townName = m_battle.townName;
  report.attackerLevel = m_combat->Game->PlayerTown->TownLevel();
  report.defenderLevel = m_battle.location.Tier;
  report.isRevenge = m_battle.isRevenge;
  report.defenderID = m_battle.defender->m_id;
  report.verification = static_cast<int32_t>(a_result.m_verificationResult);
  AnalyticsPort::Get().PvPOffenseAggregate(report);
  SendAnalyticsTroops();
  SendAnalyticsTowers();
}

// --- Points of interest ---

void CombatResults::GrantPvERewards(const BattleResultPvE& a_result) {
  GameEventParticipant event(m_combat->Game);
  event.AddData(PurchaseFor("Process pve results"));
  const std::vector<Ref<LootTableReward>> rewards = a_result.m_rewards->Rewards;
  for (const Ref<LootTableReward>& reward : rewards) {
    if (const auto safe = As<SafeReward>(reward)) safe->Grant(event);
  }
  CountMeteors(*a_result.m_rewards);
}

void CombatResults::CountMeteors(const LootTableRewards& a_rewards) {
  std::vector<int32_t> meteors;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    if (const int32_t meteor = MeteorTemplateID(reward.Get())) meteors.push_back(meteor);
  }
  if (meteors.empty()) return;
  const auto collected = New<MissionCollectMeteorsData>();
  collected->Amount = static_cast<int32_t>(meteors.size());
  TellMissions({collected}, ToldTo::Missions);
  const auto action = New<CollectMeteorsAction>();
  action->MeteorsCollected = std::move(meteors);
  action->m_playerHandle = LoginPort::Get().HandleID();
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();
}

void CombatResults::ProcessPvEResults(const BattleResultPvE& a_result) {
  const PlayerData* player = Player();
  if (a_result.m_rewards && player) GrantPvERewards(a_result);
  if (a_result.m_exhaustionData && player && player->PlayerExhaustionData) {
    player->PlayerExhaustionData->SyncExhaustion(*a_result.m_exhaustionData);
  }
  if (m_pending) {
    m_pending->SetCombatCompletionState({a_result, m_battle.stars, m_battle.timeRemaining, false, m_battle.point});
  }

  PvEBattleReport report;
  report.battleID = m_battle.id;
  report.outcome = Outcome(a_result.m_won);
  report.poiID = m_battle.location.POITemplateId;
  report.secondsLeft = m_battle.secondsLeft;
  report.towersAlive = m_battle.towersAlive;
  report.stars = m_battle.stars;
  report.regionID = m_battle.location.MapRegionId;
  report.isPeriodic = m_combat->IsActivePeriodicPOI(m_battle.location);
  report.verification = static_cast<int32_t>(a_result.m_verificationResult);
  AnalyticsPort::Get().PvEPvQQuestMatchAggregate(report);
  SendAnalyticsTroops();
  SendAnalyticsTowers();
  ReportMapComplete();
}

void CombatResults::ReportMapComplete() {
  if (!m_battle.layout) return;
  std::string name = m_battle.layout->DebugName;
  const size_t slash = name.find('/');
  if (slash != name.npos && slash > 0) name.erase(0, slash + 1);
  AnalyticsPort::Get().MapComplete(name);
  AnalyticsPort::Get().CheckForDMOffers();
  const GameDataContainer* settings = GameDataContainer::Instance();
  const bool isSurveyed = settings && std::ranges::count(settings->m_secondSurveyTriggerMaps, name) > 0;
  if (isSurveyed && Player() && Player()->Info) Player()->Info->AddSurveyMapComplete();
}

// Lost attacks can earn stars, too.
static void Complete(MapPOIData& a_point, const BattleResultPvE& a_result) {
  a_point.SetHighestRewardCollected(std::max(a_point.HighestRewardCollected(), a_result.m_highestCollectedReward));
  if (a_result.m_won) a_point.POICompleted();
}
void CombatResults::MarkPOIComplete(const BattleResultPvE& a_result) {
  if (!Player() || !Player()->MapData) return;
  for (const Ref<RegionData>& region : Player()->MapData->RegionsData) {
    if (MapPOIData* point = region->LookupPOIByID(m_battle.location.POITemplateId)) return Complete(*point, a_result);
  }
}
void CombatResults::MarkEventPOIComplete(const BattleResultEventPvE& a_result) {
  if (!Player() || !Player()->QorvEventData || !a_result.m_identifier) return;
  const auto* map =
      Player()->QorvEventData->m_activeMapContainer.Find(*a_result.m_identifier, a_result.m_mapComponentID);
  MapPOIData* point = map ? map->LookupPOIByID(m_battle.location.POITemplateId) : nullptr;
  if (point) Complete(*point, a_result);
}

// --- Analytics for units and towers ---

void CombatResults::SendAnalyticsTroops() const {
  AnalyticsPort& analytics = AnalyticsPort::Get();
  const TownInstance& town = *m_combat->Game->PlayerTown;
  int32_t sum = 0;
  for (const TroopEntry& troop : m_battle.troops) sum += troop.totalDamage;
  for (const TroopEntry& troop : m_battle.troops) {
    const float share = sum < 1 ? 0 : static_cast<float>(troop.totalDamage) / static_cast<float>(sum);
    const CitizenData* citizen = town.Data->GetCitizenDataByID(troop.id);
    FixedValue efficiency;
    if (citizen) efficiency = CrystalScoreManager::Get().CalculateCrystalEfficiency(*citizen, town.TownLevel());
    analytics.TroopUsed(m_battle.id, troop, FixedValue::Truncate(share * 100.0f),
                        (efficiency * FixedValue(100)).ToInt());
  }
}
void CombatResults::SendAnalyticsTowers() const {
  for (const TowerEntry& tower : m_battle.towers) AnalyticsPort::Get().TowerUsed(m_battle.id, tower);
}

}  // namespace qorv
