// Defence crates, which the player gets at regular intervals. The more stars the player has won in recent attacks and
// prevented in recent defences, the better the crate.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "foundation/json/QorvTime.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class SurvivalReward : public Object {
  QORV_TYPE(SurvivalReward, Object)
 public:
  float m_breakpoint = 0;  // given if the average of stars is below this
  int32_t m_lootID = 0;    // the safe with the rewards
};

// The asset with the defence crates.
class SurvivalRewardManifestContainer : public TemplateObject {
  QORV_TYPE(SurvivalRewardManifestContainer, TemplateObject)
 public:
  std::vector<Ref<SurvivalReward>> Rewards;
  int32_t MaxRewards = 0;
  int32_t TimeBetweenRewards = 0;
  int32_t MaxDefenseRecords = 0;
};

class SurvivalRewardManager : public ManagerOf<SurvivalRewardManager> {
  QORV_TYPE(SurvivalRewardManager, CoreManager)
 public:
  static constexpr int32_t SURVIVAL_REWARD_MANIFEST_TID = 1979700319;
  using SurvivalReward = qorv::SurvivalReward;
  using SURVIVALREWARDBAND = Enums::SURVIVALREWARDBAND;

  class SurvivalRewardManifest : public CoreManifest {
    QORV_TYPE(SurvivalRewardManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<SurvivalReward>> Rewards;  // in the order of the bands
    int32_t MaxRewards = 0;                    // how many crates can wait to be opened
    int32_t TimeBetweenRewards = 0;            // in minutes
    int32_t MaxDefenseRecords = 0;
    std::optional<std::map<SURVIVALREWARDBAND, Ref<SurvivalReward>>> RewardDictionary;
  };

  SurvivalRewardManager();
  ~SurvivalRewardManager() override;
  void InitializeManager() override;

  static Ref<SurvivalReward> CreateEntry(float a_percentile, int32_t a_lootID);
  SURVIVALREWARDBAND GetSurvivalRewardBand(float a_starAvg) const;  // the best band if the average is above all limits
  SurvivalReward* GetSurvivalRewardTier(float a_starAvg, SURVIVALREWARDBAND& a_band) const;
  int32_t GetSurvivalRewardLootID(float a_starAvg) const;  // 0 if the average is above all limits
  int32_t GetRewardBandCrateID(SURVIVALREWARDBAND a_band) const;

  Ref<SurvivalRewardManifest> Manifest;
};

class SurvivalCrateData : public CrateData {
  QORV_TYPE(SurvivalCrateData, CrateData)
 public:
  SurvivalCrateData() = default;
  SurvivalCrateData(const SafeTemplate& a_template, int32_t a_rank, Enums::SURVIVALREWARDBAND a_band)
      : CrateData(a_template, a_rank), m_rewardBand(a_band) {}
  explicit SurvivalCrateData(QSJsonReader& a_reader);

  Enums::SURVIVALREWARDBAND RewardBand() const { return m_rewardBand; }

 private:
  Enums::SURVIVALREWARDBAND m_rewardBand = Enums::SURVIVALREWARDBAND::NONE;
};

// A defence crate that waits to be opened.
class SurvivalRewardData : public Object {
  QORV_TYPE(SurvivalRewardData, Object)
 public:
  SurvivalRewardData() = default;
  explicit SurvivalRewardData(QSJsonReader& a_reader);

  Ref<CrateData> m_crateData;
  QorvTime m_timeAwarded;
  int32_t m_attackedCount = 0;        // attacks since the previous crate
  int32_t m_defenseSuccessCount = 0;  // how many of these attacks failed
  int32_t m_id = 0;                   // from the server; 0 if created on this device
  std::vector<int32_t> m_towersUsed;
};

}  // namespace qorv
