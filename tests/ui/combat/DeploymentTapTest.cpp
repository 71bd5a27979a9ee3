// Tests of taps on the ground during a fight, with the InputManager, the HUD and the camera of the game.
#include "client/camera/QorvSimCamera.h"
#include "client/input/InputManager.h"
#include "client/sound/AudioManager.h"
#include "client/start/ClientConstants.h"
#include "engine/content/Content.h"
#include "engine/screen/Input.h"
#include "engine/view/Camera.h"
#include "engine/view/RayBox.h"
#include "simulation/combat/deployment/DeploymentGrid.h"
#include "simulation/combat/deployment/DeploymentZone.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "tests/ui/combat/TestCombatHud.h"
#include "ui/base/boxes/HUDFloatyTxt.h"

namespace qorv {
namespace {

struct DeploymentTapTest : testing::Test {
  TestCombatHud test;
  AudioManager& audio = AudioManager::Get();
  Ref<DeploymentZone> zone;
  QorvSimCamera* camera = SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"))->Get<QorvSimCamera>();
  InputManager* input = SceneObject::Clone(*Content::Load<SceneObject>("Game/Input"))->Get<InputManager>();

  DeploymentTapTest() {
    SceneObject* ground = SceneObject::New("Ground");
    ground->SetTag(std::string(ClientConstants::TAG_TOWN));
    ground->SetLayer(ClientConstants::LAYERMASK_TOWN);
    ground->SetPosition({0, -1, 0});
    ground->Add<RayBox>()->SetSize({2000, 2, 2000});

    test.Scout(Location::LOCATIONTYPE::SUPPLYRUN);
    test.seen.Press("Scouting/Attack");
    TestServer::Answer("AttackLedger/DeclarePvEAttack", R"({"IsValid":true})");
    test.Ticks(45);
    test.Combat().Goo = FixedValue(10);
    GameInstance& game = *QorvSimClient::Game();  // the game of the client, which the fight does not use
    game.CurrentTown = test.fight.game->CurrentTown;
    game.Combat = test.fight.game->Combat;
  }
  TownInstance& Town() const { return *test.fight.game->CurrentTown; }
  // Allows deployment only on the tile (4, 4).
  void Open(DeploymentType a_type) {
    zone = New<DeploymentZone>(IntVector2(4, 4), IntVector2(4, 4), a_type, 0, 0);
    Town().DeploymentGrid = New<DeploymentGrid>(*Town().Data, 4);
    Town().DeploymentGrid->AddDeploymentZone(zone.Get());
  }
  void Tap(Vector3 a_point) {
    const Vector2 pixel = QorvSimCamera::MainCamera()->WorldToPixel(a_point).XY();
    Input::FingerDown(1, pixel);
    test.Frames(2);
    Input::FingerUp(1, pixel);
    test.Ticks(2);
  }
  const std::vector<Ref<DeployCitizenRecord>>& Recorded() const {
    return test.fight.game->Input->Recording()->m_deployRecords;
  }
};

TEST_F(DeploymentTapTest, DeploysAtTheNearestValidPosition) {
  Open(DeploymentType::Deployable);
  Tap({35, 0, 50});
  EXPECT_TRUE(Recorded().empty()) << "no unit is chosen";
  test.Select(0);
  Tap({35, 0, 50});
  ASSERT_EQ(Recorded().size(), 1u);
  const FixedVector3 place = Recorded()[0]->m_position;
  EXPECT_EQ(place.x, FixedValue(45)) << "a little inside of the edge at 44";
  EXPECT_NEAR(place.z.ToFloat(), 50, 0.05f);
}

TEST_F(DeploymentTapTest, ExplainsWhyDeploymentIsSuppressed) {
  Open(DeploymentType::Suppressible);
  Town().DeploymentZonesSuppressed = true;
  test.Select(0);
  Tap({35, 0, 50});
  EXPECT_TRUE(Recorded().empty());
  const HUDFloatyTxt* message = MainUICanvas::Instance()->Owner().GetInChildren<HUDFloatyTxt>();
  ASSERT_TRUE(message);
  EXPECT_EQ(TestScreen(message).Text(""), "This ground is held by the defenders.");
}

}  // namespace
}  // namespace qorv
