// Tests steps that move the camera to something and back.
#include "tutorial/staging/CameraActions.h"

#include "client/camera/QorvSimCamera.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tests/client/town/TestTownScene.h"
#include "tests/tutorial/Authored.h"

namespace qorv {
namespace {

struct CameraActionsTest : testing::Test {
  TestTownScene scene;
  QorvSimCamera* camera = nullptr;

  CameraActionsTest() {
    scene.Load();
    scene.Frames(100);  // until the camera has arrived
    camera = QorvSimCamera::Instance();
  }
};

}  // namespace

TEST_F(CameraActionsTest, KeepsViewUntilCleanUp) {
  const Ref<CameraSettings> settings = camera->Loc().m_settings;
  const float minPitch = settings->m_minPitch, maxPitch = settings->m_maxPitch;
  const auto step = Authored<SetCameraTransformAction>(
      R"({"m_focalPoint": {"x": 50, "z": 20}, "m_rotation": {"x": 70, "y": 90}, "m_distance": 300})");
  ASSERT_TRUE(step->CanStart());
  step->Start();
  scene.Frames(10);
  EXPECT_EQ(camera->Distance(), 300);
  EXPECT_NEAR(camera->Owner().Angles().x, 70, 0.01f);
  EXPECT_EQ(camera->Loc().m_focalGroundPoint, Vector3(50, 0, 20));
  step->CleanUp();
  EXPECT_EQ(settings->m_minPitch, minPitch);
  EXPECT_EQ(settings->m_maxPitch, maxPitch);
}

TEST_F(CameraActionsTest, MovesToStarBuildingAndBack) {
  const BuildingInstance* star = nullptr;
  for (const Ref<BuildingTileOccupant>& tile : scene.Game().CurrentTown->Data->Grid->GetBuildings(false)) {
    if (tile->BuildingInstance() && tile->BuildingInstance()->Data->StarBuilding()) star = tile->BuildingInstance();
  }
  ASSERT_TRUE(star);
  camera->AdjustFocusPosition({0, 0, 0});
  scene.Frames(30);
  const Vector3 home = camera->Loc().m_focalGroundPoint;
  const float distance = camera->Distance();

  const auto step = Authored<ZoomInOnStarBuildingTargetAction>(R"({"m_length": 0.5, "m_distance": 260})");
  ASSERT_TRUE(step->CanStart());
  step->Start();
  scene.Frames(30);
  EXPECT_EQ(step->CheckResult(nullptr), StatefulAction::Succeeded);
  EXPECT_LT(Distance(camera->Loc().m_focalGroundPoint, star->ViewTransform()->Position()), 20);
  EXPECT_NEAR(camera->Distance(), 260, 1);
  step->CleanUp();
  scene.Frames(30);
  EXPECT_LT(Distance(camera->Loc().m_focalGroundPoint, home), 1);
  EXPECT_NEAR(camera->Distance(), distance, 1);
  step->CleanUp();  // a second call must not move the camera
  scene.Frames(30);
  EXPECT_LT(Distance(camera->Loc().m_focalGroundPoint, home), 1);
}

}  // namespace qorv
