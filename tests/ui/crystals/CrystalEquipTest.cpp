// Tests of equipping and removing crystals, by dragging and with the buttons of CrystalInspectionUI.
#include <gmock/gmock.h>

#include "driver/game/TestFingers.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;

constexpr const char* c_otherPrice = R"({"PrimaryType":3,"PrimaryAmount":7,"SecondaryAmount":0})";

struct CrystalEquipTest : TestCrystalScreens {
  CrystalEquipTest() {
    SetRemovalPrice(50);
    SetDust(80);
  }
  void Remove(const CitizenData& a_unit, int32_t a_slot) { screen.DragTo(Place(a_unit, a_slot), "Normal/Crystals"); }
};

}  // namespace

TEST_F(CrystalEquipTest, DraggingACrystalReplacesTheEquippedOne) {
  CrystalInstance* old = Wear(tech, 3);
  CrystalInstance* fitting = Own(3, {.faction = FACTION::TECH});
  CrystalInstance* other = Own(1);
  Open();
  EXPECT_EQ(old->Owner(), &tech);

  screen.DragTo(Cell(*fitting), Bar(tech));
  game.Settle();
  EXPECT_EQ(Above<ConfirmUI>().Text("Price"), "50");
  Above<ConfirmUI>().Press("Cancel");
  game.Settle();
  screen.DragTo(Cell(*fitting), Bar(tech));
  game.Settle();
  game.PressBack();
  game.Settle();
  EXPECT_FALSE(Above<ConfirmUI>().IsOpen());
  EXPECT_FALSE(TestServer::Find(c_equip));

  screen.DragTo(Cell(*fitting), Bar(tech));
  game.Settle();
  Above<ConfirmUI>().Press("Go");
  EXPECT_EQ(
      Sent(c_equip),
      R"({"PrimaryType":3,"PrimaryAmount":50,"SecondaryAmount":0,"Index":0,"OwnerResourceID":"QV-QS-RESOURCE-3"})");
  Agree(c_equip);
  EXPECT_EQ(Dust(), 30);
  EXPECT_EQ(Worn(tech, 3), fitting);
  EXPECT_EQ(fitting->Owner(), &tech);
  EXPECT_FALSE(old->Owner());
  EXPECT_THAT(Bag().AllCrystals(), ElementsAre(other, old));
  EXPECT_THAT(Cells(), ElementsAre(other, old));

  screen.DragTo(Cell(*old), Bar(military));
  Agree(c_equip);
  EXPECT_EQ(Worn(military, 3), old);
  EXPECT_EQ(old->Owner(), &military);
  EXPECT_EQ(Dust(), 30);
}

TEST_F(CrystalEquipTest, RefusesCrystalsOfOtherFactions) {
  CrystalInstance* crystal = Own(3, {.faction = FACTION::TECH});
  Open();
  screen.DragTo(Cell(*crystal), Bar(mutant));
  EXPECT_EQ(Said(), "Only the Engineer faction can use this crystal.");
  EXPECT_FALSE(TestServer::Find(c_equip));
  EXPECT_FALSE(Screen().InventoryDraggingCrystal());
  screen.DragTo(Cell(*crystal), Bar(tech));
  EXPECT_TRUE(TestServer::Find(c_equip));
}

TEST_F(CrystalEquipTest, KeepsCrystalsInPlaceIfTheServerRefuses) {
  CrystalInstance* crystal = Own(2);
  Wear(scrapper, 1);
  Open();
  screen.DragTo(Cell(*crystal), Bar(tech));
  TestServer::Answer(c_equip, c_otherPrice);
  game.Settle();
  EXPECT_FALSE(Worn(tech, 2));
  EXPECT_THAT(Cells(), ElementsAre(crystal));
  screen.DragTo(Cell(*crystal), Bar(tech));
  Agree(c_equip);
  EXPECT_EQ(Worn(tech, 2), crystal);

  Remove(scrapper, 1);
  TestServer::Answer(c_unequip, c_otherPrice);
  game.Settle();
  EXPECT_TRUE(Worn(scrapper, 1));
  EXPECT_EQ(Dust(), 80);
}

