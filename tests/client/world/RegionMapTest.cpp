// The map of a region: points, labels, markers, and changes after battles.
#include "client/world/RegionMap.h"

#include <gtest/gtest.h>

#include <utility>

#include "client/camera/QorvSimCamera.h"
#include "client/world/InWorld_POIName.h"
#include "client/world/MapMarker.h"
#include "client/world/MeteorStrike.h"
#include "client/world/POIInfoView.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "engine/content/Content.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/Label.h"
#include "localisation/LocalizationText.h"
#include "net/Account.h"
#include "net/server_actions/MapActions.h"
#include "platform/timers/TimedCounter.h"
#include "server/battle/PlayerRecord.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapInstance.h"
#include "tests/client/world/TestMapScene.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {
namespace {

struct RegionMapTest : testing::Test, TestMapScene {
  RegionInstance& Region() const { return *map.CurrentRegion(); }
  POINode& Node(int32_t a_point) const { return *Region().RegionMap()->GetPOINode(a_point); }
  TestScreen Label(int32_t a_point) const { return TestScreen(Node(a_point).POIName()); }
  int32_t WinsInMeadows() const {
    const auto& daily = Game().Player->Data->Challenges->m_playerMissionData->GetDailyMissionGroups();
    return daily.at(0)->GetSubMission(1)->Progress();
  }
};

}  // namespace

TEST_F(RegionMapTest, HiddenPointInheritsResultOfMeteor) {
  Kind(4).m_poiNode = 3;
  Point(1).SetHighestRewardCollected(3);
  Point(3).SetHighestRewardCollected(1);
  Point(3).UpdateBestTimeRemaining(20);
  LetMeteorFall(4);
  OpenRegion();
  EXPECT_EQ(Node(4).POIData(), &Point(4));
  EXPECT_EQ(Region().RegionMap()->GetPOINode(3), nullptr);
  const int32_t stars = Point(4).HighestRewardCollected();
  constexpr int32_t c_ford = 2;  // the second place that must be won

  map.HandlePOICompletion(3, 50, 4, true);
  EXPECT_EQ(Point(3).HighestRewardCollected(), 3);
  EXPECT_EQ(Point(3).BestTimeRemaining(), 50);
  EXPECT_EQ(Point(4).HighestRewardCollected(), stars);
  EXPECT_EQ(WinsInMeadows(), c_ford);
  map.HandlePOICompletion(3, 40, 4, true);  // the other point already has this result
  EXPECT_EQ(WinsInMeadows(), c_ford);
}

TEST_F(RegionMapTest, MeteorFallsOntoMarker) {
  constexpr int32_t c_crater = 4;
  Point(1).SetHighestRewardCollected(3);
  LetMeteorFall(c_crater);
  OpenRegion();
  Frames(5);
  const auto* meteor = Region().RegionMap()->Owner().GetInChildren<MeteorStrike>();
  ASSERT_TRUE(meteor);
  EXPECT_EQ(meteor->Owner().Position(), Node(c_crater).Marker()->Owner().Position());
}

