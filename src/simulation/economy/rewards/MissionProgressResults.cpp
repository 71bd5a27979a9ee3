/*
 * Changes the progress of the mission, or mission group, that the MissionEventData of an event
 * carries. ResUpdateMission fetches an amount with GetProgress and hands it to
 * ApplyMissionProgress, which adds it by default; some results override that step and replace the
 * progress instead. The amounts come from records in the event data: battle results read them in
 * their own GetProgress, others supply Amount and, where needed, Counts for one kind of record.
 * Group results need no amount, because they work out the progress from the group's missions.
 */
#include "simulation/economy/rewards/MissionProgressResults.h"

#include <algorithm>
#include <cstdlib>

#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/DescribeRule.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionTemplate.h"
#include "simulation/world/WorldMapManager.h"

namespace qorv {

QORV_DESCRIBE_PLAIN(ResUpdateMission)
QORV_DESCRIBE_VALUE(ResIncrementMissionProgress, m_progress)
QORV_DESCRIBE_VALUE(ResSetMissionProgress, m_progress)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByBuildingAppearanceSwaps)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByBuildingsDestroyed)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByCitizenLevelChange)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByCrystalLevelChange)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByDefenseTowerLevelChange)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByDefenseFrags)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByEnergySpent)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByMeteorsCollected)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByNewPOIStarsEarned)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByStarsEarned)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByPvEStars)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByPlayerLevelChange)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByPvPRankChange)
QORV_DESCRIBE_PLAIN(ResIncrementProgressByResourceGain)
QORV_DESCRIBE_VALUE(ResIncrementProgressByLootGain, m_lootType)
QORV_DESCRIBE_PLAIN(ResMissionProgressToPlayerLevel)
QORV_DESCRIBE_PLAIN(ResMatchProgressToLibraryCount)
QORV_DESCRIBE_VALUE(ResUpdateCombatMission, m_multiplyByStars)
QORV_DESCRIBE_VALUE(ResDestroyFactionTowers, m_faction)
QORV_DESCRIBE_VALUE(ResUseFactionUnitsPVP, m_faction)
QORV_DESCRIBE_VALUE(ResUseFactionUnitsMeteorMap, m_faction)
QORV_DESCRIBE_VALUE(ResUseFactionUnitsEventMap, m_faction)
QORV_DESCRIBE_VALUE(ResUseRandomFactionUnit, m_faction)
QORV_DESCRIBE_VALUE(ResAcquireMeteorsFactionRegion, m_faction)
QORV_DESCRIBE_VALUE(ResTowersUsedForDefenseReward, m_faction)
QORV_DESCRIBE_PLAIN(ResUpdateMissionGroup)
QORV_DESCRIBE_PLAIN(ResUpdateGroupProgress)

static IProgressContainer* CounterOf(const ServerShared::EventParticipant& a_participant) {
  // Null means that the event has no mission data or that the data has no mission; callers treat
  // both alike.
  const auto* data = a_participant.GetDataByType<MissionEventData>();
  return data ? data->Mission() : nullptr;
}

bool ResUpdateMission::TestConditions(ServerShared::EventParticipant& a_participant) {
  return CounterOf(a_participant) && Result::TestConditions(a_participant);
}
bool ResUpdateMission::RunResult(ServerShared::EventParticipant& a_participant) {
  const int32_t amount = GetProgress(a_participant);
  // The counter is checked again, so a run without a preceding TestConditions changes no progress
  // if there is no mission. The base RunResult is called in either case.
  if (IProgressContainer* counter = CounterOf(a_participant)) ApplyMissionProgress(*counter, amount);
  return Result::RunResult(a_participant);
}
void ResUpdateMission::ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) {
  // The sum is formed in 64 bits so that it cannot overflow: 2147483600 plus 100 is clamped to
  // 2147483647.
  const int64_t sum = int64_t{a_mission.Progress()} + a_amount;
  a_mission.SetProgress(static_cast<int32_t>(std::clamp<int64_t>(sum, INT32_MIN, INT32_MAX)));
}

// --- Replacing the progress ---

void ResSetMissionProgress::ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) {
  a_mission.SetProgress(a_amount);
}
void ResMissionProgressToPlayerLevel::ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) {
  // The amount is the level reached, not a gain. Adding levels 5 and 6 would give 11, whereas
  // replacing gives 6.
  a_mission.SetProgress(a_amount);
}
void ResMatchProgressToLibraryCount::ApplyMissionProgress(IProgressContainer& a_mission, int32_t a_amount) {
  // The amount is a full count, so adding it at each event would count the same units again.
  a_mission.SetProgress(a_amount);
}

