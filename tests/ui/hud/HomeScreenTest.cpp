// Tests of the top bar, the buttons and the resource bars around the town, connected as in the game.
#include <gtest/gtest.h>

#include "client/input/InputManager.h"
#include "client/town/TownClientManager.h"
#include "driver/screens/ScreenEvents.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Effects.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "net/ports/MessageBoxPort.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/events/QorvEventData.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tests/ui/missions/TestMissions.h"
#include "tutorial/TutorialManager.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/hud/OverlayResourceBars.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/hud/ResourceHUD.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/missions/AchievementsPanel.h"
#include "ui/missions/NewspaperUI.h"
#include "ui/widgets/CloseButton.h"
#include "ui/widgets/QorvProgressBar.h"

namespace qorv {
namespace {

using RTYPE = Enums::RTYPE;

class HomeScreenTest : public TestHomeScreen {
 protected:
  OverlayResourceBars* OpenScreen(bool a_overlay, bool a_hide) {
    SceneObject* object = SceneObject::New("Screen");
    object->SetActive(false);
    auto* wishes = object->Add<OverlayResourceBars>();
    wishes->Set(a_overlay, a_hide, false);
    object->SetActive(true);
    return wishes;
  }
  const ScreenRect& Raised(RTYPE a_type) const {
    return *resources().GetResourceBar(a_type)->OverlayCanvasGroup()->Owner().Rect();
  }
  static bool AreApart(const ScreenRect& a_first, const ScreenRect& a_second) {
    return a_first.Corners()[2].x < a_second.Corners()[0].x || a_second.Corners()[2].x < a_first.Corners()[0].x;
  }
};

TEST_F(HomeScreenTest, ShowsNameLevelAndResources) {
  const TownData& data = *game.Player().Town;
  bar().InitIndicators(false);
  bar().DisplayTownName("Mill Creek");
  EXPECT_EQ(top.Text("Town/Name"), "Mill Creek");
  EXPECT_EQ(top.Text("Town/Star/Level"), std::to_string(data.XP->Level()));
  EXPECT_EQ(gold().CurrentTextValue(), game.Player().Info->GetResourceBalance(RTYPE::GOLD));
  bar().DisplayTownName("");
  EXPECT_EQ(top.Text("Town/Name"), "New Town");
  bar().DisplayTownName("<size=400>X</size>");  // name of another player
  EXPECT_EQ(top.Text("Town/Name").find("<size"), std::string::npos);
}

TEST_F(HomeScreenTest, HidesTheHUDDuringABattle) {
  SceneObject& plate = bar().TownNameplate()->Owner();
  bar().HideForCombat(true);
  EXPECT_FALSE(plate.Shown());
  EXPECT_FALSE(town.IsShown("Menu/Shop"));
  EXPECT_FALSE(bars.IsShown("Gold/Lifted/Plate/Add"));
  bar().ShowTownName(true, true);  // ignored until the battle has ended
  EXPECT_FALSE(plate.Shown());
  bar().HideNotifications();

  bar().HideForCombat(false);
  EXPECT_TRUE(plate.Shown());
  EXPECT_TRUE(town.IsShown("Menu/Shop"));
  EXPECT_TRUE(bars.IsShown("Gold/Lifted/Plate/Add"));
}

// As in the summary of a new town level.
TEST_F(HomeScreenTest, KeepsSizeOfButtonAboveWindow) {
  Display::SetSize(1080, 2340);
  game.Settle();
  const SceneObject& attack = *town.Find("Battle/Lifted");
  const float size = attack.WorldScale().x;
  buttons().ShowBattleButtonAsPopup();
  buttons().PulseBattleButton();
  TestClock::Frames(30, 1 / 30.0f);
  EXPECT_FALSE(attack.IsInside(town.Top()));
  EXPECT_FLOAT_EQ(attack.WorldScale().x, size);
  buttons().HideBattleButtonAsPopup();
  game.Settle();
  EXPECT_TRUE(attack.IsInside(town.Top()));
  EXPECT_FLOAT_EQ(attack.WorldScale().x, size);
}

TEST_F(HomeScreenTest, ShowsButtonsAfterTheLastFullScreenViewCloses) {
  SceneObject::New("Towns")->Add<TownClientManager>();
  const auto open = [] { return Ref<SceneObject>(&SceneObject::New("View")->Add<FullScreenUI>()->Owner()); };
  const Ref<SceneObject> first = open();
  TestClock::Frames(10);
  EXPECT_FALSE(town.IsShown("Menu/Shop"));
  const Ref<SceneObject> second = open();
  TestClock::Frames(2);
  Destroy(first);
  TestClock::Frames(2);
  Destroy(second);  // before it has hidden anything itself
  TestClock::Frames(1);
  EXPECT_TRUE(town.IsShown("Menu/Shop"));
}

// A screen may cover the town while gains are still flying to these parts.
TEST_F(HomeScreenTest, HidingPulsingPartsRestoresTheirSize) {
  const SceneObject* const parts[] = {town.Find("Battle/Lifted"), bars.Find("Gold/Lifted/Plate/Icon"),
                                      top.Find("Town/Experience")};
  buttons().PulseBattleButton();
  gold().TriggerIconPulse(1);
  UIUtils::SetTrigger(bar().TownNameplate()->Get<Animator>(), "XPGain");
  TestClock::Frames(3, 0.03f);
  for (const SceneObject* part : parts) EXPECT_GT(part->LocalScale().x, 1.0f) << part->Name();
  for (const bool isShown : {false, true}) {
    for (const TestScreen& screen : {town, bars, top}) screen.Top()->SetActive(isShown);
    TestClock::Frames(2);
  }
  for (const SceneObject* part : parts) EXPECT_FLOAT_EQ(part->LocalScale().x, 1.0f) << part->Name();
}

TEST_F(HomeScreenTest, BarFollowsTheBalanceUnlessLocked) {
  gold().UpdateDisplay(100, false);
  gold().UpdateDisplay(40, true);
  TestClock::Frames(6, 0.1f);
  EXPECT_GT(gold().CurrentTextValue(), 40);
  EXPECT_LT(gold().CurrentTextValue(), 100);
  const int32_t counted = gold().CurrentTextValue();
  gold().LockChanges(true);
  gold().UpdateDisplay(7, false);
  TestClock::Frames(20, 0.1f);
  EXPECT_EQ(gold().CurrentTextValue(), counted);
  gold().TriggerIconPulse(5);  // arriving icons end the lock
  EXPECT_EQ(gold().CurrentTextValue(), counted + 5);
  gold().UpdateDisplay(40, true);
  TestClock::Frames(14, 0.1f);
  EXPECT_EQ(gold().CurrentTextValue(), 40);
}

TEST_F(HomeScreenTest, ShowsABadgeForCompletedAchievements) {
  using T = TestMissions;
  TestClock::Frames(1);
  T::Set(game, T::Group(13, "", {T::Mission(131, T::c_done)}), T::Group(1, "", {}));
  EXPECT_FALSE(town.IsShown("Missions/Earned"));
  AchievementsPanel::HasActions();  // called together with the other badges
  TestClock::Frames(3);
  EXPECT_TRUE(town.IsShown("Missions/Earned"));
}

TEST_F(HomeScreenTest, OpenMessageBoxKeepsTheFocusAfterReload) {
  MessageBoxPort::Box box;
  box.text = New<LocalizationText>("Screens", "SellCrystal");
  box.hasCloseButton = false;
  MessageBoxPort::Get().QorvOK(box);
  game.Settle();
  bar().ResetUIAfterResync();
  game.Settle();
  EXPECT_TRUE(game.Input().IsUIWithFocus());
}

TEST_F(HomeScreenTest, TopScreenDefinesTheVisibleBars) {
  OverlayResourceBars* hides = OpenScreen(false, true);
  EXPECT_FALSE(gold().Owner().Active());
  OverlayResourceBars* plain = OpenScreen(false, false);
  EXPECT_FALSE(gold().Owner().Active());  // hidden by the screen below
  OverlayResourceBars* lifts = OpenScreen(true, false);
  EXPECT_TRUE(gold().Owner().Active());
  EXPECT_FALSE(gold().OverlayCanvasGroup()->Owner().IsInside(&gold().Owner()));
  for (OverlayResourceBars* screen : {lifts, plain, hides}) DestroyNow(&screen->Owner());
  TestClock::Frames(2);
  EXPECT_TRUE(gold().Owner().Active());
  EXPECT_TRUE(gold().OverlayCanvasGroup()->Owner().IsInside(&gold().Owner()));
}

// The layout and the opening animation of a new screen move its close button after the screen was added.
TEST_F(HomeScreenTest, DustBarLeavesTheCloseButtonFree) {
  SceneObject* screen = SceneObject::New("Screen", &game.Canvas().Owner());
  screen->SetActive(false);
  SceneObject* button = SceneObject::New("Close", screen);
  button->MakeRect();
  button->Add<CloseButton>();
  screen->Add<OverlayResourceBars>()->Set(false, true, false, false, false, true);
  screen->SetActive(true);
  const ScreenRect& dust = Raised(RTYPE::DUST);
  for (const float seconds : {0.01f, 0.125f}) {
    button->SetPosition((dust.Corners()[0] + dust.Corners()[2]) * 0.5f);
    TestClock::Frames(3, seconds);
    EXPECT_TRUE(AreApart(dust, *button->Rect())) << seconds;
  }
}

// While the bar of a gain is raised, the player may receive another gain, or open the shop, which raises all bars.
TEST_F(HomeScreenTest, RaisedBarsDoNotCoverEachOther) {
  TestClock::Frames(2);
  const ScreenRect& gold = Raised(RTYPE::GOLD);
  const ScreenRect& gems = Raised(RTYPE::TP);
  const float place = gold.Corners()[0].x;
  const float placeOfGems = gems.Corners()[0].x;
  SceneObject* button = SceneObject::New("Close", &game.Canvas().Owner());
  button->MakeRect();
  button->Add<CloseButton>();
  button->SetPosition((gold.Corners()[0] + gold.Corners()[2]) * 0.5f);
  const ScreenRect& close = *button->Rect();

  resources().OverlayResourceForSecs(RTYPE::GOLD, true, true, 9, false);
  TestClock::Frames(5, 0.1f);
  EXPECT_TRUE(AreApart(gold, close));
  resources().OverlayResourceForSecs(RTYPE::TP, true, true, 9, false);
  TestClock::Frames(5, 0.1f);
  EXPECT_TRUE(AreApart(gold, close));
  EXPECT_TRUE(AreApart(gold, gems));

  const OverlayResourceBars* shop = OpenScreen(true, false);
  TestClock::Frames(5, 0.1f);
  EXPECT_FLOAT_EQ(gold.Corners()[0].x, place);
  EXPECT_TRUE(AreApart(gold, gems));
  DestroyNow(&shop->Owner());
  TestClock::Frames(5, 0.1f);
  EXPECT_TRUE(AreApart(gold, close));

  // On wide displays, the close buttons of narrow windows are to the left of the gold bar.
  button->SetPosition(resources().GetResourceBar(RTYPE::TP)->Owner().Position());
  DestroyNow(&OpenScreen(true, false)->Owner());
  EXPECT_TRUE(AreApart(gems, close));
  EXPECT_TRUE(AreApart(gold, close));

  TestClock::Frames(5, 0.1f);
  DestroyNow(button);
  TestClock::Frames(5, 0.1f);
  EXPECT_FLOAT_EQ(gems.Corners()[0].x, placeOfGems);
}

TEST_F(HomeScreenTest, ShowsResourceBarsAboveBoxesWithAPrice) {
  QorvPlatformMessageBox* box = QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Screens", "SellCrystal"));
  box->SetSellCurrency(25, nullptr);
  const Canvas* bars = gold().OverlayCanvasGroup()->Owner().GetInParents<Canvas>();
  EXPECT_TRUE(bars->Enabled());
  EXPECT_GT(bars->Order(), box->Owner().GetInParents<Canvas>()->Order());
  box->ForceCloseUI();
  game.Settle();
  EXPECT_FALSE(bars->Enabled());
}

TEST_F(HomeScreenTest, ShowsTheNamePlateAboveUnitDetails) {
  const Canvas& plate = *top.Find("Town")->Get<Canvas>();
  const TestScreen details = game.Open("UnitDetailsUI");
  EXPECT_TRUE(plate.OwnOrder());
  EXPECT_GT(plate.Order(), plate.Root().Order());
  EXPECT_LT(plate.Order(), Scenes::FindTag("Boxes")->Get<Canvas>()->Order());
  game.PressBack();
  game.Settle();
  TestClock::Frames(20);
  EXPECT_FALSE(plate.OwnOrder());
  EXPECT_TRUE(bar().TownNameplate()->Owner().Shown());
}

TEST_F(HomeScreenTest, ShowsNameplateAboveDetailsInEditor) {
  const FadeGroup& fade = *top.Top()->Get<FadeGroup>();
  TestClock::Frames(1);
  bar().SetForceEntireHUDHidden(true);
  game.Open("UnitDetailsUI");
  EXPECT_EQ(fade.Opacity(), 1);
  game.PressBack();
  game.Settle();
  EXPECT_EQ(fade.Opacity(), 0);
}

TEST_F(HomeScreenTest, ExperienceBarsAreFullAtTheHighestLevel) {
  bar().UpdateXPBar(Experience(Experience::MaxLevel()));
  for (const char* place : {"Town", "World/Level", "Region/Level"}) {
    const auto* experience = top.Find(std::string(place) + "/Experience")->Get<QorvProgressBar>();
    EXPECT_EQ(experience->fillAmount(), 1) << place;
  }
}

TEST_F(HomeScreenTest, BoxesAboveTheCombatSummaryKeepBarsHidden) {
  const TestScreen summary = game.Open("CombatSummaryUI");
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Server", "ServerErrorBody"));
  game.Settle();
  EXPECT_FALSE(gold().Owner().Active());
  TestGame::PressBack();
  game.Settle();
  EXPECT_FALSE(gold().Owner().Active());
  DestroyNow(summary.Top());
  EXPECT_TRUE(gold().Owner().Active());
}

TEST_F(HomeScreenTest, ShowsTheGoldBarAgainAfterALevelUp) {
  const auto isLifted = [&] { return !gold().OverlayCanvasGroup()->Owner().IsInside(&gold().Owner()); };
  const TestScreen details = game.Open("UnitDetailsUI");
  CitizenData* unit = game.Player().Town->GetCitizenDataByID(1);
  unit->SetTokenCount(1000);
  game.Player().Info->IncrementResource(RTYPE::GOLD, 10000);
  details.Get<UnitDetailsUI>()->DisplayCitizen(unit, false);
  game.Settle();
  EXPECT_TRUE(isLifted());
  details.Press("Upgrade/Button");
  game.Settle();
  EXPECT_FALSE(isLifted());
  game.PressBack();  // same effect as a tap
  game.Settle();
  EXPECT_TRUE(isLifted());
  game.PressBack();
  game.Settle();
  EXPECT_FALSE(isLifted());
}

TEST_F(HomeScreenTest, LocksOnlyTheGivenBars) {
  const auto takes = [&](RTYPE a_type) {
    ResourceBarPanel& panel = *resources().GetResourceBar(a_type);
    const int32_t wanted = panel.CurrentTextValue() + 1;
    panel.UpdateDisplay(wanted, false);
    return panel.CurrentTextValue() == wanted;
  };
  resources().LockResourceChanges(true, RTYPE::FOOD);
  EXPECT_TRUE(takes(RTYPE::GOLD) && takes(RTYPE::DUST) && takes(RTYPE::TP));
  resources().LockResourceChangesExcept(true, RTYPE::DUST);
  EXPECT_FALSE(takes(RTYPE::GOLD) || takes(RTYPE::TP));
  EXPECT_TRUE(takes(RTYPE::DUST));
  resources().LockResourceChanges(false, RTYPE::NONE);
  EXPECT_TRUE(takes(RTYPE::GOLD) && takes(RTYPE::TP));
  resources().LockResourceChanges(true, RTYPE::GOLD);
  resources().ResetAfterResync();
  EXPECT_TRUE(takes(RTYPE::GOLD));
}

TEST_F(HomeScreenTest, NewlyUnlockedBarShowsTheCurrentBalance) {
  PlayerData& player = game.Player();
  const ResourceBarPanel& dust = *resources().GetResourceBar(RTYPE::DUST);
  player.Challenges->SetCrystalAccessGranted(false);
  resources().ResetAfterResync();
  bar().UpdateSAFEIndicators(false, true);
  player.Info->IncrementResource(RTYPE::DUST, 11);  // from the first meteor
  bar().UpdateSAFEIndicators(false, true);
  EXPECT_FALSE(dust.Owner().Active());
  player.Challenges->SetCrystalAccessGranted(true);
  resources().AdoptCurrentScreenOptions();
  EXPECT_EQ(bars.Text("Dust/Plate/Amount"), std::to_string(player.Info->GetResourceBalance(RTYPE::DUST)));
}

TEST_F(HomeScreenTest, ShowsTheEditorButtonFromLevelTwo) {
  game.Player().Town->XP = New<Experience>(1);
  buttons().SetTownButtonsActive(true);
  EXPECT_FALSE(town.IsShown("Menu/Build"));
  game.Player().Town->XP = New<Experience>(2);
  buttons().SetTownButtonsActive(true);
  EXPECT_TRUE(town.IsShown("Menu/Build"));
  EXPECT_FALSE(town.IsShown("Side/Events"));
}

TEST_F(HomeScreenTest, EventButtonShowsRemainingTimeAndRewards) {
  buttons().SetTownButtonsActive(true);
  TestClock::Frames(1);
  ScreenEvents::Start(game.Player(), 1, 30.5f);
  ScreenEvents::Start(game.Player(), 2, 2.5f);
  game.Player().QorvEventData->m_hasAccess = true;
  QorvEventData::OnSynced.Raise();
  TestClock::Frames(4);
  EXPECT_EQ(town.Text("Side/Events/Clock/Time"), "2h 30m");
  ScreenEvents::Start(game.Player(), 3, 1.5f);
  QorvEventData::OnSynced.Raise();
  EXPECT_EQ(town.Text("Side/Events/Clock/Time"), "1h 30m");
  EXPECT_FALSE(town.IsShown("Side/Events/New"));
  ScreenEvents::FillBars(game.Player(), 0.5f);
  QorvEventData::OnAddEventProgress.Raise();
  EXPECT_TRUE(town.IsShown("Side/Events/New"));
}

TEST_F(HomeScreenTest, EventButtonShowsTimeOfWholeDays) {
  ScreenEvents::Start(game.Player(), 1, 48 + 30 / 3600.0f);
  game.Player().QorvEventData->m_hasAccess = true;
  buttons().SetTownButtonsActive(true);
  TestClock::Frames(4);
  EXPECT_EQ(town.Text("Side/Events/Clock/Time"), "2d");
}

TEST_F(HomeScreenTest, ShowsLongTimeBesideSafeOnDefenceButton) {
  game.Player().PvP->StartDefenseRewardTimer();
  TestClock::Frames(2, 1);
  ASSERT_TRUE(town.IsShown("Defence/Time"));
  Label& time = *town.Find("Defence/Time")->Get<Label>();
  time.SetText("3 Std 59 Min");  // as in another language
  TestClock::Frames(1);
  const float start = time.Owner().LocalToWorld().Point(Vector3(time.Bounds().Min())).x;
  EXPECT_GT(start, town.Find("Defence/Safe")->Rect()->Corners()[2].x);
  EXPECT_LE(time.Bounds().width, time.Place().Width());
}

TEST_F(HomeScreenTest, DefenceButtonShowsKindOfNextSafe) {
  PvPData& standing = *game.Player().PvP;
  standing.StartDefenseRewardTimer();
  const auto shown = [&] {
    TestClock::Frames(2, 1);
    return town.Find("Defence/Safe")->Get<Picture>()->GetSprite();
  };
  const auto starter = shown();
  standing.Shared->PreviousDefenses = {3};
  EXPECT_NE(shown(), starter);
  standing.Shared->PreviousDefenses = {0};
  EXPECT_EQ(shown(), starter);
}

TEST_F(HomeScreenTest, DailyResetShowsTheShopBadge) {
  PvPData& standing = *game.Player().PvP;
  standing.ViewedStoreSinceReset = true;
  standing.DailyRecordResetTime = New<SyncedExpirationDate>(TimeUtility::Server() + TimeSpan::FromHours(1));
  buttons().SetTownButtonsActive(true);
  buttons().CheckForAndShowLogNotification();
  TestClock::Frames(20, 0.1f);
  EXPECT_FALSE(town.IsShown("Menu/Shop/Badge"));
  standing.DailyRecordResetTime = New<SyncedExpirationDate>(TimeUtility::Server() - TimeSpan::FromSeconds(1));
  TestClock::Frames(20, 0.1f);
  EXPECT_TRUE(town.IsShown("Menu/Shop/Badge"));
}

TEST_F(HomeScreenTest, OpeningTheNewspaperMarksItAsSeen) {
  buttons().OpenNewspaper(false);
  EXPECT_TRUE(game.Player().Info->NewspaperLastSeen());
  buttons().OpenNewspaper(false);  // as after a reload of the player
  TestClock::Frames(2);
  EXPECT_EQ(game.Canvas().Owner().GetAllInChildren<NewspaperUI>(true).size(), 1U);
}

TEST_F(HomeScreenTest, ReloadingDuringTutorialsKeepsButtonsLocked) {
  auto* lessons = SceneObject::New("Lessons")->Add<TutorialManager>();
  for (const bool isTrained : {false, true}) {
    SCOPED_TRACE(isTrained);
    if (isTrained) lessons->MarkTutorialComplete(1000);
    buttons().ResetUIAfterResync();
    buttons().HideForFollowCam(false);  // same as a touch while the camera follows a unit
    EXPECT_TRUE(town.IsShown("Side/Options"));
    for (const char* button : {"Missions", "Menu/Arsenal", "Menu/Shop", "Side/Friends", "Defence", "Battle"}) {
      EXPECT_EQ(town.IsShown(button), isTrained) << button;
    }
  }
  DestroyNow(&lessons->Owner());
}

}  // namespace
}  // namespace qorv
