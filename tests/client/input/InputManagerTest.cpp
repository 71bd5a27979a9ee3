#include "client/input/InputManager.h"

#include <gmock/gmock.h>

#include "analytics/events/Analytics.h"
#include "analytics/events/BackupFile.h"
#include "analytics/events/Event.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/camera/WheelZoom.h"
#include "client/start/ClientConstants.h"
#include "engine/device/Device.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Canvas.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/TextInput.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "tests/client/TestView.h"
#include "tests/support/TestScreens.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

// Takes the focus. Gives it up when it is closed, unless leaves is false.
class TestFocus final : public Component, public IQorvUIFocus {
  QORV_TYPE(TestFocus, Component)
 public:
  std::vector<std::string>* closed = nullptr;
  bool leaves = true;

  void CloseUI(bool a_force) override {
    closed->push_back(Name() + (a_force ? "!" : ""));
    if (leaves) InputManager::Get().UIClosed(this);
  }
};
QORV_DESCRIBE(TestFocus) {
  type.Implements<IQorvUIFocus>();
}

namespace {

constexpr Vector2 c_middle{800, 450};

struct InputManagerTest : testing::Test, TestView {
  InputManager* input = SceneObject::New("Input")->Add<InputManager>();
  std::vector<InputType> told;

  InputManagerTest() {
    Frames(1);
    InputManager::OnInputEvent.Add(input, [this](InputType a_type) { told.push_back(a_type); });
  }