TEST_F(CrystalEquipTest, UnequipsIntoAFullInventoryOnlyOnce) {
  for (int32_t i = 0; i < c_capacity; ++i) Own(5);
  CrystalInstance* first = Wear(tech, 1);
  Wear(tech, 2);
  Open();
  EXPECT_EQ(screen.Text("Room/Count"), "20/20");
  Remove(tech, 1);
  EXPECT_EQ(
      Sent(c_unequip),
      R"({"PrimaryType":3,"PrimaryAmount":50,"SecondaryAmount":0,"Index":0,"OwnerResourceID":"QV-QS-RESOURCE-3"})");
  Agree(c_unequip);
  EXPECT_EQ(Dust(), 30);
  EXPECT_EQ(screen.Text("Room/Count"), "21/20");
  EXPECT_FALSE(first->Owner());
  EXPECT_EQ(Cells().size(), 21u);

  Remove(tech, 2);
  EXPECT_EQ(Said(), "You have no room for more crystals.");
  EXPECT_FALSE(TestServer::Find(c_unequip));
  EXPECT_TRUE(Worn(tech, 2));
  EXPECT_FALSE(Screen().InventoryDraggingCrystal());
}

TEST_F(CrystalEquipTest, DoubleTapDoesNotCloseTheInspection) {
  CrystalInstance* crystal = Own(3);
  Open();
  const auto corners = screen.Find(Cell(*crystal))->Rect()->Corners();
  for (const bool isOpen : {true, false}) {
    for (int i = 0; i < 2; ++i) {
      TestFingers::TapPixel(((corners[0] + corners[2]) * 0.5f).XY());
      TestClock::Frames(3, 1.0f / 30);
    }
    game.Settle();
    EXPECT_EQ(Above<CrystalInspectionUI>().IsOpen(), isOpen);
  }
}

TEST_F(CrystalEquipTest, ClosingTheInspectionRestoresDarkenedSlots) {
  CrystalInstance* crystal = Own(3, {.faction = FACTION::TECH});
  Open();
  screen.Press(Place(scrapper, 3));
  game.Settle();
  screen.Press(Cell(*crystal));
  game.Settle();
  EXPECT_TRUE(screen.IsShown(Place(scrapper, 3) + "/Dark"));
  Above<CrystalInspectionUI>().Press("Close");
  game.Settle();
  EXPECT_FALSE(screen.IsShown(Place(scrapper, 3) + "/Dark"));
}

// --- Buttons of CrystalInspectionUI ---

TEST_F(CrystalEquipTest, EquipButtonUsesTheSelectedSlot) {
  CrystalInstance* crystal = Own(2);
  Own(1);
  Open(&scrapper);
  screen.Press(Place(scrapper, 2));
  game.Settle();
  screen.Press(Cell(*crystal));
  game.Settle();
  TestScreen inspection = Above<CrystalInspectionUI>();
  inspection.Press("Equip");
  Agree(c_equip);
  EXPECT_EQ(Worn(scrapper, 2), crystal);
  EXPECT_FALSE(Above<CrystalInspectionUI>().IsOpen());
  EXPECT_EQ(Cells().size(), 1u);
  EXPECT_EQ(screen.Text("Room/Count"), "1/20");
}

TEST_F(CrystalEquipTest, TappingTheSelectedBarDeselectsTheUnit) {
  Own(2);
  Open();
  screen.Press(Place(scrapper, 2));
  game.Settle();
  EXPECT_EQ(Screen().CurrentlySelectedCitizen(), &scrapper);
  const auto corners = screen.Find(Bar(scrapper) + "/Efficiency")->Rect()->Corners();
  TestFingers::TapPixel(((corners[0] + corners[2]) * 0.5f).XY());
  EXPECT_FALSE(Screen().CurrentlySelectedCitizen());
}

TEST_F(CrystalEquipTest, RemoveButtonUnequipsTheCrystal) {
  CrystalInstance* crystal = Wear(scrapper, 2);
  Open();
  screen.Press(Place(scrapper, 2));
  game.Settle();
  EXPECT_EQ(Above<CrystalInspectionUI>().Text("Remove/Caption"), "50");
  Above<CrystalInspectionUI>().Press("Remove");
  Agree(c_unequip);
  EXPECT_FALSE(Worn(scrapper, 2));
  EXPECT_THAT(Cells(), ElementsAre(crystal));
}

