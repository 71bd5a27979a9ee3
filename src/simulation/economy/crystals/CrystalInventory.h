// The player's crystals that no unit wears. Adding a crystal always succeeds. Screens check IsCrystalSlotAvalible
// before they offer new ones.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/types/Enums.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class ChallengeData;
class CrystalAttributeData;
class CrystalInstance;
class LocalizationText;
class PlayerInfoData;
class QSJsonReader;

class CrystalInventory : public Object {
  QORV_TYPE(CrystalInventory, Object)
 public:
  using Crystals = std::vector<Ref<CrystalInstance>>;

  CrystalInventory() = default;
  explicit CrystalInventory(int32_t a_rank) : m_rank(a_rank) {}
  explicit CrystalInventory(QSJsonReader& a_reader);
  ~CrystalInventory() override;

  int32_t CrystalCount() const { return static_cast<int32_t>(m_crystals.size()); }
  int32_t GetCurrentCapacity() const;
  bool IsBeyondCapacity() const { return GetCurrentCapacity() < CrystalCount(); }
  bool IsCrystalSlotAvalible() const { return !IsBeyondCapacity(); }  // also true if exactly full
  bool GetCanUpgrade() const;
  int32_t GetCostToUpgrade() const;
  bool UpgradeInventoryCapacity();  // does not charge the player

  void AddNewCrystal(Ref<CrystalAttributeData> a_attributes);
  void AddNewCrystal(Ref<CrystalAttributeData> a_attributes, ChallengeData* a_challenges);
  void AddExistingCrystal(Ref<CrystalInstance> a_crystal);
  // Sells the crystal for dust. Returns false if there is no crystal at this index.
  bool SellCrystal(int32_t a_index, PlayerInfoData& a_player);

  CrystalInstance* GetCrystalAtIndex(int32_t a_index) const;  // null if there is none
  void RemoveCrystalAtIndex(int32_t a_index);
  // Both compare the addresses of the objects.
  int32_t GetIndexOfCrystal(const CrystalInstance* a_crystal) const;
  CrystalInstance* GetNewCrystalWithAttributeData(const CrystalAttributeData* a_attributes) const;
  Crystals FindAllCrystals(const std::function<bool(const CrystalInstance&)>& a_filter) const;
  const Crystals& AllCrystals() const { return m_crystals; }

  bool HasRevievedCrystal = false;
  Event<> CrystalSold;
  const std::vector<int32_t>& TotalCrystalsCollected() const { return m_totalCrystalsCollected; }

 private:
  void IncrementTotalCollected(Enums::RARITY a_rarity);
  void ReportWhenFull() const;

  int32_t m_rank = 0;
  Crystals m_crystals;
  std::vector<int32_t> m_totalCrystalsCollected;  // by rarity
};

// The capacity of the inventory at one rank.
class CrystalInventoryData : public Object {
  QORV_TYPE(CrystalInventoryData, Object)
 public:
  int32_t TotalSlotCount = 0;
  int32_t UpgradeCost = 0;  // for the next rank
};

// The asset with the ranks.
class CrystalInventoryDataManifestContainer : public TemplateObject {
  QORV_TYPE(CrystalInventoryDataManifestContainer, TemplateObject)
 public:
  CrystalInventoryDataManifestContainer();
  ~CrystalInventoryDataManifestContainer() override;
  std::vector<Ref<CrystalInventoryData>> m_inventoryData;
  Ref<LocalizationText> InventoryFullMessage;
};

class CrystalInventoryDataManager : public ManagerOf<CrystalInventoryDataManager> {
  QORV_TYPE(CrystalInventoryDataManager, CoreManager)
 public:
  static constexpr int32_t CRYSTAL_INVENTORY_DATA_MANIFEST_TID = 1243385356;

  class CrystalInventoryDataManifest : public CoreManifest {
    QORV_TYPE(CrystalInventoryDataManifest, CoreManifest)
   public:
    CrystalInventoryDataManifest();
    ~CrystalInventoryDataManifest() override;
    bool InitFromAsset(TemplateObject* a_asset) override;

    std::vector<Ref<CrystalInventoryData>> m_inventoryData;
    Ref<LocalizationText> InventoryFullMessage;
  };

  CrystalInventoryDataManager();
  ~CrystalInventoryDataManager() override;
  void InitializeManager() override;

  // Ranks beyond the end of the table use its last entry. Both throw if the table is empty.
  int32_t GetTotalCapacity(int32_t a_rank) const { return DataOf(a_rank).TotalSlotCount; }
  int32_t GetUpgradeCost(int32_t a_rank) const { return DataOf(a_rank).UpgradeCost; }
  bool CanUpgradeCapacity(int32_t a_rank) const;

  Ref<CrystalInventoryDataManifest> Manifest;

 private:
  const CrystalInventoryData& DataOf(int32_t a_rank) const;
};

}  // namespace qorv