TEST_F(RegionMapTest, InactiveMeteorCannotBeEntered) {
  constexpr int32_t c_crater = 4;
  Point(1).SetHighestRewardCollected(3);
  LetMeteorFall(c_crater);
  OpenRegion();
  int fights = 0;
  POINode::POIEnteredAction = [&fights] { ++fights; };
  Node(c_crater).OnClickedLocation(true, true);
  EXPECT_EQ(fights, 1);
  Node(c_crater).ShowPOIReward();
  EXPECT_TRUE(Label(c_crater).IsShown("Meteor"));
  const auto numbers = Label(c_crater).Find("Meteor")->GetAllInChildren<qorv::Label>();
  EXPECT_TRUE(numbers.empty()) << "the strength of the place would look like the level of the crystals";
  Point(c_crater).SetHighestRewardCollected(-1);  // as in a new record
  Node(c_crater).ShowPOIReward();
  EXPECT_TRUE(Label(c_crater).IsShown("Stars"));

  Game().Player->Data->Challenges->m_limitedTimePOIData->SetPeriodicPOIControllerState({});
  Node(c_crater).ChangeNodeState();
  EXPECT_FALSE(Label(c_crater).IsShown("Meteor"));
  Node(c_crater).OnClickedLocation(true, true);
  EXPECT_EQ(fights, 1);

  // The message about a full crystal inventory must not appear, either.
  CrystalInventory& bag = *Game().Player->Data->Info->CrystalInventory;
  while (bag.IsCrystalSlotAvalible()) bag.AddNewCrystal(New<CrystalAttributeData>());
  Node(c_crater).OnClickedLocation(true, true);
  const auto box = [] { return MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>(); };
  EXPECT_FALSE(box());
  LetMeteorFall(c_crater);
  Node(c_crater).OnClickedLocation(true, true);
  ASSERT_TRUE(box());
  // The meteor disappears while the message is open.
  Game().Player->Data->Challenges->m_limitedTimePOIData->SetPeriodicPOIControllerState({});
  TestScreen(box()).Press("Buttons/Go");
  EXPECT_EQ(fights, 1);
  POINode::POIEnteredAction = nullptr;
}

TEST_F(RegionMapTest, CompletedPointUnlocksNextOnes) {
  OpenRegion();
  EXPECT_FALSE(Point(3).IsUnlocked());
  EXPECT_TRUE(Label(2).IsShown("Lock"));  // not part of the main story
  EXPECT_TRUE(Label(3).IsShown("Safe"));
  EXPECT_FALSE(Label(3).IsShown("Stars"));
  EXPECT_TRUE(Region().IsNextPOIOnMainline(1));

  map.HandlePOICompletion(2, 10, 1, true);
  EXPECT_TRUE(Label(1).IsShown("Middle/Full"));
  EXPECT_FALSE(Label(1).IsShown("Right/Full"));
  map.CloseMap();
  EXPECT_FALSE(Node(1).POIName()->Owner().Active());
  map.OpenMap(nullptr);
  Frames(40);
  EXPECT_TRUE(Point(3).IsUnlocked());
  EXPECT_EQ(Label(3).Text("Name"), "Ford");
  EXPECT_FALSE(Label(2).IsShown("Lock"));
  EXPECT_FALSE(Region().IsNextPOIOnMainline(1));
  EXPECT_TRUE(Region().IsNextPOIOnMainline(3));
}

TEST_F(RegionMapTest, ReturnsToItsPlaceOnUprightDisplay) {
  Display::SetSize(640, 1136);
  OpenRegion();
  QorvSimCamera& camera = *QorvSimCamera::Instance();
  const Vector3 before = camera.Loc().m_focalGroundPoint;
  camera.AdjustFocusPosition({30, 0, 30});
  camera.SetMapRubberband(Region().MapObject());
  Frames(40);
  EXPECT_EQ(camera.Loc().m_focalGroundPoint, before);
}

TEST_F(RegionMapTest, ReturnsToItsPlaceAfterDragBelowWindow) {
  OpenRegion();
  Frames(60);
  const Vector3& focus = QorvSimCamera::Instance()->Loc().m_focalGroundPoint;
  const Vector3 before = focus;
  for (const bool isOpenAtStart : {true, false}) {  // or else at the end
    InputManager::Get().SetUIBlockingActive(isOpenAtStart);
    Input::FingerDown(1, {300, 300});
    Frames(1);
    InputManager::Get().SetUIBlockingActive(false);
    for (const float x : {350.0f, 400.0f, 500.0f}) {
      Input::FingerMove(1, {x, 300});
      Frames(1);
    }
    EXPECT_NE(focus, before);
    InputManager::Get().SetUIBlockingActive(!isOpenAtStart);
    Frames(1);
    Input::FingerUp(1, {500, 300});
    Frames(60);
    EXPECT_EQ(focus, before) << isOpenAtStart;
  }
}

