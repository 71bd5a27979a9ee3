// The possible offers of the dust store, by the level of the town. Every day the game server chooses one option for
// each slot (see DustStoreData).
#pragma once

#include <map>
#include <vector>

#include "foundation/types/Enums.h"
#include "simulation/economy/safes/DustStorePriceTableTemplate.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

// A slot of the store with its possible offers. GetSlotOption returns null if there is no such option.
template <class Option>
class DustStoreSlotTemplate : public Object {
 public:
  bool IsValidIndex(int32_t a_index) const {
    return a_index >= 0 && a_index < static_cast<int32_t>(m_slotOptions.size());
  }
  Option* GetSlotOption(int32_t a_index) const {
    return IsValidIndex(a_index) ? m_slotOptions[static_cast<size_t>(a_index)].Get() : nullptr;
  }

  std::vector<Ref<Option>> m_slotOptions;
  int32_t m_dailyPurchaseLimit = 0;  // negative: no limit
};

template <class Slot>
class DustStoreCategoryTemplate : public Object {
 public:
  int32_t SlotCount() const { return static_cast<int32_t>(m_slots.size()); }
  Slot* GetSlotTemplate(int32_t a_slotIndex) const {
    return a_slotIndex >= 0 && a_slotIndex < SlotCount() ? m_slots[static_cast<size_t>(a_slotIndex)].Get() : nullptr;
  }

  int32_t m_playerLevel = 0;  // level of the town
  std::vector<Ref<Slot>> m_slots;
};

class DustStoreMeteorSlotOption : public Object {
  QORV_TYPE(DustStoreMeteorSlotOption, Object)
 public:
  int32_t m_weight = 0;
  int32_t m_dustStorePriceTableID = 0;
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  int32_t m_safeID = 0;
};

class DustStoreCrystalSlotOption : public Object {
  QORV_TYPE(DustStoreCrystalSlotOption, Object)
 public:
  // The attributes of the crystal that are visible before the purchase.
  enum class ExposedProperties : int32_t { None = 0, Rarity = 1, Faction = 2, SetID = 4, PrimaryMod = 8 };
  bool IsPropertyExposed(ExposedProperties a_property) const {  // true if all flags of a_property are set
    return (int32_t(m_exposedProperties) & int32_t(a_property)) == int32_t(a_property);
  }

  int32_t m_weight = 0;
  int32_t m_dustStorePriceTableID = 0;
  Enums::RTYPE m_resourceType = Enums::RTYPE::GOLD;
  ExposedProperties m_exposedProperties = ExposedProperties::None;
  int32_t m_generatorID = 0;
};
QORV_ENUM(DustStoreCrystalSlotOption::ExposedProperties)

class DustStoreMeteorSlotTemplate final : public DustStoreSlotTemplate<DustStoreMeteorSlotOption> {
  QORV_TYPE(DustStoreMeteorSlotTemplate, Object)
};
class DustStoreCrystalSlotTemplate final : public DustStoreSlotTemplate<DustStoreCrystalSlotOption> {
  QORV_TYPE(DustStoreCrystalSlotTemplate, Object)
};
class DustStoreMeteorCategoryTemplate final : public DustStoreCategoryTemplate<DustStoreMeteorSlotTemplate> {
  QORV_TYPE(DustStoreMeteorCategoryTemplate, Object)
};
class DustStoreCrystalCategoryTemplate final : public DustStoreCategoryTemplate<DustStoreCrystalSlotTemplate> {
  QORV_TYPE(DustStoreCrystalCategoryTemplate, Object)
};

// The asset with the offers.
class DustStoreManifestContainer : public TemplateObject {
  QORV_TYPE(DustStoreManifestContainer, TemplateObject)
 public:
  std::vector<Ref<DustStorePriceTableTemplate>> PriceTables;
  std::vector<Ref<DustStoreMeteorCategoryTemplate>> MeteorCategoryTemplates;
  std::vector<Ref<DustStoreCrystalCategoryTemplate>> CrystalCategoryTemplates;
};

class DustStoreManager : public ManagerOf<DustStoreManager> {
  QORV_TYPE(DustStoreManager, CoreManager)
 public:
  static constexpr int32_t DUST_STORE_MANIFEST_TID = 1417500734;

  // Of entries with the same key the first one is used.
  class DustStoreManifest : public CoreManifest {
    QORV_TYPE(DustStoreManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    void OnPostLoad();

    std::vector<Ref<DustStorePriceTableTemplate>> PriceTables;
    std::vector<Ref<DustStoreMeteorCategoryTemplate>> MeteorCategories;
    std::vector<Ref<DustStoreCrystalCategoryTemplate>> CrystalCategories;
    std::map<int32_t, Ref<DustStorePriceTableTemplate>> PriceTableDictionary;
    std::map<int32_t, Ref<DustStoreMeteorCategoryTemplate>> MeteorCategoryDictionary;
    std::map<int32_t, Ref<DustStoreCrystalCategoryTemplate>> CrystalCategoryDictionary;
  };

  DustStoreManager();
  ~DustStoreManager() override;
  void InitializeManager() override;

  // These return null if there is no entry for exactly this id or level.
  DustStorePriceTableTemplate* GetPriceTableTemplate(int32_t a_tableID) const;
  DustStoreMeteorCategoryTemplate* GetMeteorCategoryTemplate(int32_t a_townLevel) const;
  DustStoreCrystalCategoryTemplate* GetCrystalCategoryTemplate(int32_t a_townLevel) const;

  Ref<DustStoreManifest> Manifest;
};

}  // namespace qorv
