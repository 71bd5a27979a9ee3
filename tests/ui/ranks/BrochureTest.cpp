// Tests ConfirmPvPBrochureUI.
#include <gtest/gtest.h>

#include "driver/screens/ScreenEvents.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "tests/support/TestScreens.h"
#include "ui/events/SegmentedLeaderboardParticipantEntry.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/ranks/ConfirmPvPBrochureUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

static bool Glows(const SafeSlot& a_slot) {
  return TestScreen(&a_slot).IsShown("Glow");
}

TEST(PvPBrochureTest, ShowsRankAndReturnsSlotsOnClose) {
  TestGame game("Trained");
  for (int i = 0; i < 2; ++i) game.Player().Info->Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(22), 1));
  const TestScreen hud = game.Open("TownHUDUI");
  game.Settle();
  auto* locksmith = hud.Get<LocksmithPanel>();
  ASSERT_TRUE(locksmith);
  std::vector<SceneObject*> places;
  for (const Ref<SafeSlot>& slot : locksmith->SafeSlots()) places.push_back(slot->Owner().Parent());
  ASSERT_EQ(places.size(), 4U);
  game.Player().PvP->SetLossStreak(2);
  game.Player().PvP->Shared->ELO = 1250;
  game.Player().PvP->SetCurrentBandID(3);
  game.Player().Town->TownName = "Home [2]";

  const TestScreen brochure = game.Open("ConfirmPvPBrochureUI");
  game.Settle();
  EXPECT_TRUE(brochure.Text("Left/Name").starts_with("Home [2]"));
  EXPECT_EQ(brochure.Text("Rating"), "4,250");
  EXPECT_EQ(brochure.Text("Streak"), "2 lost in a row. Now it's your turn!");
  EXPECT_EQ(brochure.Text("NoReturn"), "Whoever turns back at the gate has lost.");
  EXPECT_TRUE(brochure.IsShown("Rank/RankIconLarge(Clone)"));
  for (const Ref<SafeSlot>& slot : locksmith->SafeSlots()) {
    const bool isLent = slot->Owner().Parent()->Name() == "Slots";
    EXPECT_EQ(isLent, slot->SafeData() == nullptr);
    EXPECT_EQ(Glows(*slot), isLent);
  }
  EXPECT_FALSE(brochure.IsShown("Event"));

  game.PressBack();
  game.Settle();
  EXPECT_FALSE(brochure.IsOpen());
  for (size_t i = 0; i < places.size(); ++i) {
    EXPECT_EQ(locksmith->SafeSlots()[i]->Owner().Parent(), places[i]) << i;
    EXPECT_EQ(locksmith->SafeSlots()[i]->Owner().Rect()->Corners(), places[i]->Rect()->Corners()) << i;
    EXPECT_FALSE(Glows(*locksmith->SafeSlots()[i])) << i;
  }
}

// Of several current events, the one with a leaderboard is displayed.
TEST(PvPBrochureTest, ShowsEventWithLeaderboard) {
  constexpr int32_t c_harvest = 1, c_raid = 3;
  TestGame game("Trained");
  ScreenEvents::Start(game.Player(), c_harvest, 1);
  const Ref<QorvEventInstance> raid = ScreenEvents::Start(game.Player(), c_raid, 5);
  ScreenEvents::FillLeaderboard(*raid, 6, 5);
  const TestScreen brochure = game.Open("ConfirmPvPBrochureUI");
  game.Settle();
  EXPECT_EQ(brochure.Text("Event/Title"), "The long raid");
  EXPECT_EQ(brochure.Text("Event/Time"), "5h");
  EXPECT_TRUE(brochure.IsShown("Event/Reward/Safe"));
  EXPECT_EQ(brochure.Top()->GetAllInChildren<SegmentedLeaderboardParticipantEntry>().size(), 5U);
  EXPECT_FALSE(brochure.IsShown("Event/Loading"));
  EXPECT_LT(brochure.Find("Event/Board")->Get<ScrollView>()->Position().y, 1) << "it does not show the player's row";
}

}  // namespace qorv
