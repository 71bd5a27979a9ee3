#include "client/combat/TowerTurrets.h"

#include "client/town/TownClientManager.h"
#include "driver/TestClock.h"
#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "platform/scene/Transform_Extension.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/TowerControl.h"
#include "tests/simulation/units/TestBattle.h"

namespace qorv {
namespace {

struct TurretTest : testing::Test {
  TestClock clock;
  SceneObject* yaw = SceneObject::New("Yaw");
  SceneObject* pitch = SceneObject::New("Pitch", yaw);
  Turret turret;

  TurretTest() { turret.SetNodes(yaw, pitch); }
  void Ticks(int a_count) {
    for (int i = 0; i < a_count; ++i) turret.UpdateTick();
  }
};

}  // namespace

TEST_F(TurretTest, RotatesInShorterDirectionAtGivenSpeed) {
  turret.SetAngles(0, 170);
  turret.Turn(0, -170, 90);
  Ticks(3);
  EXPECT_NEAR(turret.Yaw(), 179, 0.001f);
  EXPECT_NEAR(yaw->LocalAngles().y, -179, 0.001f);
  Ticks(3);
  EXPECT_TRUE(turret.IsTurning());
  Ticks(1);
  EXPECT_FALSE(turret.IsTurning());
  EXPECT_NEAR(turret.Yaw(), 190, 0.001f);
}

TEST_F(TurretTest, CanChangeTargetWhileRotating) {
  turret.Turn(1, 0, 90);
  Ticks(2);
  EXPECT_TRUE(turret.IsTurning());
  turret.Turn(10, 0, 90);
  Ticks(4);
  EXPECT_NEAR(turret.Pitch(), 10, 0.001f);
  EXPECT_NEAR(pitch->LocalAngles().x, -10, 0.001f);  // upwards
  turret.Turn(40, 40, 90);
  turret.Jump(0, 0);
  EXPECT_EQ(yaw->LocalAngles().y, 0);
  EXPECT_FALSE(turret.IsTurning());
}

// Uses a shipped tower model in a simulated battle.
TEST(TowerViewsTest, TowerRotatesFiresAndResetsAfterBattle) {
  TestClock clock;
  Content::SetFolder("content");
  TestBattle battle;
  TowerDataTemplate& kind = battle.AddTowerKind(5);
  kind.m_maxRotSpeed = 360;
  battle.RecordTower(5, {0, 0});
  battle.AddUnitKind(1);
  battle.Load();
  const Ref<BuildingInstance> building = battle.BuildingAt({0, 0});
  SceneObject* tower = SceneObject::Clone(*Content::Load<SceneObject>("Looks/Towers/Repeater"));
  auto* view = tower->Add<GunTowerClientData>();
  clock.Frames(1);
  view->Initialize(*building->TowerControl);
  view->StartCombat();
  view->Activate();
  clock.Frames(2);
  EXPECT_TRUE(view->AnimatorPlayingClip("Active"));
  const SceneObject* turned = TransformUtils::FindNode(tower, "CODE_ROTATION");

  view->TurnToTarget(0, 90, 0);
  for (int i = 0; i < 9; ++i) view->UpdateTick();
  EXPECT_NEAR(turned->LocalAngles().y, 90, 0.01f);
  view->Fire(0);
  clock.Frames(1, 0.03f);
  EXPECT_TRUE(view->AnimatorPlayingClip("Attack"));

  view->EndCombat();
  EXPECT_NEAR(turned->LocalAngles().y, 0, 0.01f);
  clock.Frames(8);
  EXPECT_FALSE(view->AnimatorPlayingClip("Active"));
}

}  // namespace qorv
