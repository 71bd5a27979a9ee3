// Crystals go onto units and off again, by drags and with the buttons of the inspection.
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "ui/base/ConfirmUI.h"
#include "ui/crystals/TestCrystalScreens.h"

namespace qorv {
namespace {

struct CrystalEquipTest : TestCrystalScreens {};

}  // namespace

TEST_F(CrystalEquipTest, ADragPutsACrystalInPlaceOfAnother) {
  SetRemovalPrice(50);
  SetDust(80);
  CrystalInstance* old = Wear(tech, 3);
  CrystalInstance* fitting = Own(3, {.faction = FACTION::TECH});
  Own(1);
  Open();

  screen.DragTo(Cell(*fitting), Bar(tech));
  game.Settle();
  TestScreen box = Above<ConfirmUI>();
  EXPECT_EQ(box.Text("Price"), "50");
  EXPECT_FALSE(TestServer::Find(c_equip));
  box.Press("Cancel");
  game.Settle();
  EXPECT_FALSE(TestServer::Find(c_equip));

  screen.DragTo(Cell(*fitting), Bar(tech));
  game.Settle();
  Above<ConfirmUI>().Press("Go");
  EXPECT_EQ(
      Sent(c_equip),
      R"({"PrimaryType":3,"PrimaryAmount":50,"SecondaryAmount":0,"Index":0,"OwnerResourceID":"QV-QS-RESOURCE-3"})");
  TestServer::Answer(c_equip, R"({"PrimaryType":3,"PrimaryAmount":50,"SecondaryAmount":0})");
  game.Settle();
  EXPECT_EQ(Dust(), 30);
  EXPECT_EQ(Worn(tech, 3), fitting);
  EXPECT_EQ(Bag().AllCrystals().back().Get(), old);
  EXPECT_FALSE(old->Owner);
}

}  // namespace qorv