TEST_F(RegionMapTest, UsesNewPlayerDataAfterReload) {
  OpenRegion();
  map.CloseMap();
  Points().SetWeeklyFaction(New<TimedCounter>(2, 7, 5));
  const Enums::FACTION faction = Points().WeeklyFaction();
  client->PlayerDataContainer = ReadPlayer("content", "Trained");
  manager->ReloadPlayerTown();
  Load();
  map.OpenMap(nullptr);
  EXPECT_EQ(Region().Data(), &Meadows());
  EXPECT_EQ(Node(1).POIData(), &Point(1));
  EXPECT_EQ(Points().WeeklyFaction(), faction);
  map.HandlePOICompletion(2, 10, 1, true);
  EXPECT_EQ(Point(1).HighestRewardCollected(), 2);
}

TEST_F(RegionMapTest, HidesProgressOfPreviousAccount) {
  constexpr int32_t c_ford = 3;
  const auto isShown = [this](const char* a_state) {
    return Node(c_ford).Marker()->Owner().FindChild(a_state)->Shown();
  };
  for (const int32_t id : {1, c_ford}) Point(id).SetHighestRewardCollected(3);
  OpenRegion();
  Frames(40);
  EXPECT_TRUE(isShown("Won"));
  map.CloseMap();
  client->PlayerDataContainer = ReadPlayer("content", "Trained");
  manager->ReloadPlayerTown();
  Account::OnChanged.Raise();
  Load();
  OpenRegion();
  Frames(40);
  EXPECT_TRUE(isShown("Closed"));
}

// This happens if the player leaves a battle twice. LoadingMap would stay true forever.
TEST_F(RegionMapTest, ReturnToOpenMapDoesNotWait) {
  OpenRegion();
  manager->ReturnToMap(true);
  EXPECT_FALSE(Screens::IsLoadingTownOrMap());
}

