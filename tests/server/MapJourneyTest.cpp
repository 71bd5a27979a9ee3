// A player's way from his town over the maps into a fight and home again, by fingers alone.
#include <gtest/gtest.h>

#include "assets/AssetFactory.h"
#include "client/start/QorvSimClient.h"
#include "client/town/TownClientManager.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/content/Content.h"
#include "engine/device/Network.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "server/LocalServer.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "support/TestGameServer.h"
#include "support/TestScreens.h"
#include "ui/base/LoadingScreen.h"
#include "ui/base/MainUICanvas.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

struct MapJourneyTest : testing::Test {
  const DateTime now = Clock::Utc();  // as the server has it
  TestClock clock;
  LocalServer server;

  MapJourneyTest() {
    clock.SetUtc(now);
    Network::SetKind(NetworkKind::Local);
    Files::Replace(Folders::Data() + "/layers.json", Files::Read("content/data/layers.json"));
    Content::SetFolder("content");
    AssetFactory::Instance();
    Scenes::Load("MainMenu");
    TestGameServer::Frames([] { return !QorvSimClient::HasInstance() || !QorvSimClient::Game()->Player; });
    TestGameServer::Pass(5);
  }

  static WorldMapClientManager& Map() { return *WorldMapClientManager::Instance(); }
  static TestScreen Buttons() { return TestScreen(TownHUDUI::Instance()); }
  // Until nothing covers the game any more.
  template <class Test>
  static void Wait(Test a_waits) {
    TestGameServer::Frames(a_waits);
    TestGameServer::Frames([] { return !LoadingScreen::IsHidden(); });
    TestGameServer::Pass(4);  // the camera arrives
  }
  static void Tap(const SceneObject& a_place) {
    const Vector2 at = Camera::Main()->WorldToPixel(a_place.Position()).XY();
    Input::FingerDown(1, at);
    TestGameServer::Step(0.05f);
    Input::FingerUp(1, at);
    TestGameServer::Step(0.05f);
  }
};

}  // namespace

TEST_F(MapJourneyTest, FromTheTownIntoAFightAndHome) {
  Buttons().Press("Attack");
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_WORLD);

  Tap(Map().WorldMapObject()->GetRegion(1)->Owner());
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  ASSERT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);

  const RegionMap& region = *Map().CurrentRegion()->RegionMap();
  Tap(*region.GetPOINode(1)->Owner().FindChild("Touch"));
  const CombatManager& combat = *QorvSimClient::Game()->Combat;
  Wait([&] { return !combat.LastPOI() || Map().MapIsOpen(); });
  ASSERT_TRUE(combat.LastPOI());
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });

  const TestScreen fight(MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>());
  fight.Press("Scouting/Attack");
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::CombatUnderWay; });
  ASSERT_EQ(combat.CurrentStage, CombatManager::Stage::CombatUnderWay);
  fight.Press("Battle/End");
  TestGameServer::Pass(2);
  const TestScreen screens(&MainUICanvas::Instance()->Owner());
  screens.Press("QorvPlatformMessageBox(Clone)/Go");
  TestGameServer::Pass(10);
  screens.Press("CombatSummaryUI(Clone)/Leave");
  Wait([] { return !Map().MapIsOpen(); });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);

  SeenScreen::PressBack();  // closes the tips after a defeat
  TestGameServer::Pass(1);
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  SeenScreen::PressBack();
  Wait([] { return Map().WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Buttons().Press("Buttons/Home");
  Wait([] { return Map().MapIsOpen(); });
  EXPECT_EQ(Map().WorldMapState(), WORLDMAP_STATE::CLOSED);
  EXPECT_TRUE(TownClientManager::BuildingContainer->Shown());
  EXPECT_FALSE(TownClientManager::Instance()->IsLoadingTown());
}

}  // namespace qorv
