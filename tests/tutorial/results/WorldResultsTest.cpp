// Tests results that stop citizens and queue tutorials.
#include "tutorial/results/WorldResults.h"

#include "client/camera/QorvSimCamera.h"
#include "engine/scene/SceneObject.h"
#include "foundation/math/FixedMath.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/client/town/TestTownScene.h"
#include "tests/tutorial/Authored.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"

namespace qorv {
namespace {

struct WorldResultsTest : testing::Test {
  TestTownScene scene;
  Ref<GameEventParticipant> event;

  WorldResultsTest() {
    scene.Load();
    event = New<GameEventParticipant>(&scene.Game());
  }
};

}  // namespace

TEST_F(WorldResultsTest, StopsCitizenFacingCamera) {
  CitizenInstance& citizen = *scene.Game().PlayerTown->ActiveCitizens().front();
  scene.Frames(60);
  EXPECT_FALSE(New<StopCitizenResult>(999, true)->RunResult(*event));
  EXPECT_TRUE(New<StopCitizenResult>(citizen.TemplateID(), true)->RunResult(*event));
  const FixedVector3 place = citizen.Position();
  scene.Frames(5);
  EXPECT_EQ(citizen.Position(), place);
  const FixedVector2 eye = (FixedVector3(QorvSimCamera::Instance()->Owner().Position()) - place).xz();
  EXPECT_EQ(citizen.Rotation(), FixedMath::Atan2(eye.x, eye.y));
}

// Otherwise, the server would refuse the whole batch, and the tutorial would begin again after each reload.
TEST_F(WorldResultsTest, PutsNoUnitIntoArmyThatPlayerLacks) {
  const PlayerData& player = *scene.Game().Player->Data;
  TownArmyList& army = *player.Info->Army;
  for (int32_t seat = 0; seat < army.NumSeats(); ++seat) army.EmptySeat(seat);
  const auto put = [&](int32_t a_unit) {
    Authored<SetUnitInSlotRes>("{\"m_unitID\": " + std::to_string(a_unit) + "}")->RunResult(*event);
    return army.GetOccupant(0);
  };
  EXPECT_EQ(put(999), 0);
  const int32_t unit = player.Town->AllCitizens.front()->TemplateID();
  EXPECT_EQ(put(unit), unit);
}

TEST_F(WorldResultsTest, QueuesTutorialUnlessComplete) {
  AddToContent(9100,
               Authored<TutorialSequence>(
                   R"({"m_id": 55, "m_tutorialActions": {"m_actions": [{"type": "CombatCinematicCompleteAction"}]}})"));
  auto& tutorials = *SceneObject::New("Tutorials")->Add<TutorialManager>();
  const auto result = Authored<QueueTutorialResult>(R"({"m_tutorialID": 9100})");
  tutorials.Initialize(std::vector<int32_t>{55});
  EXPECT_FALSE(result->TestConditions(*event));
  EXPECT_FALSE(Authored<QueueTutorialResult>(R"({"m_tutorialID": 9101})")->TestConditions(*event)) << "there is none";

  tutorials.Initialize(std::vector<int32_t>{1});
  ASSERT_TRUE(result->TestConditions(*event));
  EXPECT_TRUE(result->RunResult(*event));
  scene.Frames(3);
  EXPECT_TRUE(tutorials.IsTutorialActive(55));
}

}  // namespace qorv
