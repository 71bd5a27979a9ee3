// The views of buildings, in the town and in battles.
#include <gtest/gtest.h>

#include <cmath>

#include "client/buildings/BuildingDataRenderController.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/buildings/BuildingTints.h"
#include "client/buildings/PlacementManager.h"
#include "client/combat/TintCurveBehaviour.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/view/MeshDrawn.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "tests/client/town/TestTownScene.h"

namespace qorv {
namespace {

bool IsSeen(const BuildingRenderBehavior& a_view) {
  for (const MeshDrawn* mesh : a_view.Owner().GetAllInChildren<MeshDrawn>()) {
    if (mesh->Owner().Name() == "Body") return mesh->Enabled();
  }
  return false;
}

TEST(BuildingViews, ViewsMatchGridPositions) {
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

TEST(BuildingViews, ShowsRubbleOnceAndRestoresBuilding) {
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

TEST(BuildingViews, StoresRotationAsWholeDegrees) {
  TestTownScene scene;
  scene.Load();
  BuildingInstance& house = *scene.Game().CurrentTown->Data->Grid->GetBuildings(false).front()->BuildingInstance();
  for (const int32_t turns : {0, 1, 2, 3}) {
    BuildingRenderBehavior::Of(house)->SetBuildingRotationFromIndex(turns);
    EXPECT_EQ(house.Data->m_buildingRotation, turns * 90);
  }
}

TEST(BuildingViews, KeepsStoredRotationWhenViewIsCreated) {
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

// Places a building and the buildings that are linked to it, as from a card of the town editor.
PlacementManager::BuildingGroup Place(BuildingTemplate& a_kind) {
  PlacementManager& placement = PlacementManager::Get();
  const PlacementManager::BuildingGroup group = placement.CreateAllBuildingDataAndInstances(&a_kind);
  EXPECT_TRUE(placement.TryPositionBuildingGroup(group, {}, false, false));
  return group;
}

TEST(BuildingViews, CreatesEachCombatEffectOnce) {
  TestTownScene scene;
  scene.Load();
  const Ref<GameDataContainer> settings = Content::Load<GameDataContainer>("Settings/GameData");
  scene.client->Type().FindField("m_gameDataContainer")->Set(scene.client, Value(settings));
  BuildingTemplate& kind = *BuildingManager::Get().FindBuilding(1);
  kind.Dimension = {4, 4};
  BuildingInstance& house = *Place(kind).front();
  BuildingRenderBehavior& view = *BuildingRenderBehavior::Of(house);
  const std::string dome = "Shield " + house.DebugName();
  view.OnShieldApplied();
  const SceneObject* shield = Scenes::Find(dome);
  ASSERT_TRUE(shield);
  for (const char* node : {"ImpactNode_5_0", "ImpactNode_5_1"}) {
    ASSERT_TRUE(shield->FindChild(node)) << node;
    EXPECT_FLOAT_EQ(shield->FindChild(node)->LocalPosition().y, 2.5f);
  }
  EXPECT_FALSE(shield->FindChild("ImpactNode_5_2"));
  EXPECT_TRUE(shield->FindChild("ImpactNode_Top"));
  view.OnShieldRemoved();
  scene.Frames(1);
  EXPECT_FALSE(Scenes::Find(dome));

  const int parts = view.ChatNode->ChildCount();
  view.DisplayStunnedFX();
  view.DisplayStunnedFX();
  EXPECT_EQ(view.ChatNode->ChildCount(), parts + 1);
  house.HP = 0;
  view.RefreshAppearance(true);
  view.RefreshAppearance(true);
  scene.Frames(1);
  EXPECT_EQ(view.ChatNode->ChildCount(), parts);
  EXPECT_FALSE(view.TintCurve()->IsTintCurvePlayingOrSuspended("Stun"));
}

// The town is hidden while a map or a full screen covers it.
TEST(BuildingViews, GateClosesWhileTownIsHidden) {
  TestTownScene scene;
  scene.Load();
  constexpr int32_t c_gate = 1305;
  const Ref<BuildingData> data = BuildingData::CreateBuilding(c_gate, nullptr);
  const Ref<BuildingInstance> gate = New<BuildingInstance>(data, &scene.Game());
  gate->InitializeBuildingObject({0, 0}, false, false);
  BuildingRenderBehavior& view = *BuildingRenderBehavior::Of(gate.Get());
  const SceneObject* door = nullptr;
  for (const MeshDrawn* mesh : view.Owner().GetAllInChildren<MeshDrawn>()) {
    if (mesh->Owner().Name() == "LeftDoor") door = &mesh->Owner();
  }
  ASSERT_TRUE(door);
  const auto isShut = [door] { return std::abs(door->LocalRotation().y) < 0.01f; };
  scene.Frames(1);
  ASSERT_TRUE(isShut());

  for (const bool isPassedUnseen : {false, true}) {
    view.AnimateGate();
    scene.Frames(20);
    EXPECT_FALSE(isShut());
    view.Owner().SetActive(false);
    if (isPassedUnseen) view.AnimateGate();
    scene.Frames(100);
    view.Owner().SetActive(true);
    scene.Frames(2);
    EXPECT_TRUE(isShut());
  }
  view.AnimateGate();
  scene.Frames(20);
  EXPECT_FALSE(isShut());
  scene.Frames(100);
  EXPECT_TRUE(isShut());
}

// A tower with two linked buildings. The shipped data contains no such tower.
struct LinkedTower {
  explicit LinkedTower(const char* a_function) {
    BuildingManager& buildings = BuildingManager::Get();
    const auto node = New<BuildingTemplate>();
    node->TemplateID = 9001;
    node->Function = "TowerSupport";
    node->Dimension = {3, 3};
    node->DefaultAppearanceID = 2;
    node->HealthProgression = {100};
    buildings.Manifest->BuildingTemplates.push_back(node);
    buildings.Manifest->OnPostLoad();
    const auto tower = New<TowerDataTemplate>();
    tower->TemplateID = 9002;
    tower->Function = a_function;
    tower->Dimension = {2, 2};
    tower->DefaultAppearanceID = 1101;
    tower->m_targetingCategory = Enums::TARGETINGCATEGORY::DEFENSE;
    tower->m_healthAtLevel = {100};
    tower->m_maxRange = FixedValue(22);
    tower->SupportBuildingTemplateID = node->TemplateID;
    tower->m_numCopies = 2;
    buildings.m_towerdataManifest->TowerDataTemplates.push_back(tower);
    buildings.m_towerdataManifest->OnPostLoad();
    group = Place(*tower);
  }
  SceneObject* Ring(size_t a_member) const {
    const auto* tint = View(a_member).Owner().GetInChildren<RangeIndicatorTintBehaviour>();
    return tint ? &tint->Owner() : nullptr;
  }
  BuildingRenderBehavior& View(size_t a_member) const { return *BuildingRenderBehavior::Of(*group.at(a_member)); }

  PlacementManager::BuildingGroup group;
};

TEST(BuildingViews, ShowsArtilleryRangeAroundNodes) {
  TestTownScene scene;
  SceneObject::Clone(*Content::Load<SceneObject>("Looks/Tints"));
  scene.Load();
  const LinkedTower artillery("ArtilleryDefenseTower");
  artillery.View(1).SetRenderControllerSelected();
  EXPECT_TRUE(artillery.View(0).BuildingDataRenderController->IsSelected());
  EXPECT_FALSE(artillery.Ring(0));
  for (const size_t node : {1, 2}) {
    ASSERT_TRUE(artillery.Ring(node)) << node;
    EXPECT_FLOAT_EQ(artillery.Ring(node)->LocalScale().x, 4);
  }
}

TEST(BuildingViews, MarksTilesAroundSatelliteNodes) {
  TestTownScene scene;
  scene.Load();
  const LinkedTower satellite("SatelliteTower");
  SceneObject& node = satellite.View(1).Owner();
  const int parts = node.ChildCount();
  satellite.View(0).SetRenderControllerSelected();
  ASSERT_EQ(node.ChildCount(), parts + 1);
  const Vector3 size = node.Child(parts)->FindChild("Quad")->LocalScale();
  EXPECT_EQ(size, Vector3(55, 55, 1));
}

}  // namespace
}  // namespace qorv
