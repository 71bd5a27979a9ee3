// The costs and rewards of each level of citizens and defence towers, by rarity.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class ITokenResourceObject;
class LevelInfoInstance;
class TownData;

// Entry L - 1 of each list belongs to level L.
class LevelInfoTemplate : public Object {
  QORV_TYPE(LevelInfoTemplate, Object)
 public:
  // Return -1 if there is no such level.
  int32_t RewardTokenCountForLevel(int32_t a_level) const;
  int32_t CurrencyCostForLevel(int32_t a_level) const;
  int32_t TownExperienceForLevel(int32_t a_level) const;
  int32_t GetTokensToMax(int32_t a_currentLevel) const;  // -1 at the highest level
  int32_t GetMaxLevel() const { return static_cast<int32_t>(m_rewardTokensToLevel.size()); }
  Ref<LevelInfoInstance> CreateInstance() const;

  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  std::vector<int32_t> m_rewardTokensToLevel;
  std::vector<int32_t> m_currencyCostToLevel;
  std::vector<int32_t> m_townExperienceReward;
};

class LevelInfoInstance : public Object {
  QORV_TYPE(LevelInfoInstance, Object)
 public:
  struct LevelInfoData {
    Enums::RARITY Rarity = Enums::RARITY::STARTER;
  };
  LevelInfoInstance() = default;
  explicit LevelInfoInstance(LevelInfoData a_data);

  Ref<LevelInfoTemplate> m_template;
  LevelInfoData Data;
};

class RarityInfoTemplate : public Object {
  QORV_TYPE(RarityInfoTemplate, Object)
 public:
  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  int32_t m_overflowAmount = 0;  // tokens that a player can hold beyond those needed for the highest level
  int32_t m_tokenGoldValue = 0;
};

// The assets with the levels and rarities.
class LevelInfoManifestContainer : public TemplateObject {
  QORV_TYPE(LevelInfoManifestContainer, TemplateObject)
 public:
  std::vector<Ref<LevelInfoTemplate>> LevelInfoTemplates;
};
class RarityInfoManifestContainer : public TemplateObject {
  QORV_TYPE(RarityInfoManifestContainer, TemplateObject)
 public:
  std::vector<Ref<RarityInfoTemplate>> RarityInfoTemplates;
};

class LevelInfoManager : public ManagerOf<LevelInfoManager> {
  QORV_TYPE(LevelInfoManager, CoreManager)
 public:
  static constexpr int32_t LEVEL_INFO_MANIFEST_TID = 295952800;
  static constexpr int32_t TOWER_LEVEL_INFO_MANIFEST_TID = 52825748;
  static constexpr int32_t RARITY_INFO_MANIFEST_TID = 1283807622;

  // Loading throws if a rarity occurs twice.
  class LevelInfoManifest : public CoreManifest {
    QORV_TYPE(LevelInfoManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();
    LevelInfoTemplate* Find(Enums::RARITY a_rarity);

    std::vector<Ref<LevelInfoTemplate>> LevelInfoTemplates;
    std::optional<std::map<Enums::RARITY, Ref<LevelInfoTemplate>>> LevelInfoDictionary;
  };
  class TowerLevelInfoManifest : public LevelInfoManifest {
    QORV_TYPE(TowerLevelInfoManifest, LevelInfoManifest)
  };
  class RarityInfoManifest : public CoreManifest {
    QORV_TYPE(RarityInfoManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<RarityInfoTemplate>> RarityInfoTemplates;
    std::map<Enums::RARITY, Ref<RarityInfoTemplate>> RarityInfoDictionary;
  };

  LevelInfoManager();
  ~LevelInfoManager() override;
  void InitializeManager() override;

  LevelInfoTemplate* FindCitizenLevelInfo(Enums::RARITY a_rarity) const;
  LevelInfoTemplate* FindTowerLevelInfo(Enums::RARITY a_rarity) const;
  // Both return -1 if the rarity has no levels, and 0 at the highest level.
  int32_t GetCitizenTokenCostToMax(Enums::RARITY a_rarity, int32_t a_level) const;
  int32_t GetTowerTokenCostToMax(Enums::RARITY a_rarity, int32_t a_level) const;
  // False if the town already has all tokens with which the unit or tower reaches its highest level. True if the town
  // does not have the unit or tower yet. a_ordered: tokens that the player will receive soon.
  bool NeedsTokens(const TownData& a_town, const ITokenResourceObject& a_kind, int32_t a_ordered = 0) const;
  RarityInfoTemplate* GetInfoForRarity(Enums::RARITY a_rarity) const;

  Ref<LevelInfoManifest> CitizenLevels;
  Ref<TowerLevelInfoManifest> TowerLevels;
  Ref<RarityInfoManifest> RarityInfo;
};

}  // namespace qorv
