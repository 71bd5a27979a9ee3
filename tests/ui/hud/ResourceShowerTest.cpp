// Tests of ResourceShower and of the bars to which the icons fly.
#include "ui/hud/ResourceShower.h"

#include "engine/screen/Effects.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {
namespace {

using RTYPE = Enums::RTYPE;

class ResourceShowerTest : public TestHomeScreen {
 protected:
  // Runs until all showers have ended. Returns the values that the gold bar has displayed.
  std::vector<int32_t> WatchGold() {
    std::vector<int32_t> seen{gold().CurrentTextValue()};
    for (int frame = 0; frame < 600 && bar().HasActiveResourceShowers(); ++frame) {
      TestClock::Frames(1, 1 / 60.0f);
      if (gold().CurrentTextValue() != seen.back()) seen.push_back(gold().CurrentTextValue());
    }
    return seen;
  }
  int32_t Balance() const { return game.Player().Info->GetResourceBalance(RTYPE::GOLD); }
  bool IsLifted() { return !gold().OverlayCanvasGroup()->Owner().IsInside(&gold().Owner()); }
  ResourceShower* NewShower() {
    SceneObject* object = SceneObject::New("Shower", &game.Canvas().Owner());
    object->MakeRect();
    SceneObject::New("Icon", object)->MakeRect();
    return object->Add<ResourceShower>();
  }
};

TEST_F(ResourceShowerTest, ArrivingIconsIncreaseTheBar) {
  const int32_t balance = Balance();
  const auto settings = New<ResourceShowerSettings>();
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 1000, -1, settings.Get());
  EXPECT_EQ(gold().CurrentTextValue(), balance - 1000);
  EXPECT_TRUE(IsLifted());
  const std::vector<int32_t> seen = WatchGold();
  ASSERT_EQ(seen.size(), 20u);  // start value, 18 of the 20 icons, and the rest at the end
  for (size_t i = 0; i < 19; ++i) EXPECT_EQ(seen[i], balance - 1000 + 50 * static_cast<int32_t>(i));
  EXPECT_EQ(seen.back(), balance);
  gold().UpdateDisplay(7, false);  // not held any more
  EXPECT_EQ(gold().CurrentTextValue(), 7);
  TestClock::Frames(20);
  EXPECT_FALSE(IsLifted());
}

TEST_F(ResourceShowerTest, HidesTheBarWhenAFightStarts) {
  const auto settings = New<ResourceShowerSettings>();
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 100, -1, settings.Get());
  bar().HideForCombat(true);
  EXPECT_TRUE(gold().Owner().Shown());
  WatchGold();
  TestClock::Frames(20);
  EXPECT_FALSE(gold().Owner().Shown());
}

TEST_F(ResourceShowerTest, EndsWhenTownIsLeft) {
  for (const bool isFight : {true, false}) {
    bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 100);
    TestClock::Frames(2);
    EXPECT_EQ(gold().CurrentTextValue(), Balance() - 100);
    isFight ? bar().HideForCombat(true) : LoadingScreen::Show();
    EXPECT_EQ(gold().CurrentTextValue(), Balance());
    TestClock::Frames(1);
    // When a fight starts, visible icons may arrive. A loading screen would be below them.
    EXPECT_EQ(game.Canvas().Owner().GetInChildren<ResourceShower>() != nullptr, isFight);
    TestClock::Frames(20);
  }
}

TEST_F(ResourceShowerTest, SecondGainCancelsTheFirstShower) {
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 100);
  TestClock::Frames(2);
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 10);
  EXPECT_EQ(gold().CurrentTextValue(), Balance() - 10);
  const std::vector<int32_t> seen = WatchGold();
  EXPECT_EQ(seen.back(), Balance());
  EXPECT_EQ(seen.size(), 10u);
}

TEST_F(ResourceShowerTest, NeverShowsMoreThanTheBalance) {
  bar().GenerateResourceShower(Vector3(), RTYPE::GOLD, 100);
  TestClock::Frames(2);
  game.Player().Info->DecrementResource(RTYPE::GOLD, 150);
  gold().UpdateToBeCurrent(false);
  EXPECT_EQ(std::ranges::max(WatchGold()), Balance());
}

TEST_F(ResourceShowerTest, StartsShowersForMissingResources) {
  bar().TownNameplate()->SetLevelNumber();
  gold().UpdateDisplay(Balance() - 40, false);
  bar().GenerateResourceShowerForMissingResources(Vector3());
  EXPECT_TRUE(bar().HasActiveResourceShowers());
  EXPECT_EQ(WatchGold().back(), Balance());
  gold().UpdateDisplay(Balance() + 40, false);
  gold().LockChanges(true);
  bar().GenerateResourceShowerForMissingResources(Vector3());
  EXPECT_FALSE(bar().HasActiveResourceShowers());
  TestClock::Frames(20);
  EXPECT_EQ(gold().CurrentTextValue(), Balance());
}

TEST_F(ResourceShowerTest, ShowersOfOtherObjectsCallTheirCallbacks) {
  int arrived = 0, last = 0, complete = 0;
  const auto count = [](int& a_count) { return [&a_count] { ++a_count; }; };
  gold().LockChanges(true);
  NewShower()->Init(top.Top(), 3, nullptr, Ref<Sprite>(), count(complete), count(arrived), count(last));
  TestClock::Frames(20);
  EXPECT_EQ(arrived, 3);
  EXPECT_EQ(last, 1);
  EXPECT_EQ(complete, 1);
  gold().UpdateDisplay(1, false);
  EXPECT_NE(gold().CurrentTextValue(), 1);  // this shower has no gold, so the bar remains locked

  const Ref<ResourceShower> empty(NewShower());
  empty->Init(top.Top(), 0, nullptr, Ref<Sprite>(), count(complete), count(arrived), count(last));
  EXPECT_EQ(complete, 2);
  TestClock::Frames(1);
  EXPECT_FALSE(empty);

  NewShower()->Init(top.Top(), 3, nullptr, Ref<Sprite>(), count(complete), count(arrived), count(last));
  LoadingScreen::Show();  // removes the icons before they arrive
  EXPECT_EQ(arrived, 3);
  EXPECT_EQ(last, 2);
  EXPECT_EQ(complete, 3);
}

TEST_F(ResourceShowerTest, TokensFlyToTheArsenalButton) {
  gold().LockChanges(true);
  bar().GenerateResourceShower(Vector3(), RTYPE::NONE, 3, -1, nullptr, nullptr, false, Enums::RARITY::EPIC);
  EXPECT_TRUE(bar().HasActiveResourceShowers());
  TestClock::Frames(30);
  EXPECT_FALSE(bar().HasActiveResourceShowers());
  bar().GenerateResourceShower(Vector3(), RTYPE::NONE, 3);
  EXPECT_FALSE(bar().HasActiveResourceShowers());
}

}  // namespace
}  // namespace qorv
