// Tests a level-up, from the button on the nameplate to the safe with the rewards.
#include "client/input/InputManager.h"
#include "net/Account.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/safes/SafeOpenUI.h"
#include "ui/town/LevelGains.h"
#include "ui/town/TownLevelUpDetailsUI.h"

namespace qorv {
namespace {

class TownLevelUpTest : public TestHomeScreen {
 protected:
  Experience& XP() const { return *game.Player().Town->XP; }
  TownNameAndLevel& Plate() const { return *bar().TownNameplate(); }
  // Subscribes the top bar twice, as in the game.
  void Begin(int32_t a_level) {
    game.Player().Town->XP = New<Experience>(a_level);
    bar().InitIndicators(false);
    XP().Changed.Add(&bar(), &WorldRegionTownNameHUDUI::UpdateXPAndLevel);
    XP().Changed.Add(nullptr, [this](Experience& a_sender, const Experience::ChangedEventArgs& a_args) {
      bar().UpdateXPAndLevel(a_sender, a_args);
    });
  }
  void GainUpTo(int32_t a_points) { XP().AddTownXpPoints(a_points - XP().Points(), 0); }
  // Raises the level and waits until the summary closes without a response from the server.
  void LevelUpWithoutResponse() {
    top.Press("Town/LevelUp");
    TestClock::Frames(40);
    TestScreen(Plate().LevelupSummary().Get()).Press("Continue");
    TestClock::Frames(200);
    ASSERT_FALSE(Plate().LevelupSummary());
  }
  int CountSummaries() const {
    return static_cast<int>(game.Canvas().Owner().GetAllInChildren<TownLevelUpDetailsUI>().size());
  }
};

TEST_F(TownLevelUpTest, ButtonOpensOneSummary) {
  Begin(3);
  GainUpTo(Experience::RequiredPoints(4) - 1);
  EXPECT_FALSE(top.IsShown("Town/Shine"));
  GainUpTo(Experience::RequiredPoints(4));
  TestClock::Frames(8);
  EXPECT_TRUE(top.IsShown("Town/Shine"));

  top.Press("Town/LevelUp");
  Plate().OnLevelUpButtonClicked();  // a second tap
  EXPECT_EQ(XP().Level(), 4);
  EXPECT_EQ(top.Text("Town/Star/Level"), "3");
  EXPECT_EQ(CountSummaries(), 0);
  TestClock::Frames(40);
  EXPECT_EQ(top.Text("Town/Star/Level"), "4");
  ASSERT_EQ(CountSummaries(), 1);
  const TestScreen summary(Plate().LevelupSummary().Get());
  EXPECT_EQ(summary.Text("Star/Level"), "4");
  EXPECT_FALSE(Plate().TownLevelUpShowing());

  summary.Press("Continue");
  EXPECT_FALSE(summary.IsShown("Continue"));
  bool isButtonShown = false;  // whether the button of the town HUD was shown above the summary
  for (int i = 0; i < 40; ++i) {
    TestClock::Frames(1);
    isButtonShown |= !town.IsShown("Battle/Lifted");
  }
  EXPECT_TRUE(isButtonShown);
  EXPECT_TRUE(town.IsShown("Battle/Lifted"));
  EXPECT_FALSE(SafeOpenUI::IsOpen());  // the server has not responded yet
  EXPECT_EQ(CountSummaries(), 1);
  Plate().SetLevelupRewards(New<LootTableRewards>());
  SafeOpenUI::OnFadeInOutPeak.Raise(true);
  TestClock::Frames(2);
  EXPECT_EQ(CountSummaries(), 0);
  EXPECT_FALSE(Plate().LevelupSummary());
}

TEST_F(TownLevelUpTest, MissingSafeDoesNotAffectNextLevel) {
  Begin(3);
  GainUpTo(Experience::RequiredPoints(5));
  TestClock::Frames(8);
  top.Press("Town/LevelUp");
  TestClock::Frames(40);
  ASSERT_TRUE(Plate().LevelupSummary());
  game.Input().BackButtonPressed(false);  // acts like the continue button
  game.Input().BackButtonPressed(false);  // must not open another dialog
  EXPECT_TRUE(dynamic_cast<TownLevelUpDetailsUI*>(game.Input().UIWithFocus().Get()));
  TestClock::Frames(200);
  ASSERT_FALSE(Plate().LevelupSummary());
  bar().RefreshUIOnReload(false);  // the connection was lost
  Plate().OnLevelUpButtonClicked();
  Plate().SetLevelupRewards(New<LootTableRewards>());
  TestClock::Frames(2);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
}

TEST_F(TownLevelUpTest, SkipsAnimationWhileNameplateIsHidden) {
  Begin(2);
  bar().ShowTownName(false, true);
  GainUpTo(Experience::RequiredPoints(3));
  XP().LevelUp();
  TestClock::Frames(8);
  EXPECT_EQ(CountSummaries(), 1);
  bar().ShowTownName(true, true);
  TestClock::Frames(40);
  EXPECT_EQ(top.Text("Town/Star/Level"), "3");
  EXPECT_EQ(CountSummaries(), 1);  // not shown again
}

// For example by a meteor, or by a change of account.
TEST_F(TownLevelUpTest, InterruptedLevelUpUnblocksTaps) {
  const auto isBlocked = [] { return UIManager::Get().IsOpen(GameSettings::Screens().ClickBlockerUITID()); };
  for (const bool isAccountLeft : {false, true}) {
    Begin(3);
    GainUpTo(Experience::RequiredPoints(4));
    TestClock::Frames(8);
    top.Press("Town/LevelUp");
    TestClock::Frames(8);
    EXPECT_TRUE(isBlocked());
    isAccountLeft ? Account::OnChanging.Raise() : bar().ShowTownName(false, true);
    bar().ShowTownName(true, true);
    TestClock::Frames(2);
    EXPECT_FALSE(isBlocked());
    EXPECT_FALSE(Plate().TownLevelUpShowing());
    EXPECT_EQ(CountSummaries(), isAccountLeft ? 0 : 1);
    if (Plate().LevelupSummary()) Plate().LevelupSummary()->CloseUI();
    TestClock::Frames(2);
  }
}

TEST_F(TownLevelUpTest, GoldOfCrateCountsWhenItCloses) {
  constexpr auto gold = Enums::RTYPE::GOLD;
  // By how much the bar is below the balance.
  const auto missing = [this] {
    TestClock::Frames(40, 0.1f);
    return game.Player().Info->GetResourceBalance(gold) - resources().GetResourceBar(gold)->CurrentTextValue();
  };
  for (const bool isInterrupted : {false, true}) {
    Begin(3);
    GainUpTo(Experience::RequiredPoints(4));
    TestClock::Frames(8);
    top.Press("Town/LevelUp");
    game.Player().Info->IncrementResource(gold, 50);
    Plate().SetLevelupRewards(New<LootTableRewards>());
    resources().UpdateSAFEIndicators(false, true);
    EXPECT_EQ(missing(), 50);
    if (isInterrupted) {
      Account::OnChanging.Raise();
    } else {
      TestScreen(Plate().LevelupSummary().Get()).Press("Continue");
      EXPECT_EQ(missing(), 50);
      ASSERT_TRUE(SafeOpenUI::IsOpen());
      SafeOpenUI::OnFadeInOutPeak.Raise(true);  // closes the summary
      SafeOpenUI::CloseSafeOpen();
    }
    EXPECT_EQ(missing(), 0);
  }
}

TEST_F(TownLevelUpTest, DoesNotOpenCrateOfInterruptedLevelUp) {
  Begin(3);
  GainUpTo(Experience::RequiredPoints(5));
  TestClock::Frames(8);
  top.Press("Town/LevelUp");
  TestClock::Frames(40);
  Plate().SetLevelupRewards(New<LootTableRewards>());
  Account::OnChanging.Raise();
  TestClock::Frames(8);
  ASSERT_EQ(CountSummaries(), 0);

  Plate().OnLevelUpButtonClicked();
  TestClock::Frames(40);
  TestScreen(Plate().LevelupSummary().Get()).Press("Continue");
  TestClock::Frames(40);
  EXPECT_FALSE(SafeOpenUI::IsOpen());  // the server has not responded yet
}

TEST_F(TownLevelUpTest, OpensLateCrateWhenTownIsFree) {
  Begin(3);
  GainUpTo(Experience::RequiredPoints(4));
  TestClock::Frames(8);
  LevelUpWithoutResponse();
  const TestScreen window = game.Open("OptionsView");
  Plate().SetLevelupRewards(New<LootTableRewards>());
  TestClock::Frames(2);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  game.Game().Combat->SetStage(CombatManager::Stage::PreCombat);  // a test of the defences
  DestroyNow(window.Top());
  TestClock::Frames(2);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  game.Game().Combat->SetStage(CombatManager::Stage::OutOfCombat);
  TestClock::Frames(2);
  EXPECT_TRUE(SafeOpenUI::IsOpen());
}

TEST_F(TownLevelUpTest, OpensLateCrateAfterCrateOfNextLevel) {
  Begin(3);
  GainUpTo(Experience::RequiredPoints(5));
  TestClock::Frames(8);
  LevelUpWithoutResponse();
  top.Press("Town/LevelUp");
  Plate().SetLevelupRewards(New<LootTableRewards>());  // for the first level
  TestClock::Frames(40);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  TestScreen(Plate().LevelupSummary().Get()).Press("Continue");
  TestClock::Frames(40);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
  Plate().SetLevelupRewards(New<LootTableRewards>());
  for (int crate = 0; crate < 2; ++crate) {
    TestClock::Frames(2);
    EXPECT_TRUE(SafeOpenUI::IsOpen()) << crate;
    SafeOpenUI::OnFadeInOutPeak.Raise(true);  // closes the summary
    SafeOpenUI::CloseSafeOpen();
  }
  TestClock::Frames(2);
  EXPECT_FALSE(SafeOpenUI::IsOpen());
}

TEST_F(TownLevelUpTest, DropsLateCrateWhenPlayerIsReloaded) {
  for (const bool isAccountLeft : {true, false}) {
    Begin(3);
    GainUpTo(Experience::RequiredPoints(4));
    TestClock::Frames(8);
    LevelUpWithoutResponse();
    const TestScreen window = game.Open("OptionsView");
    Plate().SetLevelupRewards(New<LootTableRewards>());
    isAccountLeft ? Account::OnChanging.Raise() : bar().RefreshUIOnReload(false);
    DestroyNow(window.Top());
    bar().ShowTownName(true, true);
    TestClock::Frames(8);
    EXPECT_FALSE(SafeOpenUI::IsOpen()) << isAccountLeft;
  }
}

TEST_F(TownLevelUpTest, ShowsExperienceAfterWindowCloses) {
  Begin(3);
  SceneObject* window = SceneObject::New("Window");
  window->Add<BlockWorldInteractionBehavior>();
  const std::string before = top.Text("Town/Experience/Caption");
  GainUpTo(Experience::RequiredPoints(4));
  EXPECT_EQ(top.Text("Town/Experience/Caption"), before);  // the experience may still be animated
  DestroyNow(window);
  TestClock::Frames(8);
  EXPECT_NE(top.Text("Town/Experience/Caption"), before);
  EXPECT_TRUE(top.IsShown("Town/Shine"));
}

// If the connection is lost before the server has saved a new level, the player is reloaded.
TEST_F(TownLevelUpTest, ShowsBarOfPreviousLevelAfterReload) {
  Begin(4);
  const std::string before = top.Text("Town/Experience/Caption");
  game.Player().Town->XP = New<Experience>(3);
  XP().SetPoints(Experience::RequiredPoints(4));
  Plate().SetPlayerLevelNumber();
  EXPECT_NE(top.Text("Town/Experience/Caption"), before);
}

TEST_F(TownLevelUpTest, MissingExperienceFliesWithItsAmount) {
  Begin(3);
  SceneObject* window = SceneObject::New("Window");
  window->Add<BlockWorldInteractionBehavior>();
  XP().AddTownXpPoints(7, 0);
  bar().GenerateResourceShowerForMissingResources(Vector3());
  DestroyNow(window);
  std::string seen;
  for (int i = 0; i < 60 && seen.empty(); ++i) {
    TestClock::Frames(1);
    seen = top.Text("Town/Gain");
  }
  EXPECT_EQ(seen, "+7");
}

TEST_F(TownLevelUpTest, AddsUpGainsOfSeveralLevels) {
  const LevelGains second = LevelGains::Between(1, 2), third = LevelGains::Between(2, 3);
  const LevelGains both = LevelGains::Between(1, 3);
  EXPECT_GT(both.wallPieces, 0);
  EXPECT_EQ(both.wallPieces, second.wallPieces + third.wallPieces);
  EXPECT_EQ(both.towerPoints, second.towerPoints + third.towerPoints);
  EXPECT_EQ(LevelGains::Between(2, 2).wallPieces, 0);
  EXPECT_EQ(LevelGains::Between(0, 1).buildingHealth, 0);
  for (int32_t level = 2; level <= 9; ++level) {
    EXPECT_EQ(LevelGains::Between(level - 1, level).buildingHealth, 10) << "level " << level;
  }
}

}  // namespace
}  // namespace qorv
