// Test fixture for the crystal tab of the arsenal, with units of several factions. Crystals and prices must be set
// before the tab is opened:
//
//   const auto gem = Own(3, {.faction = TECH});
//   Open();
//   screen.DragTo(Cell(*gem), Bar(tech));
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/scene/Scenes.h"
#include "foundation/types/Enums.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/support/TestScreens.h"

namespace qorv {

class CitizenData;
class CrystalInstance;
class CrystalInventory;
class CrystalInventoryPanel;
class CrystalInventoryUI;
class CrystalInventoryUnitPanel;

class TestCrystalScreens : public testing::Test {
 protected:
  using RARITY = Enums::RARITY;
  using FACTION = Enums::FACTION;
  static constexpr auto DUST = Enums::RTYPE::DUST;
  static constexpr int32_t c_capacity = 20;
  static constexpr const char* c_equip = "CrystalAPI/EquipCrystal";
  static constexpr const char* c_unequip = "CrystalAPI/UnEquipCrystal";
  static constexpr const char* c_upgradeWorn = "CrystalAPI/UpgradeSlotCrystal";
  static constexpr const char* c_upgrade = "CrystalAPI/UpgradeInventoryCrystal";

  struct Kind {
    FACTION faction = FACTION::GENERIC;
    RARITY rarity = RARITY::COMMON;
    std::string modifier = "HealthPercent";
    int32_t level = 1;
  };

  TestCrystalScreens();
  ~TestCrystalScreens() override;

  // --- Before opening the tab ---
  static Ref<CrystalInstance> Make(int32_t a_slot, const Kind& a_kind);
  CrystalInstance* Own(int32_t a_slot, const Kind& a_kind);  // not worn by a unit
  CrystalInstance* Own(int32_t a_slot) { return Own(a_slot, Kind()); }
  CrystalInstance* Wear(CitizenData& a_unit, int32_t a_slot, const Kind& a_kind);
  CrystalInstance* Wear(CitizenData& a_unit, int32_t a_slot) { return Wear(a_unit, a_slot, Kind()); }
  void SetDust(int32_t a_amount);
  static void SetRemovalPrice(int32_t a_dust);  // for all rarities

  TestScreen Open(CitizenData* a_selected = nullptr);

  // --- Paths of objects, valid until the list scrolls ---
  std::string Cell(const CrystalInstance& a_crystal);  // also scrolls to it
  static std::string Bar(const CitizenData& a_unit);
  static std::string Place(const CitizenData& a_unit, int32_t a_slot);

  // --- Displayed content ---
  static CrystalInventoryUI& Screen();
  static CrystalInventoryPanel& Grid();
  static CrystalInventoryUnitPanel& Units();
  static std::vector<const CrystalInstance*> Cells();  // in the displayed order
  static std::vector<const CitizenData*> Bars();
  template <class T>
  static TestScreen Above();  // the open screen of this type; not IsOpen() if there is none
  static std::string Said();  // text of the floating message

  // --- Player data and requests ---
  CrystalInventory& Bag() const;
  int32_t Dust() const;
  static CrystalInstance* Worn(const CitizenData& a_unit, int32_t a_slot);
  static std::string Sent(const char* a_call);  // first parameter of the request, as JSON
  void Agree(const char* a_call);               // answers the request with the price that it contains
  template <class T>
  static std::vector<Ref<T>> Actions();

  TestGame game{"Trained"};
  CitizenData& military;
  CitizenData& scrapper;
  CitizenData& tech;
  CitizenData& mutant;
  TestScreen screen{static_cast<SceneObject*>(nullptr)};

 private:
  CitizenData& AddUnit(int32_t a_id);
};

template <class T>
TestScreen TestCrystalScreens::Above() {
  for (T* found : Scenes::All<T>()) {
    if (!found->Owner().WillBeDestroyed()) return TestScreen(found);
  }
  return TestScreen(static_cast<SceneObject*>(nullptr));
}
template <class T>
std::vector<Ref<T>> TestCrystalScreens::Actions() {
  std::vector<Ref<T>> found;
  for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
    if (const Ref<T> wanted = As<T>(action)) found.push_back(wanted);
  }
  return found;
}

}  // namespace qorv
