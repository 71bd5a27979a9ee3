// Tests of the crystal slots in UnitDetailsUI.
#include <gmock/gmock.h>

#include "engine/screen/Button.h"
#include "engine/screen/ScrollView.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalModificationContainer.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalInventoryUnitPanel.h"
#include "ui/crystals/CrystalSetBonusPopup.h"
#include "ui/crystals/EquippedCrystalDetailsEntry.h"
#include "ui/crystals/EquippedCrystalsPanel.h"

namespace qorv {
namespace {

struct CrystalsOnDetailsTest : TestCrystalScreens {
  CrystalsOnDetailsTest() {
    SetRemovalPrice(50);
    SetDust(500);
    Bag().HasRevievedCrystal = true;
  }
  ~CrystalsOnDetailsTest() override { DestroyNow(screen.Top()); }

  void Show(CitizenData& a_unit) {
    screen = game.Open("UnitDetailsUI");
    screen.Get<UnitDetailsUI>()->DisplayCitizen(&a_unit, false);
    game.Settle();
    int32_t number = 0;
    for (const auto& place : Panel().CrystalSlots()) place->Owner().SetName(fmt::format("Place{}", ++number));
  }
  EquippedCrystalsPanel& Panel() { return *screen.Get<EquippedCrystalsPanel>(); }
  static TestScreen Inspection() { return Above<CrystalInspectionUI>(); }
};

}  // namespace

TEST_F(CrystalsOnDetailsTest, TappingASlotInspectsItsCrystal) {
  CrystalInstance* crystal = Wear(scrapper, 2, {.level = 2});
  Show(scrapper);
  ASSERT_EQ(Panel().CrystalSlots().size(), 5u);
  EXPECT_EQ(screen.Text("Place2/Level"), "2");
  EXPECT_FALSE(screen.IsShown("Place1/Crystal"));

  screen.Press("Place2");
  game.Settle();
  EXPECT_EQ(Inspection().Text("Crystal/Level"), "2");
  Inspection().Press("Upgrade");
  TestServer::Answer(c_upgradeWorn, R"({"Success":true,"DustRequired":100})");
  game.Settle();
  EXPECT_EQ(crystal->Level, 3);
  EXPECT_EQ(screen.Text("Place2/Level"), "3");

  Inspection().Press("Remove");
  Agree(c_unequip);
  EXPECT_FALSE(Worn(scrapper, 2));
  EXPECT_FALSE(screen.IsShown("Place2/Crystal"));
  EXPECT_EQ(Bag().AllCrystals().back().Get(), crystal);
}

TEST_F(CrystalsOnDetailsTest, EmptySlotSelectsUnitInCrystalTabAgain) {
  CrystalInstance* crystal = Own(2);
  for (const int32_t id : {10, 11, 12, 13}) game.Player().Town->AllCitizens.push_back(New<CitizenData>(id, 1));
  Open(&tech);
  Screen().OnSmartFilter(true);
  game.Settle();
  auto* list = Units().Owner().Get<ScrollView>();
  list->SetPositionY(0);
  EXPECT_LT(list->Position().y, 1);
  ArsenalUI::Instance()->SwitchToTroopManagement();
  Show(scrapper);
  screen.Press("Place2");
  game.Settle();
  screen = TestScreen(ArsenalUI::Instance());
  EXPECT_EQ(Screen().CurrentlySelectedCitizen(), &scrapper);
  EXPECT_EQ(Bars().front(), &scrapper);
  EXPECT_FLOAT_EQ(list->Position().y, 1);
  screen.Press(Cell(*crystal));
  game.Settle();
  Inspection().Press("Equip");
  Agree(c_equip);
  EXPECT_EQ(Worn(scrapper, 2), crystal);
}

TEST_F(CrystalsOnDetailsTest, EmptySlotScrollsToUnitWithoutSmartFilter) {
  for (const int32_t id : {10, 11, 12, 13}) game.Player().Town->AllCitizens.push_back(New<CitizenData>(id, 1));
  Own(2);
  Open();
  Screen().OnSmartFilter(false);
  game.Settle();
  auto* list = Units().Owner().Get<ScrollView>();
  list->SetPositionY(1);
  const int32_t last = Bars().back()->TemplateID();
  ArsenalUI::Instance()->SwitchToTroopManagement();
  Show(*game.Player().Town->GetCitizenDataByID(last));
  screen.Press("Place2");
  game.Settle();
  EXPECT_FLOAT_EQ(list->Position().y, 0);
}

TEST_F(CrystalsOnDetailsTest, ShowsTheCombatValuesWithCrystals) {
  Wear(scrapper, 1, {.modifier = "HealthPercent", .level = 3});
  Wear(scrapper, 2, {.modifier = "SpeedPercent", .level = 2});
  Wear(scrapper, 3, {.modifier = "DamageFlat"});
  Wear(scrapper, 4, {.modifier = "RangePercent"});
  Show(scrapper);
  const auto fighter = New<UnitInstance>(game.Game(), scrapper.TemplateID(), UnitInstance::BattleSide::Attacker,
                                         scrapper.Level(), false);
  scrapper.CrystalSlotData->GetModificationContainer(scrapper.TemplateID())->ApplyToInstance(*fighter);
  EXPECT_GT(fighter->MaxHP(), scrapper.BaseMaxHP());
  EXPECT_EQ(screen.Text("StatBlockUI_Health/Now"), std::to_string(fighter->MaxHP()));
  const int32_t damage = scrapper.Template()->GetBaseAttackDamage(scrapper.Level());
  EXPECT_EQ(screen.Text("StatBlockUI_Damage/Now"), std::to_string(fighter->DamageModifier().ModifyBaseValue(damage)));
  EXPECT_NEAR(std::stof(screen.Text("StatBlockUI_Speed/Now")), fighter->WalkSpeed().ToFloat() / 11, 0.005f);
  EXPECT_NEAR(std::stof(screen.Text("StatBlockUI_Range/Now")), fighter->Range().ToFloat() / 11, 0.005f);
}

// The screen can be closed as soon as the server has responded.
TEST_F(CrystalsOnDetailsTest, ShowsTheUpgradeIfClosedDuringItsAnimation) {
  Wear(scrapper, 2);
  Show(scrapper);
  screen.Press("Place2");
  game.Settle();
  Inspection().Press("Upgrade");
  TestGame::PressBack();
  game.Settle();
  EXPECT_TRUE(Inspection().IsOpen());
  TestServer::Answer(c_upgradeWorn, R"({"Success":true,"DustRequired":100})");
  TestClock::Frames(4, 0.1f);
  TestGame::PressBack();
  Inspection().Press("Skip");
  game.Settle();
  EXPECT_FALSE(Inspection().IsOpen());
  EXPECT_EQ(screen.Text("Place2/Level"), "2");
}

TEST_F(CrystalsOnDetailsTest, ShowsTheBonusOfASet) {
  for (const int32_t slot : {1, 2, 3}) Wear(scrapper, slot)->AttributeData->SetIndex = 1;
  Show(scrapper);
  screen.Press("Place1");
  game.Settle();
  EXPECT_EQ(Inspection().Text("Set/Bonus"), "One attack in five makes the fighter hit 25% harder for four seconds.");
  Inspection().Press("Set/Pieces");
  game.Settle();
  const TestScreen popup = Above<CrystalSetBonusPopup>();
  EXPECT_EQ(popup.Text("First/Bonus"), "One attack in five makes the fighter hit 10% harder for four seconds.");
  EXPECT_EQ(popup.Text("Second/Bonus"), "One attack in five makes the fighter hit 25% harder for four seconds.");
  popup.Press("Close");
  game.Settle();
  EXPECT_FALSE(Above<CrystalSetBonusPopup>().IsOpen());
}

TEST_F(CrystalsOnDetailsTest, DisablesSlotsUntilTheFirstCrystal) {
  Bag().HasRevievedCrystal = false;
  Show(scrapper);
  const auto expect = [&](bool a_isOpen) {
    for (const auto& place : Panel().CrystalSlots()) {
      EXPECT_EQ(place->OpenButton()->Get<Button>()->Interactive(), a_isOpen);
    }
  };
  expect(false);
  Bag().HasRevievedCrystal = true;
  screen.Get<UnitDetailsUI>()->DisplayCitizen(&scrapper, false);  // the same window is reused
  game.Settle();
  expect(true);
}

}  // namespace qorv
