// The costs and properties of crystal levels, by rarity.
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
  // Levels beyond the end of a list use its last entry. Both throw if the list is empty.
  int32_t GetUpgradeCost(int32_t a_currentLevel) const;
  int32_t GetRefundAmount(int32_t a_currentLevel) const;
  float GetUpgradeChance(int32_t a_currentLevel) const;  // of success, decided by the server; 1 without data
  int32_t GetActiveSecondaryModifierCount(int32_t a_currentLevel) const;
  int32_t GetSecondaryModifierUnlockLevel(int32_t a_index) const;  // 0 if there is none
  int32_t GetSecondaryModifierCount() const { return static_cast<int32_t>(m_secondaryActivationLevels.size()); }

  Enums::RARITY m_rarity = Enums::RARITY::STARTER;
  std::vector<float> m_upgradeChance;
  std::vector<int32_t> m_upgradeCost;  // starting with level 1
  std::vector<int32_t> m_refundAmount;
  CostTableAddress RemoveCost;
  std::vector<int32_t> m_secondaryActivationLevels;
};

// The asset with the levels.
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

  // These throw if there are no data for the rarity, so that nothing can be sold or upgraded for free.
  bool CanCrystalUpgrade(Enums::RARITY a_rarity, int32_t a_level) const { return DataOf(a_rarity).CanLevel(a_level); }
  int32_t GetUpgradeCost(Enums::RARITY a_rarity, int32_t a_level) const {
    return DataOf(a_rarity).GetUpgradeCost(a_level);
  }
  int32_t GetRefundAmount(Enums::RARITY a_rarity, int32_t a_level) const;
  float GetUpgradeChance(Enums::RARITY a_rarity, int32_t a_level) const {
    return DataOf(a_rarity).GetUpgradeChance(a_level);
  }
  const CostTableAddress& GetRemoveCostTableAddresss(Enums::RARITY a_rarity) const {
    return DataOf(a_rarity).RemoveCost;
  }
  // These return 0 if there are no data for the rarity.
  int32_t GetMaxSecondaryModifierCount(Enums::RARITY a_rarity) const;
  int32_t GetActiveSecondaryModifierCount(Enums::RARITY a_rarity, int32_t a_level) const;
  int32_t GetSecondaryModifierUnlockLevel(Enums::RARITY a_rarity, int32_t a_index) const;

  Ref<CrystalLevelDataManifest> Manifest;

 private:
  const CrystalLevelData* Find(Enums::RARITY a_rarity) const;
  const CrystalLevelData& DataOf(Enums::RARITY a_rarity) const;
};

}  // namespace qorv