  void Press(Vector2 a_at) {
    Input::FingerDown(1, a_at);
    Frames(1);
  }
  void Move(Vector2 a_at) {
    Input::FingerMove(1, a_at);
    Frames(1);
  }
  void Release(Vector2 a_at) {
    Input::FingerUp(1, a_at);
    Frames(2);
  }
  // Returns the pixel to which the finger must move so that the ground moves by a_moved.
  Vector2 PixelFor(Vector2 a_from, Vector3 a_moved) const {
    return Pixel(InputManager::MousePositionToGroundPosition(a_from) + a_moved);
  }
};

// --- Touches ---

TEST_F(InputManagerTest, IgnoresSmallMovementsBeforeDrag) {
  Press(c_middle);
  Move(c_middle + Vector2(25, 0));
  Move(c_middle + Vector2(25, 0));
  EXPECT_FALSE(input->IsDragging());
  Release(c_middle + Vector2(25, 0));
  EXPECT_EQ(Focus(), Vector3::Zero);
  EXPECT_EQ(told, (std::vector{InputType::TouchDown, InputType::Touch, InputType::Touch, InputType::TouchUp}));

  const Vector3 held = InputManager::MousePositionToGroundPosition(c_middle);
  Press(c_middle);
  for (int i = 0; i < 2; ++i) Move(c_middle + Vector2(26, 0));
  EXPECT_TRUE(input->IsDragging());
  EXPECT_NE(Focus(), Vector3::Zero);
  EXPECT_LT(Distance(InputManager::MousePositionToGroundPosition(c_middle + Vector2(26, 0)), held), 0.01f);
}

TEST_F(InputManagerTest, InertiaStartsAtLastFingerMovement) {
  Press(c_middle);
  Vector2 finger = PixelFor(c_middle, {30, 0, 0});
  for (int i = 0; i < 3; ++i) Move(finger);
  const Vector3 before = Focus();
  finger = PixelFor(finger, {1, 0, 0});
  Move(finger);
  EXPECT_NEAR(Focus().x, before.x - 1, 0.01f);
  Input::FingerUp(1, finger);
  int frames = 0;
  for (Vector3 last; last = Focus(), Frames(1), Focus() != last;) ++frames;
  EXPECT_EQ(frames, 10);
}

TEST_F(InputManagerTest, RemainingFingerStartsNewDragAfterPinch) {
  Press({700, 450});
  Input::FingerDown(2, {900, 450});
  Frames(1);
  Input::FingerMove(2, {1100, 450});
  Frames(1);
  EXPECT_LT(camera->Distance(), 200) << "they pinch";
  Input::FingerUp(1, {700, 450});
  Frames(20);  // until the inertia has ended
  const Vector3 focus = Focus();
  Input::FingerMove(2, {1110, 450});
  Frames(2);
  EXPECT_FALSE(input->IsDragging());
  EXPECT_EQ(Focus(), focus);
}

TEST_F(InputManagerTest, PinchContinuesWithOtherFingers) {
  for (const int finger : {1, 2, 3}) {
    Input::FingerDown(finger, {static_cast<float>(300 * finger), 450});
    Frames(1);
  }
  Input::FingerUp(1, {300, 450});
  Frames(3);
  EXPECT_EQ(camera->Distance(), 200);
  EXPECT_EQ(Focus(), Vector3::Zero);
}

TEST_F(InputManagerTest, DragContinuesWithOtherPointer) {
  Input::MouseMove(c_middle);
  Input::MouseDown();
  Frames(1);
  Input::MouseMove(c_middle + Vector2(100, 0));
  Frames(3);
  const Vector3 focus = Focus();
  Press({100, 100});  // on a touch display, while the mouse button is held
  EXPECT_EQ(Focus(), focus);
  Move({130, 100});
  EXPECT_NE(Focus(), focus);
}

TEST_F(InputManagerTest, IgnoredReleaseEndsDrag) {
  Press(c_middle);
  for (int i = 0; i < 2; ++i) Move(c_middle + Vector2(100, 0));
  input->SetUIBlockingActive(true);  // a message box has opened
  Release(c_middle + Vector2(100, 0));
  input->SetUIBlockingActive(false);
  Frames(20);  // until the inertia has ended
  const Vector3 focus = Focus();
  Press(c_middle);
  Move(c_middle + Vector2(0, 30));
  EXPECT_EQ(Focus(), focus);
}

// As after the arrival in a town.
TEST_F(InputManagerTest, DragsViewWhileCameraZooms) {
  camera->TownSettings()->m_zoomDistance = 400;
  camera->ZoomInToCurrentLocation();
  Press(c_middle);
  for (int i = 0; i < 3; ++i) Move(c_middle + Vector2(200, 0));
  EXPECT_GT(Focus().Magnitude(), 10);
  float farthest = 0;  // in one frame
  for (Vector3 last = Focus(); camera->Mode() != CamMode::Normal || Focus() != last;) {
    last = Focus();
    Frames(1);
    farthest = std::max(farthest, Distance(Focus(), last));
  }
  EXPECT_LT(farthest, 1);
}

// For example by a tutorial.
TEST_F(InputManagerTest, DragWaitsWhileCameraIsMoved) {
  const Vector3 target(50, 0, 0);
  camera->MoveGameCameraToPosition(target, 200, 1);
  Press(c_middle);
  for (int i = 0; i < 40; ++i) Move(c_middle + Vector2(200, 0));
  EXPECT_EQ(camera->Mode(), CamMode::Normal);
  EXPECT_LT(Distance(Focus(), target), 0.01f);
  Move(PixelFor(c_middle + Vector2(200, 0), {5, 0, 0}));
  EXPECT_LT(Distance(Focus(), target - Vector3(5, 0, 0)), 0.01f);
}

TEST_F(InputManagerTest, DragStopsReturnToCenterOfMap) {
  camera->AdjustFocusPosition({50, 0, 0});
  camera->SetMapRubberband(SceneObject::New("Map"));
  Press(c_middle);
  for (int i = 0; i < 2; ++i) Move(c_middle + Vector2(0, 30));
  const Vector3 dragged = Focus();
  Move(c_middle + Vector2(0, 30));
  EXPECT_EQ(Focus(), dragged);
}

TEST_F(InputManagerTest, StartsNewDragAfterLoading) {
  client->GameInitialized = false;
  Press({100, 100});
  Move(c_middle);
  client->GameInitialized = true;
  for (int i = 0; i < 3; ++i) Move(c_middle + Vector2(10, 0));
  EXPECT_EQ(Focus(), Vector3::Zero);
}

TEST_F(InputManagerTest, DragContinuesWithoutJumpAfterInterruption) {
  struct Case {
    const char* name;
    bool isMouse;
    bool isWindow;  // the interruption is a window, or else a tutorial that blocks the camera
    bool isBlockedAtStart;
  };
  static constexpr Case c_cases[]{{"finger, window opens later", false, true, false},
                                  {"finger, window is open", false, true, true},
                                  {"mouse, window opens later", true, true, false},
                                  {"mouse, window is open", true, true, true},
                                  {"finger, tutorial", false, false, false}};
  const Vector2 start(300, 450);
  const Vector2 end(900, 450);
  for (const Case& a : c_cases) {
    const auto block = [&](bool a_blocks) {
      a.isWindow ? input->SetUIBlockingActive(a_blocks) : input->SetCanDragCamera(!a_blocks);
    };
    const auto move = [&](Vector2 a_at) {
      a.isMouse ? Input::MouseMove(a_at) : Input::FingerMove(1, a_at);
      Frames(1);
    };
    camera->AdjustFocusPosition(Focus() * -1);
    block(a.isBlockedAtStart);
    move(start);
    a.isMouse ? Input::MouseDown() : Input::FingerDown(1, start);
    Frames(1);
    for (const float way : {50.0f, 100.0f}) move(start + Vector2(way, 0));
    block(true);
    for (int i = 0; i < 20; ++i) move(end);  // until the inertia has ended
    const Vector3 focus = Focus();
    block(false);
    move(end);
    EXPECT_EQ(Focus(), focus) << a.name;
    move(PixelFor(end, {5, 0, 0}));
    EXPECT_LT(Distance(Focus(), focus - Vector3(5, 0, 0)), 0.01f) << a.name;
    a.isMouse ? Input::MouseUp() : Input::FingerUp(1, end);
    Frames(20);
    EXPECT_FALSE(input->IsTouchingScreen()) << a.name;
  }
}

TEST_F(InputManagerTest, PinchContinuesWithoutJumpAfterWindow) {
  Press({700, 450});
  Input::FingerDown(2, {900, 450});
  Frames(2);
  input->SetUIBlockingActive(true);
  Input::FingerMove(2, {1500, 450});
  Frames(2);
  input->SetUIBlockingActive(false);
  Frames(2);
  EXPECT_EQ(camera->Distance(), 200);
}

TEST_F(InputManagerTest, PixelsAboveHorizonAreDistantGround) {
  Display::SetSize(300, 1000);
  Frames(1);
  const Vector3 point = InputManager::MousePositionToGroundPosition({150, 999});
  EXPECT_LT(Distance(point, Focus()), Distance(point, eye->Owner().Position())) << "not behind the camera";
}

TEST_F(InputManagerTest, PinchDoesNotStartInLongFrames) {
  Press({700, 450});
  Input::FingerDown(2, {900, 450});
  TestClock::Frames(1, 0.15f);
  Input::FingerMove(2, {1100, 450});
  TestClock::Frames(1, 0.15f);
  EXPECT_EQ(camera->Distance(), 200);
  Frames(1);
  Input::FingerMove(2, {1500, 450});
  Frames(1);
  EXPECT_EQ(camera->Distance(), 150);
}

TEST_F(InputManagerTest, UserInterfaceBlocksCameraMovement) {
  SceneObject* canvas = SceneObject::New("Canvas");
  canvas->Add<Canvas>();
  SceneObject* panel = SceneObject::New("Panel", canvas);
  panel->Add<Picture>();
  panel->Rect()->SetSizeDelta({200, 200});
  Frames(1);
  Press(c_middle);
  for (int i = 0; i < 3; ++i) Move(c_middle + Vector2(20, 0));
  Release(c_middle);
  EXPECT_EQ(Focus(), Vector3::Zero);

  input->SetUIBlockingActive(true);
  Press({100, 100});
  for (int i = 0; i < 3; ++i) Move({300, 100});
  Release({300, 100});
  EXPECT_EQ(Focus(), Vector3::Zero);
}

TEST_F(InputManagerTest, WheelZoomsUnlessPinchIsBlocked) {
  SceneObject::New("Wheel")->Add<WheelZoom>();
  SceneObject* canvas = SceneObject::New("Canvas");
  canvas->Add<Canvas>();
  SceneObject* list = SceneObject::New("List", canvas);
  list->Add<Picture>();
  list->Add<ScrollView>();
  list->Rect()->SetSizeDelta({200, 200});
  const auto zoomsAt = [&](Vector2 a_at) {
    const float before = camera->Distance();
    Input::MouseMove(a_at);
    Input::TurnWheel({0, -1});
    Seconds(0.75f);
    return camera->Distance() > before * 1.1f;
  };
  const Vector2 besideList(100, 100);
  EXPECT_TRUE(zoomsAt(besideList));
  EXPECT_FALSE(zoomsAt(c_middle));
  input->SetCanDragCamera(false);  // as in a tutorial
  EXPECT_FALSE(zoomsAt(besideList));
  input->SetCanDragCamera(true);
  input->SetUIBlockingActive(true);
  EXPECT_FALSE(zoomsAt(besideList));
  input->SetUIBlockingActive(false);
  camera->MoveGameCameraToPosition({50, 0, 0}, camera->Distance(), 2);
  EXPECT_FALSE(zoomsAt(besideList));
  Seconds(2);
  EXPECT_TRUE(zoomsAt(besideList));
}

TEST_F(InputManagerTest, MovesCameraNearScreenEdge) {
  const Vector3 middle = InputManager::MousePositionToGroundPosition(c_middle);
  EXPECT_FALSE(input->PushCamera({400, 450}, middle + Vector3(20, 0, 0), 0.1f));
  EXPECT_TRUE(input->PushCamera({0, 450}, middle + Vector3(20, 0, 0), 0.1f));
  EXPECT_NEAR(Focus().x, 0.5f, 0.001f);
}

// --- Back key ---

struct Focuses : InputManagerTest {
  std::vector<std::string> closed;

