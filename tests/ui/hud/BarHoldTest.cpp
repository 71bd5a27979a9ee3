// Tests of BarHold.
#include "ui/hud/BarHold.h"

#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/ResourceShower.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"

namespace qorv {
namespace {

using RTYPE = Enums::RTYPE;

class BarHoldTest : public TestHomeScreen {
 protected:
  // Changes the balance and updates the bars, as the town does in the next frame.
  void Gain(RTYPE a_type, int32_t a_amount) {
    game.Player().Info->IncrementResource(a_type, a_amount);
    resources().UpdateSAFEIndicators(false, true);
  }
  // Returns by how much the bar is below the balance after all animations have ended.
  int32_t Missing(RTYPE a_type = RTYPE::GOLD) {
    TestClock::Frames(40, 0.1f);
    return game.Player().Info->GetResourceBalance(a_type) - resources().GetResourceBar(a_type)->CurrentTextValue();
  }
};

TEST_F(BarHoldTest, CountsWhenTheLastHolderIsReleased) {
  BarHold first(RTYPE::NONE), second(RTYPE::GOLD);
  Gain(RTYPE::GOLD, 50);
  Gain(RTYPE::DUST, 7);
  EXPECT_EQ(Missing(), 50);
  first = {};
  EXPECT_EQ(Missing(), 50);
  EXPECT_EQ(Missing(RTYPE::DUST), 0);
  second = {};
  EXPECT_EQ(Missing(), 0);
}

TEST_F(BarHoldTest, ShowersDoNotRevealOtherHeldGains) {
  BarHold safe(RTYPE::GOLD);
  Gain(RTYPE::GOLD, 50);
  Gain(RTYPE::GOLD, 20);
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 20);
  EXPECT_EQ(Missing(), 50);
  safe = {};
  EXPECT_EQ(Missing(), 0);
}

TEST_F(BarHoldTest, EarlierPaymentsContinueToCountDown) {
  Gain(RTYPE::GOLD, -50);
  const BarHold safe(RTYPE::NONE);
  EXPECT_EQ(Missing(), 0);
}

TEST_F(BarHoldTest, ShowsPaymentsWhileTheBarIsHeld) {
  const BarHold safe(RTYPE::GOLD);
  Gain(RTYPE::GOLD, 50);
  game.Player().Info->DecrementResource(RTYPE::GOLD, 80);
  resources().UpdateSAFEIndicators(false, true);
  EXPECT_EQ(Missing(), 0);
}

TEST_F(BarHoldTest, DestroyedHoldersReleaseTheBar) {
  Gain(RTYPE::GOLD, 50);
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 50);
  TestClock::Frames(2, 0.1f);
  const Ref<ResourceShower> shower(game.Canvas().Owner().GetInChildren<ResourceShower>());
  ASSERT_TRUE(shower);
  DestroyNow(&shower->Owner());
  EXPECT_EQ(Missing(), 0);

  SafeOpenUI::OpenSafePreview(SafePrefabType::STEEL);
  Gain(RTYPE::GOLD, 50);
  EXPECT_EQ(Missing(), 50);
  SafeOpenUI::CloseSafeOpen();
  EXPECT_EQ(Missing(), 0);
}

TEST_F(BarHoldTest, ReloadingThePlayerReleasesAllBars) {
  const BarHold old(RTYPE::NONE);
  Gain(RTYPE::GOLD, 50);
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 50);
  resources().ResetAfterResync();
  resources().UpdateSAFEIndicators(false, false);
  EXPECT_EQ(gold().CurrentTextValue(), game.Player().Info->GetResourceBalance(RTYPE::GOLD));
  BarHold next(RTYPE::GOLD);
  Gain(RTYPE::GOLD, 30);
  EXPECT_EQ(Missing(), 30);  // although the old shower has ended
  next = {};
  EXPECT_EQ(Missing(), 0);  // although the old holder still exists
}

}  // namespace
}  // namespace qorv
