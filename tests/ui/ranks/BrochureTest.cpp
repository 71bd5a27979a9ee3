// Before an attack on another player. The locksmith lends its free slots, and gets them back.
#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/PvPData.h"
#include "support/TestScreens.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/ranks/ConfirmPvPBrochureUI.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {

TEST(PvPBrochureTest, TellsHowThePlayerStandsAndGivesTheSlotsBack) {
  TestGame game("New");
  const TestScreen hud = game.Open("TownHUDUI");
  game.Settle();
  auto* locksmith = hud.Get<LocksmithPanel>();
  ASSERT_TRUE(locksmith);
  std::vector<SceneObject*> places;
  for (const Ref<SafeSlot>& slot : locksmith->SafeSlots()) places.push_back(slot->Owner().Parent());
  ASSERT_FALSE(places.empty());
  game.Player().PvP->SetLossStreak(2);
  game.Player().PvP->Shared->ELO = 1250;
  game.Player().PvP->SetCurrentBandID(3);

  const TestScreen brochure = game.Open("ConfirmPvPBrochureUI");
  game.Settle();
  EXPECT_EQ(brochure.Text("Rating"), "4250");
  EXPECT_EQ(brochure.Text("Streak"), "2 lost in a row. Now it's your turn!");
  EXPECT_TRUE(brochure.IsShown("Rank/RankIconLarge(Clone)"));
  size_t lent = 0;
  for (const Ref<SafeSlot>& slot : locksmith->SafeSlots()) {
    const bool isLent = slot->Owner().Parent()->Name() == "Slots";
    EXPECT_EQ(isLent, slot->SafeData() == nullptr);
    lent += isLent;
  }
  EXPECT_GT(lent, 0U);

  game.PressBack();
  game.Settle();
  EXPECT_FALSE(brochure.IsOpen());
  for (size_t i = 0; i < places.size(); ++i) {
    EXPECT_EQ(locksmith->SafeSlots()[i]->Owner().Parent(), places[i]) << i;
  }
}

}  // namespace qorv