// --- End of a live event that had reduced the price ---

TEST_F(CrystalEquipTest, RemoveButtonShowsARisenPriceFirst) {
  SetRemovalPrice(0);
  Wear(scrapper, 2);
  Open();
  screen.Press(Place(scrapper, 2));
  game.Settle();
  const TestScreen inspection = Above<CrystalInspectionUI>();
  EXPECT_EQ(inspection.Text("Remove/Caption"), "0");
  SetRemovalPrice(50);
  inspection.Press("Remove");
  EXPECT_FALSE(TestServer::Find(c_unequip));
  EXPECT_EQ(inspection.Text("Remove/Caption"), "50");
  inspection.Press("Remove");
  Agree(c_unequip);
  EXPECT_EQ(Dust(), 30);
}

TEST_F(CrystalEquipTest, DraggedCrystalCostsAtMostTheDisplayedPrice) {
  SetRemovalPrice(0);
  Wear(scrapper, 2);
  Open();
  const TestScreen price(screen.Find(Place(scrapper, 2) + "/Card/Price"));
  const auto middle = [&](const std::string& a_path) {
    const auto corners = screen.Find(a_path)->Rect()->Corners();
    return ((corners[0] + corners[2]) * 0.5f).XY();
  };
  const Vector2 from = middle(Place(scrapper, 2));
  const Vector2 to = middle("Normal/Crystals");
  const auto holdAboveInventory = [&] {
    Input::FingerDown(1, from);
    for (const float way : {0.0f, 0.5f, 1.0f}) {
      Input::FingerMove(1, Lerp(from, to, way));
      TestClock::Frames(1);
    }
  };
  const auto drop = [&] {
    Input::FingerUp(1, to);
    game.Settle();
  };

  holdAboveInventory();
  EXPECT_FALSE(price.IsOpen());
  SetRemovalPrice(50);
  drop();
  EXPECT_FALSE(TestServer::Find(c_unequip));
  holdAboveInventory();
  EXPECT_EQ(price.Text("Amount"), "50");
  drop();
  Agree(c_unequip);
  EXPECT_FALSE(Worn(scrapper, 2));
  EXPECT_EQ(Dust(), 30);
}

TEST_F(CrystalEquipTest, ReplacesCrystalOnlyAtConfirmedPrice) {
  CrystalInstance* worn = Wear(scrapper, 2);
  CrystalInstance* other = Own(2);
  Open();
  screen.DragTo(Cell(*other), Bar(scrapper));
  game.Settle();
  SetRemovalPrice(70);
  Above<ConfirmUI>().Press("Go");
  game.Settle();
  EXPECT_FALSE(TestServer::Find(c_equip));
  EXPECT_FALSE(Screen().InventoryDraggingCrystal());
  EXPECT_EQ(Worn(scrapper, 2), worn);
}

// The player pays with gems because there is too little dust. Meanwhile, a live event reduces the price.
TEST_F(CrystalEquipTest, GemsPromptDoesNotChargeAnOutdatedPrice) {
  SetDust(20);
  CrystalInstance* worn = Wear(scrapper, 2);
  CrystalInstance* other = Own(2);
  Open();
  const auto payAfterChange = [&] {
    SetRemovalPrice(0);
    Above<RMTPurchasePrompt>().Press("Go");
    game.Settle();
    EXPECT_FALSE(TestServer::Find(c_unequip));
    EXPECT_FALSE(TestServer::Find(c_equip));
    EXPECT_FALSE(Screen().InventoryDraggingCrystal());
    SetRemovalPrice(50);
  };
  Remove(scrapper, 2);
  payAfterChange();
  screen.DragTo(Cell(*other), Bar(scrapper));
  game.Settle();
  Above<ConfirmUI>().Press("Go");
  payAfterChange();
  EXPECT_EQ(Worn(scrapper, 2), worn);
}

}  // namespace qorv
