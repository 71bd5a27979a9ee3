// Creates the content that crystals need: capacities, levels, modifiers and sets.
//
//   TestCrystals crystals;
//   crystals.Modifier("Strong", Category::Instance, Type::Damage, Operator::Flat, FixedValue(5));
//   crystals.Wear(*citizen.CrystalSlotData, {crystals.Crystal(1, "Strong"), crystals.Crystal(2, "Strong")});
#pragma once

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {

class TestCrystals {
 public:
  using Category = Enums::CrystalModifierCategory;
  using Type = Enums::CrystalModifierType;
  using Operator = Enums::CrystalModifierOperator;
  using RARITY = Enums::RARITY;
  using Trigger = Enums::CrystalSetEffectCategory;

  // The content is also read through static lookups such as CrystalSetManager::Find, so a test
  // creates its TestCrystals before it uses any crystals and keeps it until the end.
  Ref<CrystalInventoryDataManager> room = New<CrystalInventoryDataManager>();
  Ref<CrystalLevelDataManager> levels = New<CrystalLevelDataManager>();
  Ref<CrystalAttributeManager> attributes = New<CrystalAttributeManager>();
  Ref<CrystalSetManager> sets = New<CrystalSetManager>();

  // Capacities of 5 and 10. All crystals can reach level 3. Epic ones unlock secondary modifiers at levels 1, 2 and 3.
  TestCrystals() {
    for (const int32_t count : {5, 10}) {
      room->Manifest->m_inventoryData.push_back(New<CrystalInventoryData>());
      room->Manifest->m_inventoryData.back()->TotalSlotCount = count;
    }
    for (const RARITY rarity : {RARITY::STARTER, RARITY::COMMON, RARITY::RARE, RARITY::EPIC, RARITY::LEGENDARY}) {
      const auto data = New<CrystalLevelData>();
      data->m_rarity = rarity;
      // Two costs lead through three levels: 500 from level 1 to 2 and 600 from 2 to 3. The
      // refunds have one entry per level.
      data->m_upgradeCost = {500, 600};
      data->m_refundAmount = {40, 50, 60};
      if (rarity == RARITY::EPIC) data->m_secondaryActivationLevels = {1, 2, 3};
      levels->Manifest->m_levelData.push_back(data);
    }
    levels->Manifest->OnPostLoad();
    // Set appends to this manifest, so it has to exist before the first set is described.
    sets->Manifest = New<CrystalSetManager::CrystalSetManifest>();
  }

  // a_value applies to level 1; a_step is added for each further level.
  void Modifier(const std::string& a_name, Category a_category, Type a_type, Operator a_operator, FixedValue a_value,
                FixedValue a_step = FixedValue()) {
    const auto kind = New<CrystalPropertyModifierTemplate>(a_name, a_category, a_type, a_operator);
    const auto values = New<CrystalPropertyValueTemplate>();
    values->Rarity = RARITY::COMMON;
    // A value of 10 with a step of 1 gives 10, 11 and 12. The secondary value has no levels, so
    // a_step does not affect it. The values are filed under COMMON, but epic crystals in the tests
    // use them as well.
    values->PrimaryValues = {a_value, a_value + a_step, a_value + a_step + a_step};
    values->SecondaryValue = a_value;
    kind->PropertyValues = {values};
    attributes->Manifest->m_propertyModifierEntries.push_back(kind);
    // Modifiers are added one by one after construction, so the manifest is processed again after
    // each addition. Set does the same.
    attributes->Manifest->OnPostLoad();
  }

  // The set damages the target of the triggering event: a_damage from 2 pieces on, twice as much from 4 pieces on.
  void Set(int32_t a_index, Trigger a_trigger, FixedValue a_chance, int32_t a_damage) {
    const auto set = New<CrystalSetTemplate>();
    set->SetIndex = a_index;
    set->EffectCategory = a_trigger;
    for (const int32_t pieces : {2, 4}) {
      // Both tiers share the chance, which is compared with a roll between 0 and 1. Tests pass 2
      // for a set that must trigger and 0 for one that must not.
      const auto tier = New<CrystalSetEffectData>(pieces, a_chance);
      const auto info = New<SerializedCombatResultEffectInfo>(SerializedCombatEffectInfo::CreateSerializedInstantInfo(
          0, 0, 0, PositionSelectTime::Start, CombatResultTargetSelector::Primary));
      // The info is built in code instead of being loaded, so this step has to be called by hand.
      info->OnPostLoad();
      tier->SetResultData = {New<CrystalSetResultData>(info)};
      // A damage of 7 gives 7 * 2 / 2 = 7 and 7 * 4 / 2 = 14. Both piece counts are even, so the
      // division loses nothing.
      tier->SetResultData[0]->EffectResults = TestBattle::Damage(a_damage * pieces / 2)->GetResults(1);
      set->EffectData.push_back(tier);
    }
    sets->Manifest->m_setData.push_back(set);
    sets->Manifest->OnPostLoad();
  }

  // Neither the modifier name nor the set index is checked here, which lets tests pass unknown
  // ones on purpose. The crystal starts at level 1.
  static Ref<CrystalInstance> Crystal(int32_t a_slot, const std::string& a_modifier = {}, int32_t a_set = 0,
                                      RARITY a_rarity = RARITY::COMMON) {
    const auto data = New<CrystalAttributeData>();
    data->Slot = a_slot;
    data->Faction = Enums::FACTION::GENERIC;
    data->Rarity = a_rarity;
    data->SetIndex = a_set;
    data->PrimaryModifierName = a_modifier;
    return New<CrystalInstance>(data);
  }

  static void Wear(CrystalSlotData& a_slots, const std::vector<Ref<CrystalInstance>>& a_crystals) {
    // The bag holds one crystal at a time: equipping takes it out, so index 0 is the crystal just
    // added. The slot comes from the crystal's own data.
    CrystalInventory bag;
    for (const Ref<CrystalInstance>& crystal : a_crystals) {
      bag.AddExistingCrystal(crystal);
      a_slots.EquipCrystal(0, bag);
    }
  }
};

}  // namespace qorv
