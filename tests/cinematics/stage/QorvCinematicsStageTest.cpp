// Tests the actors, speech bubbles, towers and camera of QorvCinematicsStage, and that everything is restored at the
// end.
#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/ScreenRect.h"
#include "engine/view/Camera.h"
#include "engine/view/Light.h"
#include "foundation/files/Files.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/BuildingViewPort.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/world/POIData.h"
#include "simulation/world/POITemplate.h"
#include "tests/cinematics/TestStage.h"
#include "tests/tutorial/Authored.h"
#include "ui/base/MainUICanvas.h"
#include "ui/combat/CinematicDialogWindow.h"

namespace qorv {
namespace {

struct QorvCinematicsStageTest : testing::Test, TestStage {
  static std::string At(float a_time, const std::string& a_actions) {
    return R"({"m_fTime": )" + std::to_string(a_time) + R"(, "m_editorActions": [)" + a_actions + "]}";
  }
  static constexpr const char* c_spawn =
      R"({"type": "QorvCinematicSpawnActorAction", "m_actorName": "Hero", "m_tilePosition": [2, 3]})";
  static constexpr const char* c_say =
      R"({"type": "QorvCinematicShowDialogAction", "m_duration": -1, "m_dialogPosition": "BottomLeft",
          "m_dialogText": {"m_localizationSection": "Cinematics", "m_localizationKey": "Away"}})";
  static constexpr const char* c_end = R"({"type": "CinematicEndAction"})";
  static CinematicDialogWindow* Bubble() { return CinematicDialogWindow::Current(); }
};

}  // namespace

TEST_F(QorvCinematicsStageTest, MovesActorAndShowsDialog) {
  const std::string move =
      R"({"type": "QorvCinematicMoveActorToLocationAction", "m_actorName": "Hero", "m_tilePosition": [2, 6],
          "m_speed": 2, "m_blocking": true})";
  Play("[" + At(0, c_spawn) + "," + At(0.5f, move) + "," + At(1, c_say) + "," + At(1.5f, c_end) + "]");
  Seconds(0.25f);
  const Ref<UnitInstance> hero = stage->FindActor("Hero");
  ASSERT_TRUE(hero);
  EXPECT_EQ(hero->Position(), FixedVector3(FixedValue::FromRaw(450560), FixedValue(), FixedValue::FromRaw(-630783)));
  Seconds(1);
  EXPECT_TRUE(hero->MovingToLocation());
  EXPECT_FALSE(Bubble()) << "the timeline waits until he has arrived";
  for (int i = 0; i < 10 && !Bubble(); ++i) Seconds(0.5f);
  ASSERT_TRUE(Bubble());
  EXPECT_FALSE(hero->MovingToLocation());
  EXPECT_LT(FixedVector3::Distance(hero->Position(), stage->ConvertPOITilePositionToWorldPosition({2, 6})).ToFloat(),
            1);

  Bubble()->OnContinueButton();
  Seconds(0.25f);
  EXPECT_TRUE(Bubble()) << "nobody has read it yet";
  Seconds(1);
  Bubble()->OnContinueButton();
  Seconds(0.125f);
  EXPECT_FALSE(Bubble());
  EXPECT_EQ(ends, 0);
  Seconds(0.5f);
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(hero->AddedToWorld);
  EXPECT_FALSE(stage);
}

