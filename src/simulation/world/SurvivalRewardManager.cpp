/*
 * Turns an average of stars into a defence crate band and its loot id. The manager loads the
 * manifest on construction, and the manifest is filled from an asset or from JSON; both ways run
 * OnPostLoad, which builds the dictionary by band. A band is simply the position of its reward in
 * Rewards, so the order of that list decides every lookup.
 */
#include "simulation/world/SurvivalRewardManager.h"

#include <algorithm>
#include <cmath>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"

namespace qorv {

QORV_DESCRIBE(SurvivalReward) {
  type.In<SurvivalRewardManager>();
  QORV_FIELDS(m_breakpoint, m_lootID);
}
QORV_DESCRIBE(SurvivalRewardManifestContainer) {
  QORV_FIELDS(Rewards, MaxRewards, TimeBetweenRewards, MaxDefenseRecords);
}
QORV_DESCRIBE(SurvivalRewardManager) {}
QORV_DESCRIBE(SurvivalRewardManager::SurvivalRewardManifest) {
  type.In<SurvivalRewardManager>();
  QORV_FIELDS(Rewards, MaxRewards, TimeBetweenRewards, MaxDefenseRecords);
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
}
QORV_DESCRIBE(SurvivalCrateData) {
  type.Add("m_rewardBand", &Self::m_rewardBand).InJson();
}
QORV_DESCRIBE(SurvivalRewardData) {
  // The field is declared as the base CrateData, so the reader has to create a SurvivalCrateData
  // explicitly; otherwise the reward band would be lost.
  type.Add("m_crateData", &Self::m_crateData).With(ReadBy<Self>([](Self& a_reward, QSJsonReader& a_reader) {
    a_reward.m_crateData = New<SurvivalCrateData>(a_reader);
  }));
  QORV_FIELDS(m_timeAwarded, m_attackedCount, m_defenseSuccessCount, m_id, m_towersUsed);
}

bool SurvivalRewardManager::SurvivalRewardManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<SurvivalRewardManifestContainer>(a_asset);
  if (!container) return false;
  Rewards = container->Rewards;
  MaxRewards = container->MaxRewards;
  TimeBetweenRewards = container->TimeBetweenRewards;
  MaxDefenseRecords = container->MaxDefenseRecords;
  // The JsonAfterRead mark serves JSON reads, so this path has to call the method itself.
  OnPostLoad();
  return true;
}

void SurvivalRewardManager::SurvivalRewardManifest::OnPostLoad() {
  // Starting with a fresh map lets the method run again without numbering on from old entries.
  RewardDictionary.emplace();
  for (const Ref<SurvivalReward>& reward : Rewards) {
    // The size before insertion is the next band: three rewards get the values 0, 1 and 2.
    RewardDictionary->emplace(static_cast<SURVIVALREWARDBAND>(RewardDictionary->size()), reward);
  }
}

SurvivalRewardManager::SurvivalRewardManager() {
  InitializeManager();
}
SurvivalRewardManager::~SurvivalRewardManager() = default;

void SurvivalRewardManager::InitializeManager() {
  Manifest = LoadManifestJSON<SurvivalRewardManifest>(SURVIVAL_REWARD_MANIFEST_TID);
}

Ref<SurvivalReward> SurvivalRewardManager::CreateEntry(float a_percentile, int32_t a_lootID) {
  const auto reward = New<SurvivalReward>();
  reward->m_breakpoint = a_percentile;
  reward->m_lootID = a_lootID;
  return reward;
}

Enums::SURVIVALREWARDBAND SurvivalRewardManager::GetSurvivalRewardBand(float a_starAvg) const {
  SURVIVALREWARDBAND band;
  // NaN is below no breakpoint, so without this line it would fall through to the last band.
  if (std::isnan(a_starAvg)) return SURVIVALREWARDBAND::BRONZE;  // no fights yet
  if (GetSurvivalRewardTier(a_starAvg, band)) return band;
  const size_t count = Manifest ? Manifest->Rewards.size() : 0;
  // An average at or above the last breakpoint gets the last band: with four rewards, value 3.
  // With no rewards the value is 0.
  return static_cast<SURVIVALREWARDBAND>(count == 0 ? 0 : count - 1);
}

SurvivalReward* SurvivalRewardManager::GetSurvivalRewardTier(float a_starAvg, SURVIVALREWARDBAND& a_band) const {
  a_band = SURVIVALREWARDBAND::NONE;
  if (!Manifest) return nullptr;
  for (size_t i = 0; i < Manifest->Rewards.size(); ++i) {
    // The first breakpoint strictly above the average wins, so Rewards must be in ascending order.
    // With limits 1, 2 and 3, an average of 1.5 gives index 1, while exactly 2 gives index 2.
    if (!(Manifest->Rewards[i]->m_breakpoint > a_starAvg)) continue;
    a_band = static_cast<SURVIVALREWARDBAND>(i);
    return Manifest->Rewards[i].Get();
  }
  return nullptr;
}

int32_t SurvivalRewardManager::GetSurvivalRewardLootID(float a_starAvg) const {
  SURVIVALREWARDBAND band;
  const SurvivalReward* reward = GetSurvivalRewardTier(a_starAvg, band);
  return reward ? reward->m_lootID : 0;
}

int32_t SurvivalRewardManager::GetRewardBandCrateID(SURVIVALREWARDBAND a_band) const {
  if (a_band == SURVIVALREWARDBAND::NONE || !Manifest) return 0;
  // Covers a manifest whose Rewards were set without a load. A dictionary that exists is not
  // rebuilt, so later changes to Rewards need another OnPostLoad.
  if (!Manifest->RewardDictionary) Manifest->OnPostLoad();
  const auto found = Manifest->RewardDictionary->find(a_band);
  return found == Manifest->RewardDictionary->end() ? 0 : found->second->m_lootID;
}

SurvivalCrateData::SurvivalCrateData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

SurvivalRewardData::SurvivalRewardData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

}  // namespace qorv
