#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/RegionData.h"
#include "simulation/world/WorldMapManager.h"
#include "tests/support/TestScreens.h"
#include "ui/safes/MeteorResetPopup.h"
#include "ui/safes/SafeDetailsUI.h"

namespace qorv {
namespace {

using BreakpointState = RewardProgressBarInstance::BreakpointState;

// Shows a safe with 10 tokens, of which 2 are epic, and 5 more from a table of epic units.
struct SafeDetailsTest : testing::Test {
  TestGame game{"Trained"};
  const TestScreen screen = game.Open("SafeDetailsUI");
  SafeDetailsUI& details = *screen.Get<SafeDetailsUI>();

  SafeDetailsTest() {
    constexpr int32_t c_epicUnits = 8004;
    const auto entry = New<SafeTemplate::LootEntry>();
    entry->m_lootTableID = c_epicUnits;
    entry->m_overrideAmount = 5;
    SafeTemplate safe;
    safe.LootTableIDs.push_back(entry);
    LootAmountsTemplate amounts;
    amounts.m_totalTokens = 10;
    amounts.m_epicTokens = 2;
    details.SetupInfoPanel(safe, amounts, true);
  }
};

TEST_F(SafeDetailsTest, AddsTokensOfLootTables) {
  EXPECT_EQ(screen.Text("Lines/Tokens/Text"), "15");
  EXPECT_EQ(screen.Text("Chips/Epic/Text"), "5");
  EXPECT_FALSE(screen.IsShown("Chips/Rare"));
  EXPECT_FALSE(screen.IsShown("Chips/Legendary"));
  EXPECT_FALSE(screen.IsShown("Lines/Gold"));
}

TEST_F(SafeDetailsTest, UsesSingularForOneToken) {
  EXPECT_EQ(screen.Text("Tokens/Caption"), "tokens");
  LootAmountsTemplate amounts;
  amounts.m_totalTokens = 1;
  SafeTemplate safe;
  details.SetupInfoPanel(safe, amounts, true);
  EXPECT_EQ(screen.Text("Tokens/Caption"), "token");
}

TEST_F(SafeDetailsTest, CollectsCompletedRewardOnce) {
  int collected = 0;
  details.SetCollectButtonCallbackAction([&] { ++collected; });
  details.SetCollectButtonState(BreakpointState::NotComplete);
  EXPECT_FALSE(screen.IsShown("Foot/Collect"));
  details.SetCollectButtonState(BreakpointState::Complete);
  game.Settle();
  screen.Press("Foot/Collect");
  game.Settle();
  EXPECT_EQ(collected, 1);
  EXPECT_FALSE(screen.IsOpen());
}

TEST(MeteorReset, ShowsArtifactsOfEachDay) {
  TestGame game("Trained");
  const TestScreen screen = game.Open("MeteorResetPopup");
  screen.Get<MeteorResetPopup>()->Init();
  game.Settle();
  for (int kind = 1; kind <= 5; ++kind) {
    const std::string name = "/" + std::to_string(kind);
    EXPECT_EQ(screen.IsShown("Mon" + name), kind == 1 || kind == 3) << kind;
    EXPECT_TRUE(screen.IsShown("Sun" + name)) << kind;
  }
  screen.Press("Close");
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
}

// While all meteors have fallen, a reset would change nothing. It replaces the meteors that the player has not fetched.
TEST(MeteorReset, OffersResetOnlyIfNewMeteorCanFall) {
  constexpr int32_t c_crater = 4, c_hollow = 8;
  TestGame game("Trained");
  PlayerData& player = game.Player();
  const auto meteors = New<PeriodicPOIControllerData>();
  meteors->m_activeGroups = {1, 2};
  player.Challenges->m_limitedTimePOIData->SetPeriodicPOIControllerState({{1, meteors}});
  player.MapData->LookupRegionByID(1)->SetIsUnlocked(true);
  const PeriodicPOIControllerTemplate& kind = *WorldMapManager::Get().GetPeriodicPOIController(1);
  for (const int32_t falling : {0, c_crater, c_hollow}) {
    if (falling != 0) meteors->SetPOIActive(falling, kind, player.MapData.Get());
    const TestScreen screen = game.Open("MeteorResetPopup");
    screen.Get<MeteorResetPopup>()->Init();
    game.Settle();
    EXPECT_EQ(screen.IsShown("Foot/Now"), falling != c_hollow) << falling;
    EXPECT_EQ(screen.IsShown("Body/OthersFirst"), falling == c_crater) << falling;
    EXPECT_EQ(screen.IsShown("Body/None"), falling == c_hollow) << falling;
    screen.Press("Close");
    game.Settle();
  }
}

}  // namespace
}  // namespace qorv