  TestFocus* Open(const char* a_name) {
    TestFocus* focus = SceneObject::New(a_name)->Add<TestFocus>();
    focus->closed = &closed;
    input->GiveFocus(focus);
    return focus;
  }
  void PressBack() {
    Input::KeyDown(KeyCode::Escape);
    Input::KeyUp(KeyCode::Escape);
    Frames(2);
  }
};

TEST_F(Focuses, BackKeyClosesTopScreen) {
  TestFocus* first = Open("A");
  Open("B");
  input->GiveFocus(first);
  PressBack();
  PressBack();
  EXPECT_EQ(closed, (std::vector<std::string>{"A", "B"}));
  EXPECT_FALSE(input->IsUIWithFocus());
}

TEST_F(Focuses, CloseFocusStackStartsWithOldestScreen) {
  Open("A");
  Open("B")->leaves = false;
  Open("C");
  input->CloseFocusStack();
  EXPECT_EQ(closed, (std::vector<std::string>{"A!", "B!", "C!"}));
  EXPECT_TRUE(input->IsUIWithFocus()) << "B did not leave";
  input->ResetFocusAfterResync();
  EXPECT_FALSE(input->IsUIWithFocus());
}

TEST_F(Focuses, NewScreenEndsTextInput) {
  TextInput* field = SceneObject::New("Field", &SceneObject::New("Canvas")->Add<Canvas>()->Owner())->Add<TextInput>();
  TestFocus* screen = Open("A");
  field->Focus();
  input->GiveFocus(screen);
  EXPECT_TRUE(field->Focused());
  Open("B");
  EXPECT_FALSE(field->Focused());
}

TEST_F(Focuses, BackKeySkipsDestroyedScreens) {
  Open("A");
  DestroyNow(&Open("B")->Owner());
  PressBack();
  EXPECT_EQ(closed, std::vector<std::string>{"A"});
}

TEST(BackKey, ClosesScreensThenAsksToQuit) {
  TestGame game;
  const auto top = [&] {
    game.Settle();
    return TestScreen(dynamic_cast<Component*>(game.Input().UIWithFocus().Get()));
  };
  const Ref<LocalizationText> text = New<LocalizationText>("Screens", "SellCrystal");
  QorvPlatformMessageBox::QorvOK(text);
  const TestScreen first = top();
  QorvPlatformMessageBox::QorvOK(text);
  const TestScreen second = top();
  TestGame::PressBack();
  EXPECT_EQ(top().Top(), first.Top());
  EXPECT_FALSE(second.IsOpen());
  TestGame::PressBack();
  EXPECT_FALSE(top().IsOpen());
  TestGame::PressBack();
  const TestScreen question = top();
  EXPECT_EQ(question.Text("Title"), "Leave the game?");
  TestGame::PressBack();  // the message box cannot be closed by the back key
  EXPECT_EQ(top().Top(), question.Top());
  EXPECT_THAT(Device::Actions(), testing::IsEmpty());
  question.Press("Buttons/Go");
  EXPECT_THAT(Device::Actions(), testing::ElementsAre(DeviceAction{DeviceAction::Quit, ""}));
}

TEST(BackKey, ReportsEndOfSessionOnce) {
  TestGame game;
  TestGame::PressBack();
  game.Settle();
  TestScreen(dynamic_cast<Component*>(game.Input().UIWithFocus().Get())).Press("Buttons/Go");
  FrameLoop::SetPaused(true);  // before the program ends
  Analytics::Get().Shutdown();
  const auto kept = Platform::BackupFile::Load();
  ASSERT_TRUE(kept);
  std::vector<std::string> ends;
  for (const Platform::Event& event : *kept) {
    if (event.m_formatType == "SESSIONEND") ends.push_back(event.GetJsonDataString());
  }
  EXPECT_THAT(ends, testing::ElementsAre(R"({"type":2})"));
}

// --- Unit deployment ---

struct Deployment : InputManagerTest {
  void AddZone(IntVector2 a_tile, DeploymentType a_type) {
    zones.push_back(New<DeploymentZone>(a_tile, a_tile, a_type, 0, static_cast<int32_t>(zones.size())));
    town.town->DeploymentGrid->AddDeploymentZone(zones.back().Get());
  }
  std::vector<Ref<DeploymentZone>> zones;
  bool isSuppressed = false;

