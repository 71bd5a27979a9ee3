// The tutorial that asks the player to build a second tower, and players who do something else first.
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/world/WorldMapClientManager.h"
#include "driver/game/TutorialPlayer.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "net/ServerActionManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "tests/server/Journey.h"
#include "tests/support/NewProcess.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/town/BuildingMoveUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

constexpr int32_t c_hamletLesson = 1043, c_grown = 1044, c_place = 1045, c_smallHouse = 1, c_repeater = 1101,
                  c_mortar = 1102;

// A new player who has just reached level 2, and received the Mortar.
std::string ContentBeforePlace(const std::string& a_town = "Homecoming",
                               const std::string& a_completed = "1040, 1041, 1042, 1048, 1043, 1044",
                               const std::string& a_furtherTower = "") {
  return Journey::ContentWith(
      {{"New", "Homecoming", a_town},
       {"New", R"("DefenseSlotCount": 2)", R"("DefenseSlotCount": 3)"},
       {"New", "[1101, 0]", "[1101, 0, 0]"},
       {"New", R"("m_completedTutorials": [])", R"("m_completedTutorials": [)" + a_completed + "]"},
       {"New", R"("TownName": "")",
        R"("TownName": "Oakham", "m_XP": {"m_points": 37, "m_level": 2},)"
        R"("AllDefenseTowers": [{"TID": 1101, "LVL": 1}, {"TID": 1102, "LVL": 1})" +
            a_furtherTower + "]"}});
}
size_t Towers(int32_t a_kind = c_repeater) {
  return Current::PlayerTown()->Data->Grid->FindTowerCopies(a_kind).size();
}
void PressAndPass(const char* a_button) {
  AllScreens().Press(a_button);
  TestGameServer::Pass(2);
}
constexpr const char* c_request = "Whisper(Clone)";

// Follows the tutorial until one of its steps, or until it ends.
void PlayTo(const std::string& a_step) {
  TutorialPlayer player;
  player.needsHints = true;
  for (int actions = 0; actions < 40 && TutorialManager::Instance()->IsTutorialActive(c_place); ++actions) {
    if (TutorialPlayer::CurrentStep().ends_with(a_step)) return;
    player.Act();
    TestGameServer::Pass(1);
  }
}

struct Detour {
  const char* name;
  void (*take)();
};
const Detour c_detours[] = {
    {"ClosesEditor", [] { PressAndPass("TownEditHUDUI(Clone)/Done"); }},
    {"MovesHouse",
     [] {
       for (const Ref<BuildingInstance>& building : Current::PlayerTown()->Buildings()) {
         if (building->Template()->TemplateID != c_smallHouse) continue;
         TestFingers::BringIntoView(building->Position().ToVector());
         TestFingers::Tap(building->Position().ToVector());
         break;
       }
       TestGameServer::Pass(1);
       Journey::Seen<BuildingMoveUI>().Press("Accept");
       TestGameServer::Pass(1);
     }},
    {"OpensOtherTab", [] { PressAndPass("Footer/Head/Buildings/Other"); }},
    {"RemovesTower",
     [] {
       PlayTo("/Here");
       Journey::Seen<BuildingMoveUI>().Press("Cancel");
       TestGameServer::Pass(1);
     }},
    {"TestsDefence",
     [] {
       PressAndPass("TownEditHUDUI(Clone)/Tools/Test");
       TestGameServer::Pass(5);
       PressAndPass("Scouting/Leave");
     }},
};
void PrintTo(const Detour& a_detour, std::ostream* a_out) {
  *a_out << a_detour.name;
}

struct PlaceTutorialTest : Journey {
  PlaceTutorialTest() : Journey({.players = {"New"}, .content = ContentBeforePlace()}) {}
};
struct PlaceDetourTest : PlaceTutorialTest, testing::WithParamInterface<Detour> {};

}  // namespace

TEST_P(PlaceDetourTest, WaitsForTower) {
  PressAndPass("Menu/Build");
  ASSERT_TRUE(Seen<TownEditHUDUI>().IsOpen());
  GetParam().take();
  TestGameServer::Pass(5);
  EXPECT_EQ(Towers(), 1u);
  EXPECT_TRUE(TutorialManager::Instance()->IsTutorialActive(c_place));
  EXPECT_TRUE(TownEditHUDUI::HasActions());
  EXPECT_TRUE(AllScreens().IsShown("TutorialHand(Clone)"));
  PlayTo("/Guard");
  EXPECT_EQ(Towers(), 2u);
  EXPECT_FALSE(Seen<TownEditHUDUI>().IsOpen());
  EXPECT_FALSE(TownEditHUDUI::HasActions());
  EXPECT_FALSE(AllScreens().IsShown("Menu/Build/Badge"));
}
INSTANTIATE_TEST_SUITE_P(Each, PlaceDetourTest, testing::ValuesIn(c_detours),
                         [](const auto& a_case) { return a_case.param.name; });