TEST_F(QorvCinematicsStageTest, RestoresEverythingAfterSkipOrCancel) {
  const Camera& eye = *Camera::Main();
  const float angle = eye.fieldOfView;
  const Vector3 place = eye.Owner().Position();
  for (const bool isSkipped : {true, false}) {
    const std::string look =
        R"({"type": "QorvCinematicCameraLookAtActorAction", "m_actorName": "Hero", "m_easingKey": "Smooth", "m_duration": 1},
           {"type": "QorvCinematicInterpolateCameraFOVAction", "m_targetFOV": 50, "m_duration": 0.25, "m_easingKey": "Smooth"})";
    Play("[" + At(0, std::string(c_spawn) + "," + look) + "," + At(0.5f, c_say) + "]");
    Seconds(1.5f);
    const Ref<UnitInstance> hero = stage->FindActor("Hero");
    ASSERT_TRUE(hero && Bubble());
    EXPECT_FLOAT_EQ(eye.fieldOfView, 50);
    EXPECT_FALSE(QorvSimCamera::Instance()->Enabled());
    isSkipped ? CinematicsStage::CinematicSkippedEvent.Raise() : CinematicsStage::CinematicCanceledEvent.Raise();
    Seconds(0.125f);
    EXPECT_EQ(ends, 1) << "who cancels it knows it";
    EXPECT_FALSE(hero->AddedToWorld || Bubble() || stage);
    EXPECT_FLOAT_EQ(eye.fieldOfView, angle);
    EXPECT_LT(Distance(eye.Owner().Position(), place), 0.01f) << "a fight's result is shown over the whole town";
    EXPECT_TRUE(QorvSimCamera::Instance()->Enabled());
  }
}

TEST_F(QorvCinematicsStageTest, KeepsDialogAtEdgeOfRotatedDisplay) {
  Play("[" + At(0, c_say) + "," + At(0.5f, c_end) + "]");
  Seconds(0.25f);
  ASSERT_TRUE(Bubble());
  const ScreenRect& screen = *game.Canvas().OffsetTransform();
  const auto fromCorner = [&] { return Bubble()->Owner().Rect()->At() + screen.Size() * 0.5f; };
  const Vector2 before = fromCorner(), size = screen.Size();
  Display::SetSize(640, 1136);
  Seconds(0.125f);
  EXPECT_NE(screen.Size(), size);
  const float scale = Bubble()->Owner().LocalScale().x;  // on upright displays, the bubble and its margins are larger
  EXPECT_GT(scale, 1.2f);
  EXPECT_NEAR(fromCorner().x, before.x * scale, 0.01f);
  EXPECT_NEAR(fromCorner().y, before.y * scale, 0.01f);
}

TEST_F(QorvCinematicsStageTest, CompletesMoveWhenActorStopsOrLeaves) {
  // The actor is already at the first target, and is removed on his way to the second one.
  const auto move = [](const char* a_tile, bool a_blocks) {
    return std::string(
               R"({"type": "QorvCinematicMoveActorToLocationAction", "m_actorName": "Hero", "m_tilePosition": )") +
           a_tile + (a_blocks ? R"(, "m_blocking": true})" : "}");
  };
  Play("[" + At(0, c_spawn) + "," + At(0.25f, move("[2, 3]", true)) + "," + At(0.5f, move("[2, 6]", true)) + "," +
       At(0.75f, c_end) + "]");
  Seconds(1);
  ASSERT_TRUE(stage && stage->FindActor("Hero"));
  EXPECT_TRUE(stage->FindActor("Hero")->MovingToLocation());
  stage->FindActor("Hero")->RemoveFromWorld();
  Seconds(0.5f);
  EXPECT_EQ(ends, 1);
}

TEST_F(QorvCinematicsStageTest, IgnoresUnknownNames) {
  Play("[" + At(9, c_end) + "]");
  stage->SpawnActorAtLocation("Shield", {0, 0});
  stage->SpawnActorAtLocation("Nobody", {0, 0});
  stage->SpawnObjectAtLocation("Nothing", {0, 0});
  stage->LookAtActor("Nobody", "Smooth", 1);
  stage->InterpolateMainCameraFOV(50, 1, "Nothing");
  EXPECT_FALSE(stage->FindActor("Shield") || stage->MoveActorToLocation("Nobody", {0, 0}, false, FixedValue::ONE));
  EXPECT_EQ(stage->TowerTargetTile(99999, {0, 0}), 0);
  EXPECT_TRUE(QorvSimCamera::Instance()->Enabled());
  // A despawned actor can be spawned again.
  stage->SpawnActorAtLocation("Hero", {2, 3});
  stage->DespawnActor("Hero");
  EXPECT_FALSE(stage->FindActor("Hero"));
  stage->SpawnActorAtLocation("Hero", {2, 3});
  EXPECT_TRUE(stage->FindActor("Hero"));
}

