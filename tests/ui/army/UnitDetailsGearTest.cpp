// Tests of crystals and exhaustion in UnitDetailsUI.
#include "net/TimeUtility.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

struct UnitDetailsGearTest : TestCrystalScreens {
  ~UnitDetailsGearTest() override { DestroyNow(&flow->Owner()); }
  TestScreen Details(CitizenData& a_unit) {
    const TestScreen details(flow->ShowGenericInspectionPanel(&a_unit, true));
    game.Settle();
    return details;
  }

  QorvUICentralizer* flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();
};

}  // namespace

TEST_F(UnitDetailsGearTest, RemovingACrystalUpdatesTheValues) {
  SetRemovalPrice(0);
  Bag().HasRevievedCrystal = true;
  Wear(tech, 1, {.faction = FACTION::TECH, .level = 3});
  const TestScreen details = Details(tech);
  const std::string geared = details.Text("StatBlockUI_Health/Now");

  TestScreen(details.Find("Slots")->Child(0)).Press("");
  game.Settle();
  Above<CrystalInspectionUI>().Press("Remove");
  game.Settle();
  ASSERT_TRUE(TestServer::Find(c_unequip));
  TestServer::Answer(c_unequip, R"({"PrimaryType":3,"PrimaryAmount":0,"SecondaryAmount":0})");
  game.Settle();
  EXPECT_FALSE(Worn(tech, 1));
  EXPECT_FALSE(Above<CrystalInspectionUI>().IsOpen());
  EXPECT_NE(details.Text("StatBlockUI_Health/Now"), geared);
}

TEST_F(UnitDetailsGearTest, PreviewsTheValuesOfTheNextLevel) {
  const TestScreen details = Details(tech);
  const std::string now = details.Text("StatBlockUI_Health/Now");
  details.Press("Preview/Show");
  game.Settle();
  EXPECT_NE(details.Text("StatBlockUI_Health/After"), now);
  details.Press("Preview/Hide");
  game.Settle();
  EXPECT_EQ(details.Text("StatBlockUI_Health/Now"), now);
  EXPECT_FALSE(details.IsShown("StatBlockUI_Health/After"));
}

TEST_F(UnitDetailsGearTest, CleansesAnExhaustedUnitForItsPrice) {
  PlayerData& player = game.Player();
  player.Info->InitInventory(0, 20, 0);
  player.PlayerExhaustionData->GetOrCreateExhaustionData(1, TimeUtility::Server())
      ->IncrementExhaustion(tech.TemplateID());
  TestScreen details = Details(tech);
  EXPECT_FALSE(details.IsShown("Cleanse/Cleanse")) << "without the arsenal nobody would do it";
  details.Press("Close");
  game.Settle();
  ArsenalUI::OpenArsenalUI(false);
  details = Details(tech);
  ASSERT_TRUE(details.IsShown("Cleanse/Cleanse"));
  EXPECT_EQ(details.Text("Cleanse/Left"), "23h 59m");
  details.Press("Cleanse/Cleanse");
  game.Settle();
  Above<ConfirmUI>().Press("Go");
  game.Settle();
  EXPECT_FALSE(details.IsShown("Cleanse/Cleanse"));
  EXPECT_TRUE(TestServer::Find("PlayerDataStore/ClearUnitExhaustion"));
}

TEST_F(UnitDetailsGearTest, LevelsUpAUnitFromItsArsenalCard) {
  game.Player().Info->InitInventory(100000, 0, 0);
  tech.SetTokenCount(100);
  const int32_t level = tech.Level();
  const ArsenalUI& arsenal = *ArsenalUI::OpenArsenalUI(false);
  game.Settle();
  const auto card = [&]() -> ArsenalTokenEntry& {
    for (const auto& entry : arsenal.TokenEntries()) {
      if (entry->GetUnitID() == tech.TemplateID()) return *entry;
    }
    ADD_FAILURE() << "the arsenal has no card of the unit";
    return *arsenal.TokenEntries()[0];
  };
  TestScreen(&card()).Press("");
  game.Settle();
  const TestScreen details = Above<UnitDetailsUI>();
  ASSERT_TRUE(details.IsOpen());
  details.Press("Upgrade/Button");
  game.Settle();
  details.Press("Tap");
  game.Settle();
  details.Press("Close");
  game.Settle();
  EXPECT_EQ(tech.Level(), level + 1);
  EXPECT_EQ(TestScreen(&card()).Text("Level"), std::to_string(level + 1));
}

}  // namespace qorv