TEST_F(PlaceTutorialTest, LeadsFromAddTowerToNewTower) {
  PressAndPass("Menu/Build");
  PressAndPass("TownEditEntry(Clone)1/Card");
  EXPECT_TRUE(Seen<ArsenalUI>().IsOpen());
  PlayTo("/Guard");
  EXPECT_EQ(Towers(c_mortar), 1u);
  EXPECT_EQ(Towers(), 1u);
}

// The player has found the Chiller in an earlier safe. The Mortar gets the free slot, the Chiller remains without one.
struct PlaceWithFurtherTowerTest : Journey {
  PlaceWithFurtherTowerTest()
      : Journey({.players = {"New"},
                 .content = ContentBeforePlace("Homecoming", "1040, 1041, 1042, 1048, 1043, 1044",
                                               R"(, {"TID": 1103, "LVL": 1})")}) {}
};
TEST_F(PlaceWithFurtherTowerTest, PointsToCloseButtonAfterOneTower) {
  PressAndPass("Menu/Build");
  PressAndPass("TownEditEntry(Clone)1/Card");
  ASSERT_TRUE(Seen<ArsenalUI>().IsOpen());
  TutorialTargets::InLibrary(c_mortar, true)->Owner().SetName("Mortar");
  ArsenalUI::Instance()->ArsenalSlots()[1]->Owner().SetName("Free");
  AllScreens().DragTo("Mortar", "Free");
  TestGameServer::Pass(1);
  EXPECT_EQ(Current::PlayerTown()->GetTowerSlot(c_mortar), 1);
  const SceneObject* close = AllScreens().Find("ArsenalUI(Clone)/Room/Window/Close");
  for (int i = 0; i < 25; ++i) {
    const SceneObject* hand = AllScreens().Find("TutorialHand(Clone)");
    ASSERT_TRUE(close && hand && hand->Shown());
    ASSERT_LT((hand->Position() - close->Position()).Magnitude(), 40) << "after " << i << " steps";
    TestGameServer::Step(0.1f);
  }
}

TEST_F(PlaceTutorialTest, LeadsToTowerChosenInArsenal) {
  constexpr const char* c_hand = "TutorialHand(Clone)/Picture";
  PressAndPass("Menu/Arsenal");
  EXPECT_FALSE(AllScreens().IsShown(c_hand));
  PressAndPass("Tabs/Towers");
  EXPECT_TRUE(AllScreens().IsShown(c_hand));
  ArsenalUI::Instance()->ArsenalSlots()[1]->Owner().SetName("Free");
  AllScreens().DragTo("ArsenalTokenEntry(Clone)", "Free");
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown(c_hand)) << "it would point at another tower";
  PressAndPass("MessageBoxButton_Green");
  PlayTo("/Guard");
  EXPECT_EQ(Towers(c_mortar), 1u);
  EXPECT_EQ(Towers(), 1u);
}

// The player drags the tower from free ground onto a building, holds it there, and lets go.
TEST_F(PlaceTutorialTest, ShowsFreeGroundIfTowerDoesNotFit) {
  constexpr const char* c_arrow = "TutorialArrow(Clone)";
  const auto at = [](const SceneObject& a_object) { return TestFingers::Pixel(a_object.Position()); };
  PressAndPass("Menu/Build");
  PlayTo("/Here");
  ASSERT_TRUE(AllScreens().IsShown("TutorialHand(Clone)"));
  const SceneObject& tower = *InputManager::Get().SelectedObject();
  const SceneObject* house = nullptr;  // the nearest building
  for (const Ref<BuildingInstance>& building : Current::PlayerTown()->Buildings()) {
    const SceneObject& view = BuildingRenderBehavior::Of(*building)->Owner();
    const auto distance = [&](const SceneObject& a_view) { return (at(a_view) - at(tower)).Magnitude(); };
    if (&view != &tower && !building->IsWall() && (!house || distance(view) < distance(*house))) house = &view;
  }
  ASSERT_TRUE(house);

  const Vector2 from = at(tower);
  const Vector2 way = at(*house) - from;
  Input::FingerDown(1, from);
  TestGameServer::Step(0.1f);
  for (int part = 1; part <= 10; ++part) {
    Input::FingerMove(1, from + way * (static_cast<float>(part) / 10));
    TestGameServer::Step(0.1f);
  }
  const Vector3 camera = QorvSimCamera::MainCamera()->Owner().Position();
  TestGameServer::Pass(2);
  EXPECT_FALSE(AllScreens().IsShown("Accept/Button/Icon"));
  EXPECT_EQ(QorvSimCamera::MainCamera()->Owner().Position(), camera) << "the camera must not move during a drag";
  Input::FingerUp(1, from + way);
  TestGameServer::Pass(2);
  EXPECT_TRUE(AllScreens().IsShown(c_arrow));

  TestFingers::Drag(at(tower), TestFingers::Pixel({44, 0, 33}));
  TestGameServer::Pass(1);
  EXPECT_FALSE(AllScreens().IsShown(c_arrow));
  EXPECT_TRUE(AllScreens().IsShown("TutorialHand(Clone)"));
}

