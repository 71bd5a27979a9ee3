// Rewards that are given in a fixed order, and the safes that are available in the PvP bands.
#pragma once

#include <vector>

#include "simulation/game/CoreManager.h"

namespace qorv {

namespace ServerShared {
class EventParticipant;
}

enum class RewardIDType : int32_t { SAFE, LOOT };
QORV_ENUM(RewardIDType)

class RewardCycleEntry : public Object {
  QORV_TYPE(RewardCycleEntry, Object)
 public:
  void GetReward(ServerShared::EventParticipant& a_participant) const;  // adds it to the loot roll of a_participant

  int32_t EntryID = 0;  // only used by tools/simulate_economy
  RewardIDType IDType = RewardIDType::SAFE;
  int32_t RewardID = 0;
};

// The asset with the rewards.
class RewardCycleManifestContainer : public TemplateObject {
  QORV_TYPE(RewardCycleManifestContainer, TemplateObject)
 public:
  std::vector<Ref<RewardCycleEntry>> CycleEntries;
  std::vector<int32_t> AvailablePvPSafes;
};

class RewardCycleManager : public ManagerOf<RewardCycleManager> {
  QORV_TYPE(RewardCycleManager, CoreManager)
 public:
  static constexpr int32_t REWARD_CYCLE_MANIFEST_TID = 335663487;

  class RewardCycleManifest : public CoreManifest {
    QORV_TYPE(RewardCycleManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<Ref<RewardCycleEntry>> CycleEntries;
    std::vector<int32_t> AvailablePvPSafes;
  };

  RewardCycleManager();
  ~RewardCycleManager() override;
  void InitializeManager() override;

  int32_t GetMaxValue() const { return Manifest ? static_cast<int32_t>(Manifest->CycleEntries.size()) : -1; }
  RewardCycleEntry* GetEntry(int32_t a_rewardSlot) const;  // may return null
  const std::vector<int32_t>& GetBandAvailableSafes() const;

  Ref<RewardCycleManifest> Manifest;
};

}  // namespace qorv
