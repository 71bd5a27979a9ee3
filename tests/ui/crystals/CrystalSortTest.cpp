// Tests of the order of crystals and units in CrystalInventoryUI, and of which cells exist.
#include <gmock/gmock.h>

#include "engine/screen/Display.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "net/server_actions/CrystalActions.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "ui/army/ArsenalUI.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryPanel.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct CrystalSortTest : TestCrystalScreens {
  void Press(const CrystalInstance& a_crystal) {
    screen.Press(Cell(a_crystal));
    game.Settle();
  }
};

}  // namespace

TEST_F(CrystalSortTest, SmartFilterSortsMatchingUnitsFirst) {
  for (const CitizenData* unit : {&scrapper, &tech, &mutant}) unit->Template()->Faction = FACTION::ALIEN;
  Wear(mutant, 3);
  CrystalInstance* health = Own(3, {.faction = FACTION::ALIEN});
  CrystalInstance* minions = Own(3, {.faction = FACTION::ALIEN, .modifier = "MinionHealthPercent"});
  Open();
  EXPECT_THAT(Bars(), ElementsAre(&military, &scrapper, &tech, &mutant));  // sorted by cost
  screen.Press(Place(military, 3));
  Press(*health);
  // Empty slots first, and of these the rarer unit.
  EXPECT_THAT(Bars(), ElementsAre(&military, &tech, &scrapper, &mutant));
  Press(*minions);
  EXPECT_THAT(Bars(), ElementsAre(&military, &mutant, &tech, &scrapper));

  Above<CrystalInspectionUI>().Press("Close");
  game.Settle();
  screen.Press("Fitting");
  screen.Press("Fitting");
  const auto sent = Actions<SetUseSmartFilter>();
  ASSERT_EQ(sent.size(), 2u);
  EXPECT_FALSE(sent[0]->UseSmartFilter);
  EXPECT_TRUE(sent[1]->UseSmartFilter);
}

// The recycling event shows the same grid, but never sends that all crystals were viewed.
TEST_F(CrystalSortTest, SendsThatTappedCrystalWasViewed) {
  Own(1);
  CrystalInstance* tapped = Own(2);
  tapped->SetIsNew(true);
  Open();
  screen.Press(Cell(*tapped));
  const auto sent = Actions<MarkInventoryCrystalAsViewedAction>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]->m_crystalInventoryIndex, 1);
  EXPECT_FALSE(tapped->IsNew());
}

TEST_F(CrystalSortTest, LeavingMarksAllCrystalsAsViewed) {
  CrystalInstance* shown = Own(1);
  shown->SetIsNew(true);
  Open();
  CrystalInstance* late = Own(2);
  late->SetIsNew(true);
  Screen().Owner().SetActive(false);
  EXPECT_EQ(Actions<MarkAllPlayerCrystalsViewedAction>().size(), 1u);
  EXPECT_FALSE(shown->IsNew());
  EXPECT_FALSE(late->IsNew());
}

TEST_F(CrystalSortTest, ShowsCrystalsThatWereBoughtInTheShop) {
  Open();
  const CrystalInstance* bought = Own(1);
  QorvShopUI::OnStoreClose.Raise();
  game.Settle();
  EXPECT_THAT(Cells(), ElementsAre(bought));
}

TEST_F(CrystalSortTest, SortsCrystalsBySlotAndRarity) {
  CrystalInstance* last = Own(5, {.rarity = RARITY::LEGENDARY});
  CrystalInstance* common = Own(2);
  CrystalInstance* minions = Own(2, {.modifier = "MinionHealthPercent"});
  CrystalInstance* rare = Own(2, {.rarity = RARITY::RARE});
  CrystalInstance* first = Own(1);
  Open();
  EXPECT_THAT(Cells(), ElementsAre(first, rare, common, minions, last));
}

TEST_F(CrystalSortTest, CreatesCellsOnlyForVisibleCrystals) {
  for (int32_t i = 0; i < 300; ++i) Own(1 + i % 5);
  Open();
  const auto count = [] {
    return std::ranges::count_if(Grid().Entries(), [](const auto& a_node) { return a_node->Entry != nullptr; });
  };
  EXPECT_EQ(count(), 15);
  ScrollView& list = *screen.Find("Normal/Crystals")->Get<ScrollView>();
  for (const float place : {0.7f, 0.2f, 0.0f}) {
    list.SetPositionY(place);
    game.Settle();
    EXPECT_LE(count(), 18);
    EXPECT_GE(count(), 12);
  }
  EXPECT_LE(Grid().Owner().GetAllInChildren<CrystalInventoryEntry>(true).size(), 18u);
}

TEST_F(CrystalSortTest, DarkensCrystalsThatDoNotFitAtEachVisit) {
  const CrystalInstance* other = Own(1, {.faction = FACTION::ALIEN});
  Open();
  const auto isDark = [&] { return screen.IsShown(Cell(*other) + "/Dark"); };
  EXPECT_FALSE(isDark());
  ArsenalUI::Instance()->SwitchToTroopManagement();
  game.Settle();
  ArsenalUI::Instance()->SwitchToCrystalMangement(&military);  // as from the details of the unit
  game.Settle();
  EXPECT_TRUE(isDark());
}

TEST_F(CrystalSortTest, InspectionLeavesSecondRowUncoveredOnUprightDisplay) {
  std::vector<CrystalInstance*> crystals;
  for (int32_t i = 0; i < 6; ++i) crystals.push_back(Own(1));
  Display::SetSize(800, 1280);
  Open();
  Press(*crystals.front());
  Press(*crystals.back());  // fails if the cell is covered
}

TEST_F(CrystalSortTest, InspectionNeverCoversSelectedRow) {
  std::vector<CrystalInstance*> crystals;
  for (int32_t i = 0; i < 12; ++i) crystals.push_back(Own(1));
  Display::SetSize(1136, 640);
  Open();
  Press(*crystals[10]);
  Display::SetSize(800, 1280);
  game.Settle();
  Press(*crystals[11]);  // in the same row; fails if the cell is covered
  const auto height = [] { return Grid().Owner().Get<ScrollView>()->Content()->Height(); };
  const float before = height();
  Above<CrystalInspectionUI>().Press("Close");
  game.Settle();
  EXPECT_LT(height(), before);
}

TEST_F(CrystalSortTest, ChoicesReturnToTheirPlaceAfterRotations) {
  const CrystalInstance* crystal = Own(1);
  Display::SetSize(1136, 640);
  Open();
  const auto place = [&] { return screen.Find("Selling")->Rect()->Corners()[0].x; };
  const float before = place();
  Press(*crystal);
  Display::SetSize(800, 1280);
  game.Settle();
  Above<CrystalInspectionUI>().Press("Close");
  game.Settle();
  Display::SetSize(1136, 640);
  game.Settle();
  EXPECT_FLOAT_EQ(place(), before);
}

}  // namespace qorv