// --- Amounts from event data ---

static int32_t LevelOf(const Ref<Experience>& a_xp) {
  return a_xp ? a_xp->Level() : 0;
}
static int32_t Gain(const MissionUpgradeData& a_data) {
  // From level 3 to 5 the gain is 2; from 5 to 3 it is 0, so a lower level takes no progress away.
  return std::max(0, a_data.m_newLevel - a_data.m_oldLevel);
}

bool ResIncrementProgressByBuildingAppearanceSwaps::Counts(const MissionBuildingAppearanceSwapData& a_data) const {
  // A change from or to id 0 does not count, nor does a swap to the same appearance: 7 to 9
  // counts, but 0 to 7 and 7 to 7 do not.
  return a_data.OldAppearanceID != 0 && a_data.NewAppearanceID != 0 && a_data.OldAppearanceID != a_data.NewAppearanceID;
}
int32_t ResIncrementProgressByBuildingAppearanceSwaps::Amount(const MissionBuildingAppearanceSwapData&) const {
  return 1;
}

// Defines Counts and Amount of a result from the same field of its record, so that the two cannot
// disagree. Values of 0 or less do not count.
#define QORV_AMOUNT_RESULT(Name, Record, Field)      \
  bool Name::Counts(const Record& a_data) const {    \
    return a_data.Field > 0;                         \
  }                                                  \
  int32_t Name::Amount(const Record& a_data) const { \
    return a_data.Field;                             \
  }
QORV_AMOUNT_RESULT(ResIncrementProgressByBuildingsDestroyed, MissionBuildingsDestroyedData, Amount)
QORV_AMOUNT_RESULT(ResIncrementProgressByDefenseFrags, MissionDefenseFragData, Amount)
QORV_AMOUNT_RESULT(ResIncrementProgressByEnergySpent, MissionCombatEnergyData, Amount)
QORV_AMOUNT_RESULT(ResIncrementProgressByMeteorsCollected, MissionCollectMeteorsData, Amount)
QORV_AMOUNT_RESULT(ResIncrementProgressByNewPOIStarsEarned, MissionCombatEndedData, m_newStarsEarned)

int32_t ResIncrementProgressByCitizenLevelChange::Amount(const MissionCitizenLevelUpgradeData& a_data) const {
  return Gain(a_data);
}
int32_t ResIncrementProgressByCrystalLevelChange::Amount(const MissionCrystalLevelUpgradeData& a_data) const {
  return Gain(a_data);
}
int32_t ResIncrementProgressByDefenseTowerLevelChange::Amount(const MissionDefenseTowerLevelUpgradeData& a_data) const {
  return Gain(a_data);
}
int32_t ResIncrementProgressByStarsEarned::Amount(const MissionCombatEndedData& a_data) const {
  return a_data.m_starsEarned;
}
// Periodic points of interest always count all stars, others only new ones.
int32_t ResIncrementProgressByPvEStars::Amount(const MissionCombatEndedData& a_data) const {
  const MapPOITemplate* poi = WorldMapManager::Get().GetPOITemplate(a_data.m_poiTID);
  if (!poi) return 0;
  // With 3 stars earned, 1 of them new, a periodic point gives 3 and another gives 1. A point
  // without a template has already given 0.
  return poi->IsPeriodicPOI() ? a_data.m_starsEarned : std::max(0, a_data.m_newStarsEarned);
}
int32_t ResIncrementProgressByPlayerLevelChange::Amount(const MissionPlayerExperienceChangedData& a_data) const {
  // LevelOf gives 0 for a missing Experience, so without an old value a new level of 4 counts as a
  // gain of 4.
  return std::max(0, LevelOf(a_data.m_newXP) - LevelOf(a_data.m_oldXP));
}
int32_t ResMissionProgressToPlayerLevel::Amount(const MissionPlayerExperienceChangedData& a_data) const {
  return LevelOf(a_data.m_newXP);
}
int32_t ResIncrementProgressByPvPRankChange::Amount(const MissionPvPRankChangeData& a_data) const {
  return std::max(0, a_data.m_currentHighestRank - a_data.m_previousHighestRank);
}
int32_t ResIncrementProgressByResourceGain::Amount(const MissionPlayerResourceChangedData& a_data) const {
  // A decrease counts like an increase: -50 and 50 both give 50. INT32_MIN has no positive
  // counterpart in 32 bits, and std::abs of it would be undefined, so it becomes INT32_MAX.
  return a_data.m_amount == INT32_MIN ? INT32_MAX : std::abs(a_data.m_amount);
}
bool ResIncrementProgressByLootGain::Counts(const MissionLootData& a_data) const {
  // NONE accepts every kind of loot; another value must match exactly. An amount of 0 or less does
  // not count in either case.
  return (m_lootType == LootType::NONE || a_data.Kind() == m_lootType) && a_data.Amount() > 0;
}
int32_t ResMatchProgressToLibraryCount::Amount(const MissionTownData& a_data) const {
  // TownData must be set. 12 citizens and 3 towers give 15, which then replaces the progress.
  return static_cast<int32_t>(a_data.TownData->AllCitizens.size() + a_data.TownData->AllDefenseTowers.size());
}