TEST_F(QorvCinematicsStageTest, WaitsUntilTowerHasTurned) {
  POIData& fortress = *Content::Load<POITemplate>("POIs/Fortress")->POIData();
  fortress.LayoutData->PostLoad();
  TownInstance::LoadNewTown(game.Game(), POIData::MakeTownData(&fortress, &game.Game(), true));
  WaitForTown();
  // The cinematic refers to towers by their building ids, which change if the town's layout is edited. The last one is
  // turned.
  int32_t tower = 0;
  const std::string film = Files::Read("content/resources/Cinematics/FortressIntro.data");
  const std::string name = R"("m_tower": )";
  for (size_t at = film.find(name); at != std::string::npos; at = film.find(name, at + 1)) {
    tower = std::stoi(film.substr(at + name.size()));
    const BuildingInstance* building = game.Game().CurrentTown->GetBuildingById(tower);
    EXPECT_TRUE(building && building->TowerControl) << tower;
  }
  for (const Ref<BuildingInstance>& building : game.Game().CurrentTown->Buildings()) {
    building->View().EnterCinematicMode(-1);
  }
  Play("[" + At(9, c_end) + "]");
  stage->TowerTargetTile(tower, {12, 0});
  const int32_t ticks = stage->TowerTargetTile(tower, {-12, 2});
  ASSERT_GT(ticks, 10);
  stage->CancelCinematic();
  Seconds(0.125f);
  // Turn the tower all the way back.
  Play(
      "[" +
      At(0,
         R"({"type": "QorvCinematicTowerTargetTileAction", "m_tilePosition": [12, 0], "m_blocking": true, "m_tower": )" +
             std::to_string(tower) + "}") +
      "," + At(0, c_end) + "]");
  int frames = 0;
  for (; ends == 0 && frames < 200; ++frames) Seconds(1 / 16.0f);
  EXPECT_NEAR(static_cast<float>(frames) / 16, static_cast<float>(ticks) / 30, 0.2f);
}

TEST_F(QorvCinematicsStageTest, KeepsHorizontalFieldOfViewOfShots) {
  const Ref<SceneObject> shot = SceneObject::NewTemplate("Shot");
  shot->Add<Camera>()->fieldOfView = 30;
  shot->Add<Light>();
  AddToContent(9701, shot);
  Play("[" + At(9, c_end) + "]");
  Light* sun = SceneObject::New("Sun")->Add<Light>();
  TownClientManager::Get().m_sceneLight = sun;
  struct Case {
    int width, height;
    float angle;
  };
  for (const Case& display : {Case{1920, 1080, 30}, {1024, 768, 39.32f}, {2000, 1000, 26.794f}}) {
    Display::SetSize(display.width, display.height);
    stage->SpawnCameraShot(9701, true);
    EXPECT_NEAR(Camera::All().back()->fieldOfView, display.angle, 0.01f);
  }
  EXPECT_FALSE(QorvSimCamera::MainCamera()->Running() || sun->Enabled());
  stage->DespawnActiveCameraShot();
  EXPECT_TRUE(QorvSimCamera::MainCamera()->Running() && sun->Enabled());
}

TEST(CinematicDialogTest, ComputesPositionOnScreen) {
  const auto place = [](DialogPosition a_position) {
    return QorvCinematicsStage::PlaceOfDialog(a_position, {960, 540}, 331, -125, 225);
  };
  EXPECT_EQ(place(DialogPosition::BottomRight), Vector2(629, -315));
  EXPECT_EQ(place(DialogPosition::TopLeft), Vector2(-629, 415));
  EXPECT_EQ(place(DialogPosition::MiddleCenter), Vector2(0, 0));
}

}  // namespace qorv
