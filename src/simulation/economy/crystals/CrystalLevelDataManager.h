// What each level of a crystal costs and brings, by rarity.
#pragma once

#include <map>
#include <vector>

#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class CrystalLevelData : public Object {
  QORV_TYPE(CrystalLevelData, Object)
 public:
  bool CanLevel(int32_t a_currentLevel) const;
  // Beyond the lists their last entries; without any entry they throw.
  int32_t GetUpgradeCost(int32_t a_currentLevel) const;
  int32_t GetRefundAmount(int32_t a_currentLevel) const;
  float GetUpgradeChance(int32_t a_currentLevel) const;  // drawn by the server; 1 where nothing is said
  int32_t GetActiveSecondaryModifierCount(int32_t a_currentLevel) const;
  int32_t GetSecondaryModifierUnlockLevel(int32_t a_index) const;  // 0 beyond the list
  int32_t GetSecondaryModifierCount() const { return static_cast<int32_t>(m_secondaryActivationLevels.size()); }

  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  std::vector<float> m_upgradeChance;
  std::vector<int32_t> m_upgradeCost;  // from level 1 on
  std::vector<int32_t> m_refundAmount;
  CostTableAddress RemoveCost;
  std::vector<int32_t> m_secondaryActivationLevels;
};

// The authored asset.
class CrystalLevelDataManifestContainer : public TemplateObject {
  QORV_TYPE(CrystalLevelDataManifestContainer, TemplateObject)
 public:
  std::vector<Ref<CrystalLevelData>> m_levelData;
};

class CrystalLevelDataManager : public ManagerOf<CrystalLevelDataManager> {
  QORV_TYPE(CrystalLevelDataManager, CoreManager)
 public:
  static constexpr int32_t CRYSTAL_LEVEL_DATA_MANIFEST_TID = 1314968633;

  class CrystalLevelDataManifest : public CoreManifest {
    QORV_TYPE(CrystalLevelDataManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<CrystalLevelData>> m_levelData;
    std::map<Enums::RARITY, Ref<CrystalLevelData>> LevelDatas;
  };

  CrystalLevelDataManager();
  ~CrystalLevelDataManager() override;
  void InitializeManager() override;

  // These throw for a rarity that the content does not know: nothing may be sold or upgraded for nothing then.
  bool CanCrystalUpgrade(Enums::RARITY a_rarity, int32_t a_level) const { return Get(a_rarity).CanLevel(a_level); }
  int32_t GetUpgradeCost(Enums::RARITY a_rarity, int32_t a_level) const {
    return Get(a_rarity).GetUpgradeCost(a_level);
  }
  int32_t GetRefundAmount(Enums::RARITY a_rarity, int32_t a_level) const;
  float GetUpgradeChance(Enums::RARITY a_rarity, int32_t a_level) const {
    return Get(a_rarity).GetUpgradeChance(a_level);
  }
  const CostTableAddress& GetRemoveCostTableAddresss(Enums::RARITY a_rarity) const { return Get(a_rarity).RemoveCost; }
  // These answer 0.
  int32_t GetMaxSecondaryModifierCount(Enums::RARITY a_rarity) const;
  int32_t GetActiveSecondaryModifierCount(Enums::RARITY a_rarity, int32_t a_level) const;
  int32_t GetSecondaryModifierUnlockLevel(Enums::RARITY a_rarity, int32_t a_index) const;

  Ref<CrystalLevelDataManifest> Manifest;

 private:
  const CrystalLevelData* Find(Enums::RARITY a_rarity) const;
  const CrystalLevelData& Get(Enums::RARITY a_rarity) const;
};

}  // namespace qorv