// --- Battles ---

int32_t ResDestroyFactionTowers::GetProgress(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatActivityData>();
  // StarFactor scales the count: with a factor of 3, two matching towers give 6. Without combat
  // data the progress is 0.
  return data ? StarFactor(*data) * TowerDataManifest::GetNumberTowerFactions(data->m_towersDestroyed, m_faction) : 0;
}
// The results that share this body count the used units of m_faction and scale the number by
// StarFactor. The kind of battle is not tested in this body.
#define QORV_UNITS_USED_RESULT(Name)                                                                        \
  int32_t Name::GetProgress(ServerShared::EventParticipant& a_participant) {                                \
    const auto* data = a_participant.GetDataByType<CombatActivityData>();                                   \
    return data ? StarFactor(*data) * UnitManager::GetNumberUnitFactions(data->m_unitsUsed, m_faction) : 0; \
  }
QORV_UNITS_USED_RESULT(ResUseFactionUnitsPVP)
QORV_UNITS_USED_RESULT(ResUseFactionUnitsMeteorMap)
QORV_UNITS_USED_RESULT(ResUseFactionUnitsEventMap)
int32_t ResUseRandomFactionUnit::GetProgress(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatActivityData>();
  // A battle counts once, times StarFactor, however many units were used.
  return data ? StarFactor(*data) : 0;
}
int32_t ResAcquireMeteorsFactionRegion::GetProgress(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<CombatActivityData>();
  // The region stays null without combat data, so the test of region below also ensures that data
  // is not null when it is read.
  const RegionTemplate* region = data ? WorldMapManager::Get().GetRegionTemplate(data->m_regionID) : nullptr;
  return region && region->m_faction == m_faction ? data->m_meteorsAcquired : 0;
}
int32_t ResTowersUsedForDefenseReward::GetProgress(ServerShared::EventParticipant& a_participant) {
  const auto* data = a_participant.GetDataByType<TowersUsedData>();
  return data ? TowerDataManifest::GetNumberTowerFactions(data->m_towersUsed, m_faction) : 0;
}

// --- Mission groups ---

static MissionGroupInstance* GroupOf(const ServerShared::EventParticipant& a_participant) {
  // dynamic_cast of null gives null, so one check covers both a missing mission and a mission that
  // is not a group.
  return dynamic_cast<MissionGroupInstance*>(CounterOf(a_participant));
}
bool ResUpdateMissionGroup::TestConditions(ServerShared::EventParticipant& a_participant) {
  return GroupOf(a_participant) && Result::TestConditions(a_participant);
}
bool ResUpdateMissionGroup::RunResult(ServerShared::EventParticipant& a_participant) {
  if (MissionGroupInstance* group = GroupOf(a_participant)) UpdateMissionGroup(*group);
  return Result::RunResult(a_participant);
}
void ResUpdateGroupProgress::UpdateMissionGroup(MissionGroupInstance& a_group) {
  // The progress is counted afresh and replaced, so running this twice does not count a mission
  // twice. With two rewards collected among three missions it becomes 2; null entries are skipped.
  a_group.SetProgress(
      static_cast<int32_t>(std::ranges::count_if(a_group.SubMissions(), [](const Ref<MissionInstance>& a_mission) {
        return a_mission && a_mission->CollectedReward();
      })));
}

}  // namespace qorv
