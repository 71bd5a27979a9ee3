// The buildings of a town on screen, as a fight and the player's finger change them.
#include <gtest/gtest.h>

#include "client/buildings/BuildingDataRenderController.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/town/TestTownScene.h"
#include "engine/view/MeshDrawn.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/town/BuildingData.h"
#include "simulation/town/BuildingInstance.h"
#include "simulation/town/BuildingTileOccupant.h"
#include "simulation/town/GridData.h"

namespace qorv {
namespace {

bool IsSeen(const BuildingRenderBehavior& a_view) {
  for (const MeshDrawn* mesh : a_view.Owner().GetAllInChildren<MeshDrawn>()) {
    if (mesh->Owner().Name() == "Body") return mesh->Enabled();
  }
  return false;
}

TEST(BuildingViews, EachBuildingOfTheTownStandsWhereTheGridHasIt) {
  TestTownScene scene;
  scene.Load();
  const auto buildings = scene.Game().CurrentTown->Data->Grid->GetBuildings(true);
  ASSERT_FALSE(buildings.empty());
  for (const Ref<BuildingTileOccupant>& building : buildings) {
    BuildingInstance& instance = *building->BuildingInstance();
    const BuildingRenderBehavior* view = BuildingRenderBehavior::Of(instance);
    ASSERT_TRUE(view) << instance.DebugName();
    EXPECT_EQ(view->Instance(), &instance);
    const Vector3 wanted = instance.GetWorldGridPos().ToVector();
    EXPECT_LT(Distance(view->Owner().Position(), wanted), 0.01f) << instance.DebugName();
  }
}

TEST(BuildingViews, AFallenBuildingIsRubbleOnceAndStandsAgain) {
  TestTownScene scene;
  scene.Load();
  BuildingInstance& house = *scene.Game().CurrentTown->Data->Grid->GetBuildings(false).front()->BuildingInstance();
  BuildingRenderBehavior& view = *BuildingRenderBehavior::Of(house);
  view.RefreshAppearance(true);
  const int parts = view.Owner().ChildCount();
  house.HP = 0;
  view.RefreshAppearance(false);
  const int fallen = view.Owner().ChildCount();
  view.RefreshAppearance(false);
  EXPECT_EQ(view.Owner().ChildCount(), fallen);
  EXPECT_FALSE(IsSeen(view));
  house.HP = house.MaxHP();
  view.RefreshAppearance(false);
  EXPECT_TRUE(IsSeen(view));
  EXPECT_EQ(view.Owner().ChildCount(), parts);
}

TEST(BuildingViews, TurnsAreKeptAsWholeDegrees) {
  TestTownScene scene;
  scene.Load();
  BuildingInstance& house = *scene.Game().CurrentTown->Data->Grid->GetBuildings(false).front()->BuildingInstance();
  for (const int32_t turns : {0, 1, 2, 3}) {
    BuildingRenderBehavior::Of(house)->SetBuildingRotationFromIndex(turns);
    EXPECT_EQ(house.Data->m_buildingRotation, turns * 90);
  }
}

TEST(BuildingViews, AStoredTurnOutlivesTheFirstView) {
  TestTownScene scene;
  scene.Load();
  const Ref<BuildingData> data = BuildingData::CreateBuilding(2, nullptr);
  data->m_buildingRotation = 270;
  const Ref<BuildingInstance> house = New<BuildingInstance>(data, &scene.Game());
  house->InitializeBuildingObject({0, 0}, false, false);
  ASSERT_TRUE(BuildingRenderBehavior::Of(house.Get()));
  EXPECT_EQ(data->m_buildingRotation, 270);
  EXPECT_EQ(house->QuarterTurns(), 3);
}

}  // namespace
}  // namespace qorv