  Deployment() { town.town->DeploymentGrid = New<DeploymentGrid>(*town.data, 4); }
};

TEST_F(Deployment, MovesTapNextToZoneToItsEdge) {
  AddZone({0, 0}, DeploymentType::Deployable);
  const std::pair<Vector3, Vector3> cases[] = {
      {{-5, 0, 5}, {1, 0, 5}}, {{4, 0, 5}, {4, 0, 5}}, {{15, 0, 15}, {10, 0, 10}}, {{-10.5f, 0, 0}, {1, 0, 0}}};
  for (const auto& [tap, place] : cases) {
    Vector3 point = tap;
    EXPECT_TRUE(input->IsPositionDeployable(point, 11, isSuppressed));
    EXPECT_EQ(point, place);
    EXPECT_FALSE(isSuppressed);
  }
  Vector3 far(-11, 0, 5);
  EXPECT_FALSE(input->IsPositionDeployable(far, 11, isSuppressed));
}

TEST_F(Deployment, PrefersOpenZoneOverNearerSuppressedZone) {
  AddZone({-1, 0}, DeploymentType::Suppressible);
  Vector3 point(-2, 0, 5);
  EXPECT_TRUE(input->IsPositionDeployable(point, 11, isSuppressed));
  town.town->DeploymentZonesSuppressed = true;
  EXPECT_FALSE(input->IsPositionDeployable(point, 11, isSuppressed));
  EXPECT_TRUE(isSuppressed);
  AddZone({0, 0}, DeploymentType::Deployable);
  EXPECT_TRUE(input->IsPositionDeployable(point, 11, isSuppressed));
  EXPECT_EQ(point, Vector3(1, 0, 5));
}

// --- Buildings ---

struct Buildings : InputManagerTest {
  SceneObject* object = SceneObject::New("House");
  std::vector<std::string> happened;

