// Towns on screen: the player's own after the start, those that he looks at, and his own again.
#include <gtest/gtest.h>

#include "client/camera/QorvSimCamera.h"
#include "client/town/TestTownScene.h"
#include "engine/scene/Scenes.h"

namespace qorv {
namespace {

void ExpectNear(Vector3 a_is, Vector3 a_wanted) {
  EXPECT_LT(Distance(a_is, a_wanted), 1e-4f) << a_is.x << " " << a_is.y << " " << a_is.z;
}

TEST(TownOnScreen, ThePlayersTownStandsAfterTheStart) {
  GTEST_SKIP() << "QorvSimClient::ProcessAnyDeepLinks";
  TestTownScene scene;
  int told = 0;
  scene.manager->RegisterOnPlayerLoadedEvent([&] { ++told; });
  EXPECT_TRUE(scene.manager->IsLoadingTown());
  EXPECT_FALSE(TownClientManager::PlayerLoaded);
  scene.Load();
  EXPECT_TRUE(TownClientManager::PlayerLoaded);
  EXPECT_EQ(told, 1);
  scene.manager->RegisterOnPlayerLoadedEvent([&] { ++told; });
  EXPECT_EQ(told, 2);

  EXPECT_EQ(scene.Game().CurrentTown, scene.Game().PlayerTown);
  constexpr float c_scale = 32 / 36.0f;
  ExpectNear(scene.Renderer().TownObject->LocalScale(), {c_scale, c_scale, c_scale});
  EXPECT_FALSE(scene.Renderer().DeploymentZonesVisible());
  EXPECT_FALSE(Scenes::Find("TileGrid(Clone)"));
  EXPECT_TRUE(Scenes::Find("ShapeCombine:Paint"));
  scene.Frames(3);
}

TEST(TownOnScreen, AnotherTownIsShownAndLeftAgain) {
  GTEST_SKIP() << "QorvSimClient::ProcessAnyDeepLinks";
  TestTownScene scene;
  scene.Load();
  scene.manager->PreviewTown(TestTownScene::Foreign(40, 36));
  scene.Load();
  EXPECT_EQ(scene.manager->TownMode(), TownMode::PvP);
  ExpectNear(scene.Renderer().TownObject->LocalScale(), {40 / 36.0f, 1, 1});
  ExpectNear(Scenes::Find("Outskirts(Clone)")->LocalScale(), {1, 40 / 36.0f, 40 / 36.0f});
  EXPECT_EQ(QorvSimCamera::Instance()->Loc().m_dist, 500);
  EXPECT_TRUE(scene.Renderer().DeploymentZonesVisible());
  EXPECT_TRUE(Scenes::Find("TileGrid(Clone)"));

  scene.manager->ReturnHome();
  scene.Load();
  EXPECT_EQ(scene.Game().CurrentTown, scene.Game().PlayerTown);
  EXPECT_FALSE(scene.Renderer().DeploymentZonesVisible());
  EXPECT_FALSE(Scenes::Find("TileGrid(Clone)"));
  scene.Frames(3);
}

}  // namespace
}  // namespace qorv