TEST_F(RegionMapTest, SurveyWaitsUntilMapIsInFront) {
  const PlayerInfoData& info = *Game().Player->Data->Info;
  const int32_t due = info.SurveyMapsCompleted();
  Content::Load<GameDataContainer>("Settings/GameData")->m_numMapsForSecondSurvey = due;
  OpenRegion();
  map.CloseMap();
  const TestScreen box(QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Combat", "TipsTitle")));
  map.ReturnToRegionMap();
  Frames(20);
  EXPECT_EQ(info.SurveyMapsCompleted(), due);
  box.Press("Go");
  Frames(20);
  EXPECT_EQ(info.SurveyMapsCompleted(), due + 1);
}

TEST_F(RegionMapTest, ShowsRequiredTownLevel) {
  Kind(3).m_unlockPlayerLevel = 2;
  Point(1).SetHighestRewardCollected(3);
  OpenRegion();
  const auto* level = MainUICanvas::Instance()->Owner().GetInChildren<InWorld_POILevelRequirement>();
  ASSERT_TRUE(level);
  EXPECT_EQ(TestScreen(level).Text("Level"), "2");
  EXPECT_FALSE(Node(2).POIName()->Owner().Active());  // the required level is shown instead of the lock
  Game().PlayerTown->Data->XP = New<Experience>(2);
  Region().UpdateMap();
  Frames(1);
  EXPECT_FALSE(MainUICanvas::Instance()->Owner().GetInChildren<InWorld_POILevelRequirement>());
  EXPECT_TRUE(Point(3).IsUnlocked());
}

TEST_F(RegionMapTest, PlaysUnlockAnimationOnce) {
  OpenRegion();
  const MapMarker& marker = *Node(1).Marker();
  const auto isCelebrated = [&marker] { return marker.Owner().FindChild("Unlocked(Clone)") != nullptr; };
  EXPECT_TRUE(marker.Unlocking());
  EXPECT_TRUE(isCelebrated());
  EXPECT_EQ(Sent<MarkPeriodicPOIViewedRegionAction>(), 1);
  map.CloseMap();  // during the animation
  map.OpenMap(nullptr);
  Frames(2);
  EXPECT_FALSE(isCelebrated());
  EXPECT_FALSE(Node(1).Marker()->Unlocking());
  EXPECT_EQ(Sent<MarkPeriodicPOIViewedRegionAction>(), 1);
}

TEST_F(RegionMapTest, KeepsCameraDistanceUntilDisplayRotates) {
  const auto distance = []() -> float& { return QorvSimCamera::Instance()->Loc().m_dist; };
  Display::SetSize(2400, 1080);
  OpenRegion();
  const float wide = std::exchange(distance(), 300);
  map.CloseMap();
  map.OpenMap(nullptr);
  EXPECT_EQ(distance(), 300);
  map.CloseMap();
  Display::SetSize(1080, 2400);
  map.OpenMap(nullptr);
  EXPECT_LT(distance(), wide);
  Display::SetSize(2400, 1080);
  EXPECT_EQ(distance(), wide);
  QorvSimCamera::Instance()->SetMapRubberband(Region().MapObject());  // a movement, as after a drag
  Frames(5);
  Display::SetSize(1080, 2400);
  EXPECT_LT(distance(), wide);
}

TEST_F(RegionMapTest, RewardsFlyFromLabelOnce) {
  using Label = InWorld_POIName;
  Label::m_idOfPoiWResourcesToGain = 1;
  Label::m_amountOfPoiRareTokens = 2;
  Label::m_amountOfPoiLegendaryTokens = 1;
  OpenRegion();
  Node(3).POIName()->SetPOIID(3);
  Frames(35);
  EXPECT_EQ(Label::m_idOfPoiWResourcesToGain, 1);  // waits until the player has seen the map
  Frames(20);
  EXPECT_EQ(Label::m_idOfPoiWResourcesToGain, -1);
  EXPECT_EQ(Label::m_amountOfPoiRareTokens + Label::m_amountOfPoiLegendaryTokens, 0);

  map.CloseMap();
  Label::m_idOfPoiWResourcesToGain = 20;  // a point on another map
  Label::m_amountOfPoiRareTokens = 2;
  map.OpenMap(nullptr);
  Frames(60);
  EXPECT_EQ(std::exchange(Label::m_amountOfPoiRareTokens, 0), 2);
}

TEST_F(RegionMapTest, ClearsRewardsWhenAccountChanges) {
  using Label = InWorld_POIName;
  Label::m_idOfPoiWResourcesToGain = 1;
  Label::m_amountOfPoiRareTokens = 2;
  struct : LoginPort {
    std::string HandleID() const override { return "who signs in"; }
    std::string StoredHandleID() const override { return "who has won"; }
  } login;
  const LoginPort::Installation installed(login);
  client->ReloadPlayerData(false, false, false);
  EXPECT_EQ(Label::m_idOfPoiWResourcesToGain, -1);
  EXPECT_EQ(Label::m_amountOfPoiRareTokens, 0);
}

TEST_F(RegionMapTest, ScoutPanelShowsRemainingRewards) {
  OpenRegion();
  SceneObject* object =
      SceneObject::Clone(*Content::Load<SceneObject>("UI/World/POIInfoView"), &MainUICanvas::Instance()->Owner());
  const TestScreen view(object);
  constexpr int32_t c_hamlet = 1, c_orchard = 2;  // each victory in the Orchard is rewarded
  const struct {
    int32_t point, stars;
    bool two, three, isDone;
  } cases[] = {{c_hamlet, 0, true, true, false},
               {c_hamlet, 2, false, true, false},
               {c_hamlet, 3, false, false, true},
               {c_orchard, 3, true, true, false}};
  for (const auto& [point, stars, two, three, isDone] : cases) {
    SCOPED_TRACE(testing::Message() << "point " << point << ", stars " << stars);
    POIInfoView::SetPOINode(&Node(point));
    Point(point).SetHighestRewardCollected(stars);
    view.Get<POIInfoView>()->SetupView();
    EXPECT_FALSE(view.IsShown("OneStar"));
    EXPECT_EQ(view.IsShown("TwoStars"), two);
    EXPECT_EQ(view.IsShown("ThreeStars"), three);
    EXPECT_EQ(view.IsShown("Done"), isDone);
  }
}

}  // namespace qorv