  Buildings() {
    const Ref<PlayerData> player = New<PlayerData>();
    player->Town = town.data;
    GameInstance& game = *Current::Game();
    game.Player = New<PlayerInstance>(player, &game, "");
    const Ref<BuildingInstance> house = town.Place(TestTown::House2, {0, 0});
    object->SetTag(std::string(ClientConstants::TAG_BUILDING));
    auto* view = object->Add<BuildingRenderBehavior>();
    view->ChatNode = SceneObject::New("ChatNode", object);
    view->InitializeBuildingData(*house);
    Touchable("Walls", ClientConstants::TAG_BUILDING, ClientConstants::LAYERMASK_BUILDING, {0, 5, 0}, {22, 10, 22},
              object);
    InputManager::BuildingSelected.Add(input, [&] { happened.push_back("selected"); });
    InputManager::BuildingMoving.Add(input, [&] { happened.push_back("moving"); });
  }
};

// RoadBuilder can replace a wall with a gate, which has its own view.
TEST_F(Buildings, DeselectsBuildingWhoseViewWasReleased) {
  input->OnBuildingSelected(object, false);
  ASSERT_TRUE(input->SelectedObject());
  object->Get<BuildingRenderBehavior>()->DestroyBuilding();
  input->DeselectCurrentObject();
  EXPECT_FALSE(input->SelectedObject());
}

TEST_F(Buildings, IgnoresTapsThroughDisappearingButton) {
  SceneObject* canvas = SceneObject::New("Canvas");
  canvas->Add<Canvas>();
  SceneObject* button = SceneObject::New("Button", canvas);
  button->Add<Picture>();
  button->Rect()->SetSizeDelta({400, 400});
  Frames(1);
  const Vector2 finger = Pixel({0, 5, 0});
  Press(finger);
  button->SetActive(false);
  Release(finger);
  EXPECT_THAT(happened, testing::IsEmpty());
  Press(finger);
  Release(finger);
  EXPECT_THAT(happened, testing::IsEmpty()) << "whoever taps twice means the button";
  Seconds(0.5f);
  Press(finger);
  Release(finger);
  EXPECT_THAT(happened, testing::ElementsAre("selected"));
}

TEST_F(Buildings, LongPressStartsMovingBuilding) {
  const Vector2 finger = Pixel({0, 5, 0});
  Press(finger);
  Seconds(1);
  EXPECT_THAT(happened, testing::IsEmpty()) << "at level 1 nobody moves his town";
  Release(finger);  // counts as a tap
  input->DeselectCurrentObject();
  happened.clear();
  town.data->XP = New<Experience>(2);
  Press(finger);
  Seconds(0.6875f);
  EXPECT_THAT(happened, testing::IsEmpty());
  Frames(1);
  EXPECT_THAT(happened, testing::ElementsAre("selected", "moving"));
  EXPECT_EQ(input->SelectedObject(), object);
  EXPECT_TRUE(input->IsMovingBuilding());
  Seconds(1);
  EXPECT_EQ(happened.size(), 2u);
}

TEST_F(Buildings, ReleasesBuildingAfterLongPress) {
  town.data->XP = New<Experience>(2);
  const Vector2 finger = Pixel({0, 5, 0});
  Press(finger);
  Seconds(1);
  input->WaitForRelease();  // called when the panel of the selected building closes
  for (const float way : {30.0f, 200.0f}) Move(finger + Vector2(way, 0));
  const Vector3 place = object->Position();
  EXPECT_NE(place, Vector3::Zero);
  Release(finger + Vector2(200, 0));
  EXPECT_FALSE(input->DraggedObject);
  const Vector2 free = finger - Vector2(600, 0);
  Press(free);
  for (int i = 0; i < 2; ++i) Move(free + Vector2(0, 100));
  EXPECT_EQ(object->Position(), place);
  EXPECT_NE(Focus(), Vector3::Zero);
}

TEST_F(Buildings, IgnoresCancelledTouch) {
  Press(Pixel({0, 5, 0}));
  Input::ReleaseAll();  // the window has lost the focus
  Frames(2);
  EXPECT_THAT(happened, testing::IsEmpty());
}

TEST_F(Buildings, LastFingerOfPinchDoesNotTap) {
  const Vector2 finger = Pixel({0, 5, 0});
  const Vector2 other = finger + Vector2(300, 0);
  for (const float way : {40.0f, 0.0f}) {
    Press(finger);
    Input::FingerDown(2, other);
    Frames(2);
    Input::FingerMove(2, other + Vector2(way, 0));
    Frames(2);
    Input::FingerUp(2, other + Vector2(way, 0));
    Frames(3);
    Release(finger);
    EXPECT_EQ(happened.size(), way > 0 ? 0u : 1u) << "two overlapping taps are not a pinch";
  }
}

TEST_F(Buildings, DragsMovedBuildingOutOfAnother) {
  town.data->XP = New<Experience>(2);
  SceneObject* hall = SceneObject::New("Hall");
  Touchable("Walls", ClientConstants::TAG_BUILDING, ClientConstants::LAYERMASK_BUILDING, {0, 10, 0}, {40, 20, 40},
            hall);
  input->OnBuildingSelected(object, false);
  input->OnBuildingMoving(object);
  const Vector3 before = object->Position();
  const Vector2 finger = Pixel({0, 5, 0});
  Press(finger);
  Move(finger + Vector2(100, 0));
  Move(finger + Vector2(200, 0));
  EXPECT_EQ(input->DraggedObject, object);
  EXPECT_NE(object->Position(), before);
}

}  // namespace
}  // namespace qorv
