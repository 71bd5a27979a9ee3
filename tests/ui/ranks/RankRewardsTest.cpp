#include <gtest/gtest.h>

#include "engine/screen/Display.h"
#include "engine/screen/ScrollView.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/PvPData.h"
#include "tests/support/TestScreens.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/ranks/RankRewardsRankEntry.h"
#include "ui/widgets/RowList.h"

namespace qorv {
namespace {

struct RankRewardsTest : testing::Test {
  TestGame game{"Trained"};
  // Returns the visible row of a rank or level, or null.
  static RankRewardsRankEntry* Row(const TestScreen& a_screen, int32_t a_level) {
    for (auto* row : a_screen.Top()->GetAllInChildren<RankRewardsRankEntry>()) {
      if (row->BandLevel() == a_level) return row;
    }
    return nullptr;
  }
};

TEST_F(RankRewardsTest, StartsAtOwnRankAndRemembersView) {
  game.Player().PvP->SetCurrentBandID(2);
  UnitManager::Get().Manifest->BandRewardDictionary[2] = {UnitManager::Get().Manifest->UnitTemplates[0]};
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  ASSERT_TRUE(Row(screen, 2));
  const TestScreen row(Row(screen, 2));
  EXPECT_TRUE(row.IsShown("Rank/Pips"));  // only the player's own rank shows victory points
  EXPECT_FALSE(TestScreen(Row(screen, 1)).IsShown("Rank/Pips"));
  EXPECT_TRUE(row.IsShown("Units"));
  EXPECT_FALSE(TestScreen(Row(screen, 1)).IsShown("Switch"));  // rank 1 unlocks no units
  row.Press("Switch");
  game.Settle();
  EXPECT_TRUE(row.IsShown("Safes"));

  screen.Press("Tabs/Town");
  game.Settle();
  ASSERT_TRUE(Row(screen, 1));
  EXPECT_EQ(TestScreen(Row(screen, 1)).Text("Town/Level"), "1");
  screen.Press("Tabs/Ranks");
  game.Settle();
  EXPECT_TRUE(TestScreen(Row(screen, 2)).IsShown("Safes"));
  EXPECT_TRUE(TestScreen(Row(screen, 1)).IsShown("Safes"));
}

TEST_F(RankRewardsTest, CentersOwnRank) {
  game.Player().PvP->SetCurrentBandID(5);
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  ASSERT_TRUE(Row(screen, 5));
  const auto middle = [](const SceneObject& a_object) {
    const auto corners = a_object.Rect()->Corners();
    return (corners[0].y + corners[2].y) / 2;
  };
  EXPECT_NEAR(middle(Row(screen, 5)->Owner()), middle(screen.Get<RowList>()->Owner()), 1);
}

TEST_F(RankRewardsTest, KeepsOwnRankVisibleAfterRotation) {
  game.Player().PvP->SetCurrentBandID(3);
  Display::SetSize(800, 1280);
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  Display::SetSize(1136, 640);
  game.Settle();
  ASSERT_TRUE(Row(screen, 3));
  const auto row = Row(screen, 3)->Owner().Rect()->Corners();
  const auto view = screen.Get<ScrollView>()->View().Corners();
  EXPECT_GE(row[0].y, view[0].y - 0.01f);
  EXPECT_LE(row[2].y, view[2].y + 0.01f);
}

TEST_F(RankRewardsTest, UsesHeightOfUprightDisplay) {
  Display::SetSize(1080, 2640);
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  const auto* list = screen.Get<ScrollView>();
  EXPECT_GT(list->View().Height(), 0.9f * list->Content()->Height()) << "nearly all ranks are visible";
  const float height = list->View().Height();
  RankRewardsDetailsUI::Instance()->SwitchTabs(RankRewardsDetailsUI::TabType::Meteor, false);
  game.Settle();
  EXPECT_LT(list->View().Height(), height / 2) << "three rows";
}

TEST_F(RankRewardsTest, CreatesOneRowPerRankLevelAndMeteor) {
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  auto* list = screen.Get<RowList>();
  EXPECT_EQ(list->Count(), 10);
  screen.Press("Tabs/Town");
  EXPECT_EQ(list->Count(), TownDataManager::Get().MaxTownLevel());
  RankRewardsDetailsUI::Instance()->SwitchTabs(RankRewardsDetailsUI::TabType::Meteor, false);
  EXPECT_EQ(list->Count(), 3);
  game.Settle();
  EXPECT_EQ(TestScreen(Row(screen, 3)).Text("Meteor/Name"), "Epic meteor");

  screen.Press("Tabs/Ranks");
  game.Settle();
  list->ScrollTo(9);
  game.Settle();
  EXPECT_FALSE(Row(screen, 1));
  ASSERT_TRUE(Row(screen, 10));
  EXPECT_TRUE(TestScreen(Row(screen, 10)).IsShown("Safes"));
}

TEST_F(RankRewardsTest, ClampsRankToValidRange) {
  const TestScreen screen = game.Open("RankRewardsDetailsUI");
  auto* rewards = RankRewardsDetailsUI::Instance();
  ASSERT_TRUE(rewards);
  rewards->SetBand(12);
  EXPECT_EQ(rewards->Band(), 10);
  rewards->SetBand(0);
  EXPECT_EQ(rewards->Band(), 1);
  game.Settle();
  screen.Press("Close");
  game.Settle();
  EXPECT_FALSE(RankRewardsDetailsUI::Instance());
}

}  // namespace
}  // namespace qorv
