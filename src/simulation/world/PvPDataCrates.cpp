// The part of PvPData that handles defence crates.
#include <algorithm>

#include "net/TimeUtility.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"

namespace qorv {

static int32_t MinutesBetweenCrates() {
  return SurvivalRewardManager::Get().Manifest->TimeBetweenRewards;
}

int32_t PvPData::MaxNumCrates() {
  const SurvivalRewardManager& rewards = SurvivalRewardManager::Get();
  return rewards.Manifest ? rewards.Manifest->MaxRewards : 0;
}

SyncedTimer* PvPData::NextReportTimer() const {
  return m_timer.Get();
}

bool PvPData::IsComplete() const {
  return m_timer && m_timer->IsComplete();
}

SurvivalRewardData* PvPData::GetRewardData(int32_t a_index) const {
  return a_index >= 0 && a_index < NumCratesToOpen() ? m_pendingRewards[static_cast<size_t>(a_index)].Get() : nullptr;
}

CrateData* PvPData::GetCrateAt(int32_t a_index) const {
  const SurvivalRewardData* reward = GetRewardData(a_index);
  return reward ? reward->m_crateData.Get() : nullptr;
}

SurvivalRewardData* PvPData::GetCrateByID(int32_t a_id) const {
  const auto found =
      std::ranges::find_if(m_pendingRewards, [&](const auto& a_reward) { return a_reward->m_id == a_id; });
  return found == m_pendingRewards.end() ? nullptr : found->Get();
}

Enums::SURVIVALREWARDBAND PvPData::GetCrateRewardBand(const SurvivalRewardData* a_reward) {
  const auto* crate = a_reward ? As<SurvivalCrateData>(a_reward->m_crateData.Get()) : nullptr;
  return crate ? crate->RewardBand() : Enums::SURVIVALREWARDBAND::NONE;
}

SurvivalRewardData* PvPData::AddCrate(Ref<CrateData> a_crate, const TownData& a_townData) {
  if (!a_crate || HasMaxNumCrates()) return nullptr;
  const DateTime due = m_timer ? m_timer->EndTime() : TimeUtility::Server();
  const auto reward = New<SurvivalRewardData>();
  reward->m_crateData = std::move(a_crate);
  reward->m_timeAwarded = QorvTime(due);
  reward->m_attackedCount = Shared->TotalDefensesSinceLastCrate;
  reward->m_defenseSuccessCount = Shared->DefenseSuccessSinceLastCrate;
  for (const auto& building : a_townData.Grid->DefenseBuildings) {
    const int32_t id = building->m_templateId;
    if (std::ranges::count(reward->m_towersUsed, id) == 0) reward->m_towersUsed.push_back(id);
  }
  m_pendingRewards.push_back(reward);

  if (NumCratesToOpen() >= MaxNumCrates()) {
    m_timer = nullptr;
  } else {
    StartTimer(due, MinutesBetweenCrates());
  }
  return reward.Get();
}

void PvPData::RewardCrate(Ref<SurvivalRewardData> a_reward, std::function<void(LootTableRewards*)> a_lootRewarded) {
  if (!a_reward || !a_reward->m_crateData || m_openingCrate) {
    if (a_lootRewarded) a_lootRewarded(nullptr);
    return;
  }
  m_openingCrate = true;
  if (PlayerData* player = PlayerData::Current()) player->LogSurvivalCrate(a_reward->m_id);
  a_reward->m_crateData->GetRewards(CrateStorageLocation::Survival, a_reward->m_id,
                                    [self = Ref<PvPData>(this), a_reward, a_lootRewarded](LootTableRewards* a_rewards) {
                                      self->m_openingCrate = false;
                                      // The server may have replaced the player's PvP data since the request.
                                      const Ref<PlayerData> player = PlayerData::Current();
                                      const Ref<PvPData> standing = player && player->PvP ? player->PvP : self;
                                      if (a_rewards) {
                                        standing->RemoveOpened(*a_reward);
                                      } else if (player) {
                                        player->UndoLogSurvivalCrate(a_reward->m_id);
                                      }
                                      if (a_lootRewarded) a_lootRewarded(a_rewards);
                                    });
}

// Looks for the object first, because all crates that were created on this device have the same id.
void PvPData::RemoveOpened(const SurvivalRewardData& a_reward) {
  const auto found = std::ranges::find(m_pendingRewards, &a_reward, &Ref<SurvivalRewardData>::Get);
  if (found == m_pendingRewards.end()) return RemoveReward(a_reward.m_id);
  m_pendingRewards.erase(found);
  ResetTimer();
}

void PvPData::RemoveReward(int32_t a_rewardID) {
  const auto found =
      std::ranges::find_if(m_pendingRewards, [&](const auto& a_reward) { return a_reward->m_id == a_rewardID; });
  if (found != m_pendingRewards.end()) m_pendingRewards.erase(found);
  ResetTimer();
}

void PvPData::RemoveOldRewards(const std::vector<int32_t>& a_collectedRewards) {
  std::erase_if(m_pendingRewards,
                [&](const auto& a_reward) { return std::ranges::count(a_collectedRewards, a_reward->m_id) > 0; });
}

void PvPData::ResetTimer() {
  if ((m_timer && !m_timer->IsComplete()) || NumCratesToOpen() >= MaxNumCrates()) return;
  StartTimer(m_timer ? m_timer->EndTime() : TimeUtility::Server(), MinutesBetweenCrates());
}

void PvPData::StartDefenseRewardTimer() {
  StartTimer(TimeUtility::Server(), MinutesBetweenCrates());
}

void PvPData::CSR_SetDefenseRewardTimer(int32_t a_minutes) {
  StartTimer(TimeUtility::Server(), a_minutes);
}

void PvPData::StartTimer(const DateTime& a_start, int32_t a_minutes) {
  m_timer = New<SyncedTimer>(a_start, TimeSpan::FromMinutes(a_minutes));
}

void PvPData::CSR_SetDefenseRewardTimer(Ref<SyncedTimer> a_timer) {
  m_timer = std::move(a_timer);
}

}  // namespace qorv
