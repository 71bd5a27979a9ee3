// Tests of CrystalInspectionUI: upgrading and selling a crystal.
#include <gmock/gmock.h>

#include <cmath>
#include <set>
#include <string>

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "foundation/Errors.h"
#include "net/server_actions/CrystalActions.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalLevelDataManager.h"
#include "simulation/player/CitizenData.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/boxes/MessageBox.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/crystals/CrystalInspectionUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct CrystalUpgradeTest : TestCrystalScreens {
  CrystalUpgradeTest() {
    CrystalLevelData& common = *CrystalLevelDataManager::Get().Manifest->LevelDatas[RARITY::COMMON];
    common.m_upgradeCost = {100, 200};
    common.m_refundAmount = {10, 20, 30};
    common.m_secondaryActivationLevels = {2};
    SetDust(100);
  }

  static TestScreen Inspection() { return Above<CrystalInspectionUI>(); }
  void InspectWorn() {
    Open();
    screen.Press(Place(scrapper, 2));
    game.Settle();
  }
  void Answer(const char* a_call, bool a_success) {
    TestServer::Answer(
        a_call, a_success ? R"({"Success":true,"DustRequired":100})" : R"({"Success":false,"DustRequired":100})");
  }
  // True if the player can upgrade the crystal or close the arsenal.
  static bool IsReady() {
    return Inspection().Find("Upgrade")->Get<Button>()->Usable() && !Inspection().IsShown("Blocker") &&
           ArsenalUI::Instance()->CloseButton()->Usable();
  }
};

}  // namespace

TEST_F(CrystalUpgradeTest, FailedUpgradesCostTheFullPrice) {
  CrystalInstance* crystal = Wear(scrapper, 2);
  InspectWorn();
  EXPECT_EQ(Inspection().Text("Upgrade/Caption"), "100");
  EXPECT_TRUE(IsReady());
  Inspection().Press("Upgrade");
  EXPECT_EQ(Sent(c_upgradeWorn),
            R"({"PlayerHandleID":"","Index":1,"PrimaryCost":100,"SecondaryCost":0,"ResourceID":"QV-QS-RESOURCE-2"})");
  EXPECT_FALSE(IsReady());
  Answer(c_upgradeWorn, false);
  EXPECT_EQ(Dust(), 0);
  EXPECT_EQ(crystal->Level, 1);
  EXPECT_FALSE(IsReady());
  game.Settle();
  EXPECT_TRUE(IsReady());
  EXPECT_EQ(Inspection().Text("Crystal/Level"), "1");
}

TEST_F(CrystalUpgradeTest, ChargesNothingWithoutAResponse) {
  Wear(scrapper, 2);
  Wear(tech, 5);
  InspectWorn();
  Inspection().Press("Upgrade");
  TestServer::Find(c_upgradeWorn)->OnSuccess(nullptr);
  game.Settle();
  EXPECT_TRUE(Above<MessageBox>().IsOpen());
  EXPECT_EQ(Dust(), 100);
  EXPECT_TRUE(IsReady());

  Above<MessageBox>().Press("Go");
  game.Settle();
  screen.Press(Place(tech, 5));
  game.Settle();
  Inspection().Press("Upgrade");
  Answer(c_upgradeWorn, true);
  game.Settle();
  EXPECT_EQ(Inspection().Text("CrystalInspectionUnitPanel(Clone)/Name"), tech.DisplayName());
}

TEST_F(CrystalUpgradeTest, SuccessfulUpgradeUpdatesTheUnit) {
  CrystalInstance* crystal = Wear(scrapper, 2);
  crystal->AttributeData->SecondaryModifierNames = {"DamageFlat"};
  InspectWorn();
  EXPECT_EQ(Inspection().Text("Primary/Now"), "+5%");
  EXPECT_EQ(Inspection().Text("Secondary/Locked"), "Level 2");
  Inspection().Press("ShowNext");
  game.Settle();
  EXPECT_EQ(Inspection().Text("Primary/Next/After"), "+7%");
  Inspection().Press("HideNext");
  Inspection().Press("Upgrade");
  Answer(c_upgradeWorn, true);
  game.Settle();
  EXPECT_EQ(crystal->Level, 2);
  EXPECT_TRUE(IsReady());
  EXPECT_EQ(Inspection().Text("Crystal/Level"), "2");
  EXPECT_EQ(Inspection().Text("Primary/Now"), "+7%");
  EXPECT_EQ(Inspection().Text("Secondary/Now"), "+3");
  EXPECT_EQ(Inspection().Text("CrystalInspectionUnitPanel(Clone)/Name"), scrapper.DisplayName());
  EXPECT_EQ(Inspection().Text("Upgrade/Caption"), "200");
  EXPECT_EQ(screen.Text(Place(scrapper, 2) + "/Level"), "2");
}

TEST_F(CrystalUpgradeTest, WarnsThatUpgradesAfterTheFirstCanFail) {
  for (const auto& [rarity, data] : CrystalLevelDataManager::Get().Manifest->LevelDatas) {
    EXPECT_EQ(data->GetUpgradeChance(1), 1) << "needs a warning as well";
  }
  SetDust(300);
  Wear(scrapper, 2);
  InspectWorn();
  EXPECT_FALSE(Inspection().IsShown("Risk"));
  for (const bool isLast : {false, true}) {
    Inspection().Press("Upgrade");
    Answer(c_upgradeWorn, true);
    game.Settle();
    EXPECT_EQ(Inspection().IsShown("Risk"), !isLast);
  }
}

