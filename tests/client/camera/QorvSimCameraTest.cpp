#include "client/camera/QorvSimCamera.h"

#include <gtest/gtest.h>

#include "client/camera/CameraUpdateManager.h"
#include "client/camera/ScrollZoomer.h"
#include "engine/screen/Display.h"
#include "engine/view/Texture.h"
#include "foundation/types/Describe.h"
#include "simulation/ports/CameraPort.h"
#include "tests/client/TestView.h"

namespace qorv {
namespace {

struct QorvSimCameraTest : testing::Test, TestView {
  CameraSettings& settings = *camera->TownSettings();
  CameraLocation& Loc() const { return camera->Loc(); }

  void LookFrom(float a_distance) {
    Loc().m_dist = a_distance;
    camera->UpdateCameraTransform();
  }
  // Returns the number of frames until the camera stops moving.
  int FramesUntilStill() {
    int frames = 0;
    for (Vector3 before; before = Focus(), Frames(1), Focus() != before;) ++frames;
    return frames;
  }
};

TEST_F(QorvSimCameraTest, PitchIncreasesWithDistance) {
  for (const auto& [distance, pitch] : {std::pair(150.0f, 40.0f), {200.0f, 40.6667f}, {900.0f, 50.0f}}) {
    LookFrom(distance);
    EXPECT_NEAR(Loc().m_pitch, pitch, 0.001f);
    EXPECT_NEAR(Distance(camera->Owner().Position(), Focus()), distance, 0.01f);
  }
  settings.m_minDistance = settings.m_maxDistance = 150;
  LookFrom(200);
  EXPECT_EQ(Loc().m_pitch, 40) << "without a range nothing is divided by it";
}

TEST_F(QorvSimCameraTest, HorizontalFieldOfViewIsIndependentOfAspectRatio) {
  camera->ResetLocation(&Loc());
  for (const auto& [width, angle] : {std::pair(1600, 20.0f), {1200, 26.46f}, {1800, 17.82f}}) {
    Display::SetSize(width, 900);  // like rotating the device
    EXPECT_NEAR(eye->fieldOfView, angle, 0.01f);
  }
}

TEST_F(QorvSimCameraTest, DisabledCameraIgnoresDisplayRotation) {
  camera->SetEnabled(false);
  camera->Owner().SetPosition({1, 2, 3});
  Display::SetSize(640, 1136);
  EXPECT_EQ(camera->Owner().Position(), Vector3(1, 2, 3));
}

TEST_F(QorvSimCameraTest, LooksSteeplyAtMapInUprightPicture) {
  camera->ResetLocation(camera->CreateNewCameraLocation("Region", camera->RegionMapSettings()));
  for (const auto& [width, height, pitch] : {std::tuple(640, 1136, 60.0f), {1136, 640, Loc().m_pitch}}) {
    eye->SetTarget(CameraPicture::Make(width, height));
    camera->SetMinimumHeight(1);
    EXPECT_NEAR(camera->Owner().LocalAngles().x, pitch, 0.01f) << width;
  }
}

TEST_F(QorvSimCameraTest, FocusStaysInsideTownOrRegion) {
  camera->AdjustFocusPosition({5000, 0, -5000});
  EXPECT_NEAR(Focus().x, 154.458f, 0.001f);
  EXPECT_NEAR(Focus().z, -154.458f, 0.001f);
  camera->ResetLocation(camera->CreateNewCameraLocation("Region", camera->RegionMapSettings()));
  camera->AdjustFocusPosition({5000, 0, -5000});
  EXPECT_EQ(Focus(), Vector3(300, 0, -300));
}

TEST_F(QorvSimCameraTest, ReturnsFromOutsideTownWithoutJump) {
  camera->MoveGameCameraToPosition({200, 0, 0}, camera->Distance(), 0.1f);
  Frames(20);
  camera->AdjustFocusPosition({5, 0, 5});
  EXPECT_EQ(Focus(), Vector3(200, 0, 5));
  camera->AdjustFocusPosition({-5, 0, 0});
  EXPECT_EQ(Focus(), Vector3(195, 0, 5));
  camera->AdjustFocusPosition({-100, 0, 0});
  camera->AdjustFocusPosition({100, 0, 0});
  EXPECT_NEAR(Focus().x, 154.458f, 0.001f);
}

TEST_F(QorvSimCameraTest, ZoomsOutsideTownWithoutJump) {
  camera->MoveGameCameraToPosition({200, 0, 0}, 400, 0.1f);
  Frames(20);
  camera->AdjustZoom(-5);
  EXPECT_NEAR(Focus().x, 200, 1);

  Input::FingerDown(1, {700, 450});
  Input::FingerDown(2, {900, 450});
  for (const float moved : {0.0f, 1.0f, 2.0f}) {
    Input::FingerMove(2, {900 + moved, 450});
    Input::Run();
    camera->ProcessMultiTouch();
  }
  EXPECT_NEAR(Focus().x, 200, 1);
  camera->AdjustZoom(300);
  EXPECT_LT(Focus().x, 175) << "from farther away, it looks closer to the centre";
}

TEST_F(QorvSimCameraTest, PinchChangesDistanceButNotYaw) {
  LookFrom(400);
  const auto pinch = [&](Vector2 a_first, Vector2 a_second) {
    Input::FingerMove(1, a_first);
    Input::FingerMove(2, a_second);
    Input::Run();
    camera->ProcessMultiTouch();
  };
  Input::FingerDown(1, {700, 450});
  Input::FingerDown(2, {900, 450});
  pinch({700, 450}, {900, 450});
  EXPECT_EQ(camera->Distance(), 400) << "it begins";
  pinch({600, 450}, {1000, 450});
  EXPECT_EQ(camera->Distance(), 200);
  pinch({800, 250}, {800, 650});
  EXPECT_EQ(Loc().m_yaw, 135);
  pinch({0, 450}, {1600, 450});
  EXPECT_EQ(camera->Distance(), 150);
  pinch({800, 450}, {800, 450});
  EXPECT_EQ(camera->Distance(), 900);

  // Both fingers start at the same pixel.
  camera->EndMultiTouch();
  LookFrom(400);
  pinch({800, 450}, {800, 450});
  pinch({800, 450}, {800, 450});
  EXPECT_EQ(camera->Distance(), 400);
  pinch({700, 450}, {900, 450});
  pinch({600, 450}, {1000, 450});
  EXPECT_EQ(camera->Distance(), 200);
}

TEST_F(QorvSimCameraTest, InertiaLastsTenFrames) {
  Loc().m_focalGroundPoint.x += 1;
  Frames(1);
  EXPECT_NEAR(Focus().x, 1.782f, 0.001f);
  EXPECT_EQ(FramesUntilStill(), 9);

  Loc().m_focalGroundPoint.x += 1;
  camera->ResetLocation(camera->CreateNewCameraLocation("Elsewhere", nullptr));
  EXPECT_EQ(FramesUntilStill(), 0) << "not from one place to another";
}

TEST_F(QorvSimCameraTest, RestoresDistanceAfterZoomBetweenViews) {
  LookFrom(400);
  camera->ZoomInFromCurrentLocation();
  Seconds(1.25f);
  EXPECT_NEAR(camera->Distance(), 300, 0.1f);
  Seconds(1.25f - c_frame);
  EXPECT_NEAR(camera->Distance(), 202.5f, 0.1f);
  Frames(1);
  EXPECT_EQ(camera->Distance(), 400);
  EXPECT_EQ(camera->Mode(), CamMode::Normal);
}

TEST_F(QorvSimCameraTest, GuidedMoveContinuesAfterTargetIsDestroyed) {
  SceneObject* target = SceneObject::New("House");
  camera->MoveGameCameraToPosition(target, 0, -1);
  Seconds(0.5f);
  target->SetPosition({40, 0, 20});
  Frames(1);
  Destroy(target);
  Seconds(0.5f);
  EXPECT_EQ(Focus(), Vector3(40, 0, 20));
  EXPECT_EQ(camera->Distance(), 100);
}

TEST_F(QorvSimCameraTest, RaisesEventAfterReturnFromScriptedView) {
  int told = 0;
  camera->OnLerpComplete.Add(camera, [&] { ++told; });
  SceneObject* stage = SceneObject::New("Stage");
  stage->SetPosition({50, 0, 0});
  camera->SetPosition(nullptr, {0, 30, -60}, stage, {0, 5, 0}, 3);
  Seconds(2);
  EXPECT_EQ(camera->Owner().Position(), Vector3(0, 30, -60));
  EXPECT_NEAR(eye->fieldOfView, 60, 0.001f);
  Seconds(1);
  EXPECT_EQ(camera->Mode(), CamMode::LerpToNormal);
  EXPECT_EQ(Focus(), Vector3(50, 0, 0));
  Seconds(0.75f);
  EXPECT_NEAR(eye->fieldOfView, 20, 0.001f) << "it arrives earlier than it turns";
  EXPECT_EQ(told, 0);
  Seconds(0.5f);
  EXPECT_EQ(camera->Mode(), CamMode::Normal);
  EXPECT_EQ(told, 1);
}

TEST_F(QorvSimCameraTest, FollowsUnitUntilItIsDestroyed) {
  SceneObject* unit = SceneObject::New("Unit");
  unit->SetPosition({10, 0, 10});
  camera->SetFollow(unit, nullptr);
  unit->SetPosition({30, 0, 10});
  Seconds(60);
  const Vector3 away = camera->Owner().Position() - unit->Position();
  EXPECT_NEAR(Vector2(away.x, away.z).Magnitude(), 30, 0.5f);
  EXPECT_EQ(away.y, 25);
  Destroy(unit);
  Frames(2);
  EXPECT_EQ(camera->Mode(), CamMode::LerpToNormal);
  Seconds(2);
  EXPECT_EQ(camera->Mode(), CamMode::Normal);
  const Vector3 before = camera->Owner().Position();
  camera->AdjustFocusPosition({-20, 0, 0});
  CameraPort::Get().CancelFollow();  // called when the connection is lost; there is no unit view to cancel
  EXPECT_EQ(camera->Mode(), CamMode::Normal);
  EXPECT_EQ(camera->Owner().Position(), before - Vector3(20, 0, 0));
}

TEST_F(QorvSimCameraTest, StaysAtPositionAfterBattle) {
  settings.m_postCombatPosition = {0, 200, -300};
  CameraPort::Get().MoveToPostCombatPosition(FixedVector3::ZERO, false, 2);
  Seconds(1.96875f);
  EXPECT_LT(Distance(camera->Owner().Position(), settings.m_postCombatPosition), 8);
  Seconds(5);
  EXPECT_EQ(camera->Mode(), CamMode::LerpToPosition);
}

TEST_F(QorvSimCameraTest, FirstInstanceIsTheGameCamera) {
  const Ref<SceneObject> second = SceneObject::Clone(camera->Owner());
  Frames(1);
  EXPECT_EQ(QorvSimCamera::Instance(), camera);
  EXPECT_EQ(QorvSimCamera::MainCamera(), eye);
}

TEST(QorvSimCamera, VectorToAngleIsClockwise) {
  const std::pair<Vector2, float> cases[] = {{{1, 0}, 0},     {{1, -1}, 45},  {{0, -1}, 90},
                                             {{-1, -1}, 135}, {{-1, 0}, 180}, {{-1, 1}, 225},
                                             {{0, 1}, 270},   {{1, 1}, 315},  {{0, 0}, 0}};
  for (const auto& [way, angle] : cases) EXPECT_NEAR(QorvSimCamera::VectorToAngle(way), angle, 0.001f);
}

TEST_F(QorvSimCameraTest, ScrollZoomerZoomsSmoothly) {
  LookFrom(300);
  const Ref<ScrollZoomer> zoomer = New<ScrollZoomer>();
  zoomer->Zoom(0.5f);
  const float first = camera->Distance();
  EXPECT_NEAR(first, 300 - 300 * 0.4f / 4, 0.01f) << "16 frames in half a second";
  zoomer->Zoom(0.1f);
  Seconds(1);
  EXPECT_FALSE(zoomer->IsZooming());
  EXPECT_LT(camera->Distance(), first);
  EXPECT_GT(camera->Distance(), 150);
}

}  // namespace

class Marker final : public CameraUpdateBehaviour {
  QORV_TYPE(Marker, CameraUpdateBehaviour)
 public:
  Ref<SceneObject> hides;
  int turns = 0;
  void OnUpdateCamera(float a_deltaTime, const SceneObject& a_cameraTransform) override {
    CameraUpdateBehaviour::OnUpdateCamera(a_deltaTime, a_cameraTransform);
    ++turns;
    if (hides) hides->SetActive(false);
  }
};
QORV_DESCRIBE(Marker) {}

namespace {

TEST_F(QorvSimCameraTest, UpdatesAllMarkersWhileOneIsDisabled) {
  std::vector<Marker*> markers;
  for (const char* name : {"A", "B", "C", "D"}) markers.push_back(SceneObject::New(name)->Add<Marker>());
  markers[1]->hides = &markers[0]->Owner();
  Frames(1);
  for (const Marker* marker : markers) EXPECT_EQ(marker->turns, 1) << marker->Name();
  EXPECT_EQ(markers[3]->Owner().Rotation(), eye->Owner().Rotation());
  Frames(1);
  EXPECT_EQ(markers[0]->turns, 1);
  EXPECT_EQ(markers[3]->turns, 2);
}

}  // namespace
}  // namespace qorv