TEST_F(PlaceTutorialTest, HidesRequestOnMaps) {
  EXPECT_TRUE(AllScreens().IsShown(c_request));
  PressAndPass("Lifted/Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_FALSE(AllScreens().IsShown(c_request));
  PressAndPass("Buttons/Home");
  Wait([] { return WorldMapClientManager::Instance()->MapIsOpen(); });
  EXPECT_TRUE(AllScreens().IsShown(c_request));
}

TEST_F(PlaceTutorialTest, HidesButtonsOfLockedShop) {
  for (const std::string bar : {"Gold", "TP"}) {
    EXPECT_TRUE(AllScreens().IsShown(bar + "/Lifted/Plate/Amount")) << bar;
    EXPECT_FALSE(AllScreens().IsShown(bar + "/Lifted/Plate/Add")) << bar;
  }
}

TEST_F(PlaceTutorialTest, KeepsShopLocked) {
  constexpr int32_t c_tooMuch = 100'000;
  RMTPurchasePrompt::QueryPurchaseNormal(Enums::RTYPE::TP, c_tooMuch, "Test", {}, {});
  TestGameServer::Pass(0.5f);
  EXPECT_FALSE(Seen<QorvShopUI>().IsOpen());
  EXPECT_EQ(Seen<HUDFloatyTxt>().Text(""), "That comes soon. One thing after the other.");
}

// The program ends while the editor is open, without a pause before. So the layout is not sent.
TEST(PlaceTutorialStartTest, AsksAgainIfTowerWasNotSaved) {
  const LocalServer server({.players = {"New"}, .content = ContentBeforePlace()});
  const DateTime now = Clock::Utc();
  InNewProcess([&] {
    TestClock clock;
    clock.SetUtc(now);
    Journey::StartClient();
    PlayTo("/Done");
    EXPECT_EQ(Towers(), 2u);
    ServerActionManager::PushActionsToVTSImmediately();
    TestGameServer::Pass(3);
  });
  TestClock clock;
  clock.SetUtc(now);
  Journey::StartClient();
  EXPECT_EQ(Towers(), 1u);
  EXPECT_TRUE(AllScreens().IsShown(c_request));
  PlayTo("/Guard");
  EXPECT_EQ(Towers(), 2u);
}

// "Build" can be available before the tutorial.
TEST(PlaceTutorialStartTest, AcceptsTowerBuiltBefore) {
  const LocalServer server({.players = {"New"}, .content = ContentBeforePlace("Home")});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::StartClient();
  EXPECT_EQ(Towers(), 2u);
  EXPECT_TRUE(TutorialManager::Instance()->IsTutorialComplete(c_place));
}

// A player can pay for level 2 before the tutorials ask for it.
static void ExpectBuildButton(int32_t a_tutorial, const std::string& a_completed) {
  const LocalServer server({.players = {"New"}, .content = ContentBeforePlace("Homecoming", a_completed)});
  TestClock clock;
  clock.SetUtc(Clock::Utc());
  Journey::LoadGame();
  const auto isActive = [&] {
    return TutorialManager::HasInstance() && TutorialManager::Instance()->IsTutorialActive(a_tutorial);
  };
  TestGameServer::Frames([&] { return !isActive(); });
  TestGameServer::Pass(1);
  EXPECT_TRUE(isActive());
  EXPECT_TRUE(AllScreens().IsShown("Menu/Build"));
}
TEST(PlaceTutorialStartTest, ShowsBuildButtonBeforeHamletIsWon) {
  ExpectBuildButton(c_hamletLesson, "1040, 1041, 1042, 1048");
}
TEST(PlaceTutorialStartTest, ShowsBuildButtonAfterHamletIsWon) {
  ExpectBuildButton(c_grown, "1040, 1041, 1042, 1048, 1043");
}

}  // namespace qorv