// The displayed health of the unit increases only after the animated gain has reached it.
TEST_F(CrystalUpgradeTest, AnimatesTheGainOfTheCurrentUpgrade) {
  Wear(scrapper, 2);
  InspectWorn();
  Inspection().Press("Upgrade");
  const auto percent = [&] {
    const float health = std::stof(Inspection().Text("CrystalInspectionUnitPanel(Clone)/Now"));
    return std::lround((health / static_cast<float>(scrapper.BaseMaxHP()) - 1) * 100);
  };
  Answer(c_upgradeWorn, true);
  TestClock::Frames(2, 0.05f);
  EXPECT_EQ(percent(), 5);
  std::set<std::string> gains;
  for (int i = 0; i < 80; ++i) {
    TestClock::Frames(1, 0.05f);
    for (const Label* label : Inspection().Top()->GetAllInChildren<Label>()) {
      if (label->Owner().Name() == "More" && label->Running()) gains.insert(label->Text());
    }
  }
  EXPECT_THAT(gains, ElementsAre("+2%"));
  EXPECT_EQ(percent(), 7);
}

TEST_F(CrystalUpgradeTest, ShowsNoGainForLockedModifiers) {
  CrystalLevelDataManager::Get().Manifest->LevelDatas[RARITY::COMMON]->m_secondaryActivationLevels = {3};
  Wear(scrapper, 2)->AttributeData->SecondaryModifierNames = {"DamageFlat"};
  InspectWorn();
  Inspection().Press("Upgrade");
  Answer(c_upgradeWorn, true);
  int gains[2] = {};
  for (int i = 0; i < 60; ++i) {
    TestClock::Frames(1, 0.05f);
    for (const auto& [path, count] : {std::pair("Primary/More", &gains[0]), std::pair("Secondary/More", &gains[1])}) {
      const SceneObject* more = Inspection().Find(path);
      const Label* label = more ? more->Get<Label>() : nullptr;
      *count += label && label->Running() && !label->Text().empty();
    }
  }
  EXPECT_GT(gains[0], 0);
  EXPECT_EQ(gains[1], 0);
}

TEST_F(CrystalUpgradeTest, UpgradesUnequippedCrystals) {
  Own(1);
  CrystalInstance* crystal = Own(2);
  Open();
  screen.Press(Cell(*crystal));
  game.Settle();
  Inspection().Press("Upgrade");
  EXPECT_EQ(Sent(c_upgrade), R"({"PlayerHandleID":"","Index":1,"PrimaryCost":100,"SecondaryCost":0})");
  Answer(c_upgrade, true);
  game.Settle();
  EXPECT_TRUE(IsReady());
  EXPECT_EQ(screen.Text(Cell(*crystal) + "/Level"), "2");
}

TEST_F(CrystalUpgradeTest, TappingSkipsTheUpgradeAnimation) {
  Wear(scrapper, 2);
  InspectWorn();
  Inspection().Press("Upgrade");
  Answer(c_upgradeWorn, true);
  TestClock::Frames(2, 0.1f);
  EXPECT_FALSE(Inspection().IsShown("Skip")) << "the sound has not started";
  TestClock::Frames(2, 0.1f);
  Inspection().Press("Skip");
  TestClock::Frames(3, 0.1f);
  EXPECT_TRUE(IsReady());
  EXPECT_EQ(Inspection().Text("Crystal/Level"), "2");
}

TEST_F(CrystalUpgradeTest, AllowsTapsAfterErrorInListener) {
  Wear(scrapper, 2);
  InspectWorn();
  Inspection().Get<CrystalInspectionUI>()->del_CrystalUpgraded.Add(
      nullptr, [](CrystalInstance*) { throw MissingObject("The listener fails on purpose."); });
  Inspection().Press("Upgrade");
  Answer(c_upgradeWorn, true);
  game.Settle();
  EXPECT_FALSE(Inspection().IsShown("Blocker"));
  EXPECT_TRUE(ArsenalUI::Instance()->CloseButton()->Usable());
}

// --- Purchase and sale ---

// The response of the shop may arrive after the screen has begun to close.
TEST_F(CrystalUpgradeTest, LatePurchaseResponseDoesNotPreventClosing) {
  CrystalInstance* crystal = Wear(scrapper, 2);
  InspectWorn();
  const Ref<CrystalInspectionUI> inspection = Scenes::All<CrystalInspectionUI>().front();
  inspection->Destroy();
  TestClock::Frames(1, 0.05f);
  inspection->CrystalPurchaseSuccess(crystal);
  game.Settle();
  EXPECT_FALSE(Inspection().IsOpen());
}

TEST_F(CrystalUpgradeTest, SellsACrystalAfterConfirmation) {
  CrystalInstance* crystal = Own(2);
  CrystalInstance* other = Own(3);
  Open();
  screen.Press(Cell(*crystal));
  game.Settle();
  Inspection().Press("Sell");
  game.Settle();
  EXPECT_EQ(Above<QorvPlatformMessageBox>().Text("Worth"), "10");
  Above<QorvPlatformMessageBox>().Press("Go");
  game.Settle();
  EXPECT_EQ(Dust(), 110);
  ASSERT_EQ(Actions<SellCrystalInInventoryAction>().size(), 1u);
  EXPECT_EQ(Actions<SellCrystalInInventoryAction>()[0]->m_crystalInventoryIndex, 0);
  EXPECT_FALSE(Inspection().IsOpen());
  EXPECT_THAT(Cells(), ElementsAre(other));
}

}  // namespace qorv
