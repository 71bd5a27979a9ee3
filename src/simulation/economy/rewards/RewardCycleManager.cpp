/*
 * Loads a fixed list of rewards from one manifest asset and hands out its entries by slot. The
 * constructor loads the manifest, GetEntry picks an entry, and the entry's GetReward either adds a
 * safe to the current loot roll or rolls another loot table for the same participant. Without a
 * manifest, lookups give no entry and an empty list of safes.
 */
#include "simulation/economy/rewards/RewardCycleManager.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rewards/LootManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rules/EventParticipant.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RewardIDType) {
  QORV_MEMBERS(RewardIDType, SAFE, LOOT);
}
QORV_DESCRIBE(RewardCycleEntry) {
  QORV_FIELDS(EntryID, IDType, RewardID);
}
QORV_DESCRIBE(RewardCycleManifestContainer) {
  QORV_FIELDS(CycleEntries, AvailablePvPSafes);
}
QORV_DESCRIBE(RewardCycleManager) {}
QORV_DESCRIBE(RewardCycleManager::RewardCycleManifest) {
  type.In<RewardCycleManager>();
  QORV_FIELDS(CycleEntries, AvailablePvPSafes);
}

void RewardCycleEntry::GetReward(ServerShared::EventParticipant& a_participant) const {
  auto* roll = a_participant.GetDataByType<LootTableEventData>();
  if (!roll) return;
  if (IDType == RewardIDType::SAFE) {
    roll->Rewards->AddReward(New<SafeReward>(RewardID));
  } else {
    if (LootTableTemplate* table = LootManager::Find(RewardID)) table->Roll(a_participant);
  }
}

bool RewardCycleManager::RewardCycleManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<RewardCycleManifestContainer>(a_asset);
  if (!container) return false;
  CycleEntries = container->CycleEntries;
  AvailablePvPSafes = container->AvailablePvPSafes;
  return true;
}

RewardCycleManager::RewardCycleManager() {
  InitializeManager();
}
RewardCycleManager::~RewardCycleManager() = default;

void RewardCycleManager::InitializeManager() {
  Manifest = LoadManifestJSON<RewardCycleManifest>(REWARD_CYCLE_MANIFEST_TID);
}

// Valid slots run from 0 to the number of entries minus 1. Without a Manifest, GetMaxValue returns
// -1, so no slot passes and Manifest is not dereferenced.
RewardCycleEntry* RewardCycleManager::GetEntry(int32_t a_rewardSlot) const {
  return a_rewardSlot >= 0 && a_rewardSlot < GetMaxValue()
             ? Manifest->CycleEntries[static_cast<size_t>(a_rewardSlot)].Get()
             : nullptr;
}

const std::vector<int32_t>& RewardCycleManager::GetBandAvailableSafes() const {
  // Static, because the method returns a reference that must outlive the call.
  static const std::vector<int32_t> s_none;
  return Manifest ? Manifest->AvailablePvPSafes : s_none;
}

}  // namespace qorv
