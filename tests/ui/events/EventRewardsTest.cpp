// Tests how the rewards of live events are shown.
#include <gtest/gtest.h>

#include "engine/screen/Effects.h"
#include "engine/screen/Picture.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/events/EventBreakpointRewardEntry.h"
#include "ui/events/EventRewards.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeDetailsUI.h"

namespace qorv {
namespace {

using BreakpointState = RewardProgressBarInstance::BreakpointState;

struct RewardEntryTest : testing::Test {
  TestGame game{"Trained"};
  const TestScreen screen = game.Open("EventBreakpointRewardEntry");
  EventBreakpointRewardEntry& entry = *screen.Get<EventBreakpointRewardEntry>();

  static Ref<SafeTemplate> Safe(int32_t a_lootTable, int32_t a_tokens) {
    const auto safe = New<SafeTemplate>();
    const auto loot = New<SafeTemplate::LootEntry>();
    loot->m_lootTableID = a_lootTable;
    loot->m_overrideAmount = a_tokens;
    safe->LootTableIDs.push_back(loot);
    return safe;
  }
};

TEST_F(RewardEntryTest, ShowsGuaranteedAmounts) {
  constexpr int32_t c_gold60 = 41, c_chest = 22;
  entry.UpdateView(BreakpointState::NotComplete, SafeManager::Find(c_gold60));
  EXPECT_EQ(screen.Text("Reward/Amount"), "x60");
  entry.UpdateView(BreakpointState::NotComplete, SafeManager::Find(c_chest));
  EXPECT_EQ(screen.Text("Reward/Amount"), "");
  EXPECT_TRUE(screen.IsShown("Reward/Icon"));
  entry.UpdateView(BreakpointState::NotComplete, nullptr);
  EXPECT_EQ(screen.Text("Reward/Name"), "");
  EXPECT_FALSE(screen.IsShown("Reward/Icon"));
}

TEST_F(RewardEntryTest, ShowsTokenInsteadOfSafe) {
  constexpr int32_t c_fiveKites = 44;
  entry.UpdateView(BreakpointState::NotComplete, SafeManager::Find(c_fiveKites));
  EXPECT_EQ(screen.Text("Token/Amount"), "x5");
  EXPECT_EQ(screen.Text("Token/Name"), "Kite tokens");
}

TEST_F(RewardEntryTest, HidesTextsOfUncollectedTokenBlock) {
  constexpr int32_t c_epicOfAny = 52;
  const Ref<SafeTemplate> safe = Safe(c_epicOfAny, 3);
  entry.UpdateView(BreakpointState::Complete, safe, true, 0);
  EXPECT_FALSE(screen.IsShown("Token/Amount"));
  entry.SetCollected();
  EXPECT_EQ(screen.Text("Token/Amount"), "x3");
  EXPECT_EQ(screen.Text("Token/Name"), "Epic token");
  game.Settle();
  EXPECT_TRUE(screen.IsShown("Taken"));
}

TEST_F(RewardEntryTest, TapShowsPossibleContents) {
  constexpr int32_t c_chest = 22;
  entry.UpdateView(BreakpointState::NotComplete, SafeManager::Find(c_chest));
  game.Settle();
  screen.Press("");
  game.Settle();
  EXPECT_NE(game.Canvas().Owner().GetInChildren<SafeDetailsUI>(), nullptr);
}

TEST(EventRewardsTest, ShowsResourceBarUntilAllIconsArrive) {
  TestGame game("Trained");
  const TestScreen top = game.Open("WorldRegionTownNameHUDUI"), bars = game.Open("ResourceHUD");
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, 100)};
  EventRewards::Show(rewards, nullptr, {}, nullptr);
  while (WorldRegionTownNameHUDUI::Get().HasActiveResourceShowers()) TestClock::Frames(1, 1.0f / 60);
  const ResourceBarPanel& gold = *ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD);
  EXPECT_FALSE(gold.OverlayCanvasGroup()->Owner().IsInside(&gold.Owner()));  // still above other screens
}

// Tests an amount of 0, and a resource that has no bar.
TEST(EventRewardsTest, ResourceBarsIgnoreEmptyRewards) {
  TestGame game("Trained");
  const TestScreen top = game.Open("WorldRegionTownNameHUDUI"), bars = game.Open("ResourceHUD");
  for (const auto& [type, amount] : {std::pair(Enums::RTYPE::GOLD, 0), std::pair(Enums::RTYPE::FOOD, 5)}) {
    const auto rewards = New<LootTableRewards>();
    rewards->Rewards = {New<ResourceReward>(type, amount)};
    EventRewards::Show(rewards, nullptr, {}, nullptr);
    game.Player().Info->IncrementResource(Enums::RTYPE::GOLD, 10);
    ResourceHUD::Get().UpdateSAFEIndicators(false, false);
    EXPECT_EQ(ResourceHUD::Get().GetResourceBar(Enums::RTYPE::GOLD)->CurrentTextValue(),
              game.Player().Info->GetResourceBalance(Enums::RTYPE::GOLD));
  }
}

}  // namespace
}  // namespace qorv
