// Showing the player's town after start-up, other towns, and returning home.
#include <gtest/gtest.h>

#include "analytics/attribution/AppsFlyerMarketing.h"
#include "client/camera/QorvSimCamera.h"
#include "client/combat/CombatIconDisplay.h"
#include "client/input/InputManager.h"
#include "client/town/OwnersColors.h"
#include "client/town/TownClientManager.h"
#include "client/town/TownLevelUpBehavior.h"
#include "engine/content/Content.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Display.h"
#include "engine/view/Camera.h"
#include "engine/view/Drawn.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/game/RandomManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/UnitViewPort.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/land/EnvironmentManager.h"
#include "simulation/town/land/EnvironmentTemplate.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/client/town/TestTownScene.h"

namespace qorv {
namespace {

void ExpectNear(Vector3 a_is, Vector3 a_wanted) {
  EXPECT_LT(Distance(a_is, a_wanted), 1e-4f) << a_is.x << " " << a_is.y << " " << a_is.z;
}

size_t Count(const char* a_name) {
  size_t count = 0;
  for (const SceneObject* object : Scenes::Roots()) count += object->Name() == a_name;
  return count;
}

TEST(TownOnScreen, ShowsPlayersTownAfterStartup) {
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

TEST(TownOnScreen, FightCatchesUpOnlyOnPause) {
  TestTownScene scene;
  scene.Load();
  FrameLoop::SetFocus(false);
  FrameLoop::SetPaused(true);
  FrameLoop::SetPaused(false);  // the window is visible again, but another one has the focus
  scene.Frames(60 * 30);
  GameLogicProcessManager& logic = *scene.Game().Logic;
  const int32_t before = logic.FrameNumber();
  scene.Game().Combat->CurrentStage = CombatManager::Stage::CombatUnderWay;
  FrameLoop::SetFocus(true);
  logic.Update(0);
  scene.Game().Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  EXPECT_LE(logic.FrameNumber(), before + 1);
}

// A town with 40 rows and 36 columns, and a hall of 4 x 4 tiles in the center.
Ref<TownData> TownWithHall() {
  constexpr int32_t c_hall = 1201;
  BuildingManager::Get().FindBuilding(c_hall)->Dimension = {4, 4};
  const Ref<TownData> town = TestTownScene::Foreign(40, 36, Enums::ENVITYPE::SWAMP);
  const Ref<BuildingData> hall = New<BuildingData>();
  hall->m_templateId = c_hall;
  hall->m_buildingId = 1;
  town->Grid->Buildings.push_back(hall);
  return town;
}

TEST(TownOnScreen, ShowsOtherTownAndReturnsHome) {
  TestTownScene scene;
  scene.Load();
  auto& lands = EnvironmentManager::Get().Manifest->EnvironmentTemplates;
  const Ref<EnvironmentTemplate> swamp = New<EnvironmentTemplate>(*lands.front());
  swamp->EnvironmentType = Enums::ENVITYPE::SWAMP;
  lands.push_back(swamp);

  scene.manager->PreviewTown(TownWithHall());
  EXPECT_TRUE(scene.manager->IsLoadingTown()) << "another land has to be loaded";
  scene.Load();
  EXPECT_EQ(scene.manager->TownMode(), TownMode::PvP);
  ExpectNear(scene.Renderer().TownObject->LocalScale(), {40 / 36.0f, 1, 1});
  ExpectNear(Scenes::Find("Outskirts(Clone)")->LocalScale(), {1, 40 / 36.0f, 40 / 36.0f});
  EXPECT_EQ(QorvSimCamera::Instance()->Loc().m_dist, 900);
  // The hall is not exactly in the center.
  ExpectNear(QorvSimCamera::Instance()->Loc().m_focalGroundPoint, {22 + 10, 0, 22 + 10});
  EXPECT_TRUE(scene.Renderer().DeploymentZonesVisible());
  EXPECT_TRUE(Scenes::Find("TileGrid(Clone)"));
  EXPECT_TRUE(Scenes::Find("ShapeCombine:Paint"));
  EXPECT_EQ(Count("Ground(Clone)"), 1u);

  scene.manager->ReturnHome();
  scene.Load();
  EXPECT_EQ(scene.Game().CurrentTown, scene.Game().PlayerTown);
  EXPECT_EQ(scene.manager->TownMode(), TownMode::Home);
  EXPECT_FALSE(scene.Renderer().DeploymentZonesVisible());
  EXPECT_FALSE(Scenes::Find("TileGrid(Clone)"));
  scene.Frames(3);
  EXPECT_EQ(Count("DeploymentZones(Clone)"), 0u);
}

TEST(TownOnScreen, ShowsDeploymentZoneInPortraitOrientation) {
  constexpr float c_front = (32 - 2 * DeploymentZone::DefaultDepth) * 0.5f * TownClientManager::c_tileSize;
  constexpr std::pair<int, int> c_displays[] = {{720, 1280}, {1080, 2340}, {768, 1024}};
  for (const auto& [width, height] : c_displays) {
    TestTownScene scene;
    scene.Load();
    Display::SetSize(width, height);
    scene.manager->PreviewTown(TestTownScene::Foreign(32, 32));
    scene.Load();
    QorvSimCamera::Instance()->ResetLocation(scene.Renderer().CameraLocation());
    const Vector3 seen = QorvSimCamera::MainCamera()->WorldToViewport({-c_front, 0, c_front});
    EXPECT_TRUE(seen.x > 0.2f && seen.x < 0.8f && seen.y > 0.2f && seen.y < 0.8f)
        << width << "x" << height << ": " << seen.x << " " << seen.y;
  }
}

TEST(TownOnScreen, ShowsOwnerByColor) {
  TestTownScene scene;
  scene.Load();
  const SceneObject& hall = *SceneObject::Clone(*Content::Load<SceneObject>("Looks/Buildings/TownHall"));
  const auto wears = [&](const char* a_material) {
    const Ref<Material> material = Content::Load<Material>(a_material);
    return std::ranges::any_of(hall.GetAllInChildren<Drawn>(true),
                               [&](const Drawn* a_drawn) { return a_drawn->SharedMaterial() == material; });
  };
  ShowOwner(hall, TargetableInstance::BattleSide::Defender);
  EXPECT_TRUE(wears("Looks/World/Own"));
  scene.manager->PreviewTown(TestTownScene::Foreign(32, 32));
  ShowOwner(hall, TargetableInstance::BattleSide::Defender);
  EXPECT_TRUE(wears("Looks/World/Foe"));
  EXPECT_FALSE(wears("Looks/World/Own"));
  ShowOwner(hall, TargetableInstance::BattleSide::Attacker);
  EXPECT_TRUE(wears("Looks/World/Own"));
}

TEST(TownOnScreen, DelaysDustUntilTownIsVisible) {
  TestTownScene scene;
  scene.Load();
  constexpr const char* c_large = "PlacementDust3(Clone)";
  scene.manager->PlayDustFXForBuilding(5, {});
  EXPECT_EQ(Count(c_large), 1u) << "the widest one stands for all that are wider";
  scene.manager->SetTownVisible(false);
  scene.manager->PlayDustFXForBuilding(3, {});
  EXPECT_EQ(Count(c_large), 1u);
  scene.manager->SetTownVisible(true);
  EXPECT_EQ(Count(c_large), 2u);
  scene.Frames(160);
  EXPECT_EQ(Count(c_large), 0u);

  scene.manager->PreviewTown(TestTownScene::Foreign(32, 32));
  scene.Load();
  scene.manager->PlayDustFXForBuilding(3, {});
  EXPECT_EQ(Count(c_large), 0u);
}

TEST(TownOnScreen, HidesUnitsInTownEditor) {
  TestTownScene scene;
  scene.Load();
  InputManager::Get().InMoveMode = true;
  scene.manager->SetTownVisible(false);  // a full screen opens above the town editor and closes again
  scene.manager->SetTownVisible(true);
  EXPECT_FALSE(TownClientManager::UnitContainer->Active());
  EXPECT_TRUE(TownClientManager::BuildingContainer->Active());
}

// A citizen's view that only has a chat node, where fireworks appear.
class NodeView : public Object, public CitizenView {
 public:
  SceneObject* GetChatNode() const override { return m_node.Get(); }

 private:
  Ref<SceneObject> m_node = SceneObject::New("ChatNode");
};
struct NodeViews : UnitViewPort {
  const Installation installed{*this};
  InterfaceRef<UnitView> AcquireView(int32_t) override { return New<NodeView>(); }
  void ReleaseView(UnitView&) override {}
};

TEST(TownOnScreen, SendsAndCelebratesNewLevels) {
  NodeViews views;
  TestTownScene scene;
  scene.Load();
  scene.Frames(1);
  AttributionStandIn attribution;
  QVClientMarketing::Get().GetMarketingObject<AppsFlyerMarketing>()->StartTracking();

  TownInstance& town = *scene.Game().PlayerTown;
  town.Data->XP->OnChanged({Experience(3), Experience(5)});
  const auto& actions = ServerActionManager::Get().WaitingActions();
  EXPECT_EQ(std::ranges::count_if(actions, [](const auto& a) { return As<LevelPlayerAction>(a.Get()) != nullptr; }), 1);
  ASSERT_EQ(attribution.events.size(), 1u);
  EXPECT_EQ(attribution.events[0].name, "af_level_achieved");
  EXPECT_EQ(attribution.events[0].values, (AttributionSdk::Values{{"af_level", "5"}}));
  EXPECT_EQ(town.Data->MaxActiveCitizens, TownDataManager::Get().FindTownData(5)->m_maxActiveCitizens);
  ASSERT_GT(town.ActiveCitizens().size(), 0u);
  EXPECT_EQ(Count("Firework(Clone)"), town.ActiveCitizens().size());

  RandomManager same = *scene.Game().Random;
  TownLevelUpBehavior::Instance()->CelebrateTownLevelUp();
  for (size_t i = 0; i < town.ActiveCitizens().size(); ++i) same.NextInt(0, 1);
  EXPECT_EQ(scene.Game().Random->NextInt(0, 1000000), same.NextInt(0, 1000000)) << "one draw for each firework";

  town.Data->XP = New<Experience>(5);  // the server sends the same level again
  TownClientManager::Get().ReloadPlayerTown();
  scene.Game().PlayerTown->Data->XP->OnChanged({Experience(5), Experience(6)});
  EXPECT_EQ(attribution.events.size(), 2u);
}

TEST(TownOnScreenInBattle, ShowsIconForTapOnSuppressedZone) {
  TestTownScene scene;
  scene.Load();
  scene.Renderer().ShowDeploymentZones();
  InputManager::Get().HandleIncorrectUnitPlacement({3, 0, 4}, true);
  const auto icons = Scenes::All<StatusEffectContainer>();
  ASSERT_EQ(icons.size(), 1u);
  EXPECT_EQ(icons[0]->Owner().Position(), Vector3(3, 10, 4));
  scene.Frames(60);
  EXPECT_FALSE(icons[0]->Owner().Shown());
}

}  // namespace
}  // namespace qorv
