// Tutorial actions and conditions that depend on the town: walking citizens, and where the player is.
#include <gmock/gmock.h>

#include "client/camera/QorvSimCamera.h"
#include "client/town/TownClientManager.h"
#include "client/world/WorldMapClientManager.h"
#include "foundation/math/FixedMath.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialSequence.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

struct TutorialSceneTest : Journey {
  TutorialSceneTest() : Journey({.players = {"Trained"}}) {}

  static void RunTutorial(const std::string& a_steps) {
    TutorialManager::Instance()->QueueTutorial(
        Authored<TutorialSequence>(R"({"m_id": 70, "m_tutorialActions": {"m_actions": [)" + a_steps + "]}}"));
  }
};

}  // namespace

TEST_F(TutorialSceneTest, DetectsWhetherPlayerIsAtHome) {
  const auto atHome = Authored<ServerShared::RequirementList>(R"({"m_requirements": [
      {"type": "InPlayerTownReq"}, {"type": "InMapReq", "m_applyNOT": true}, {"type": "TowerSlotsFilledReq"}]})");
  ServerShared::EventParticipant nobody;
  TownInstance& town = *Game().PlayerTown;
  EXPECT_FALSE(atHome->TestRequirement(nobody)) << "a tower is missing";
  for (int32_t slot = 0; slot < town.GetTowerSlotCount(); ++slot) {
    if (town.GetDefenseTowerBySlotIndex(slot) < 1) town.SetTowerInSlot(slot, 1102 + slot);
  }
  EXPECT_TRUE(atHome->TestRequirement(nobody));
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  EXPECT_FALSE(atHome->TestRequirement(nobody));
  TestScreen(TownHUDUI::Instance()).Press("Home");
  Wait([] { return WorldMapClientManager::Instance()->MapIsOpen(); });
  EXPECT_TRUE(atHome->TestRequirement(nobody));
  TownClientManager::Get().SetTownMode(TownMode::Friend);
  EXPECT_FALSE(atHome->TestRequirement(nobody));
  TownClientManager::Get().SetTownMode(TownMode::Home);
}

TEST_F(TutorialSceneTest, MovesCitizenAndTurnsHimToCamera) {
  const Ref<CitizenInstance> citizen = Game().PlayerTown->ActiveCitizens().front();
  const FixedVector3 start = citizen->Position();
  const Vector3 goal = start.ToVector() + Vector3{22, 0, 0};
  const std::string walk = fmt::format(
      R"({{"type": "MoveCitizenToPointAction", "m_unitID": {}, "m_startPos": [{}, {}, {}], "m_Endpos": [{}, {}, {}], "m_TurnToCamera": true}})",
      citizen->TemplateID(), start.ToVector().x, start.ToVector().y, start.ToVector().z, goal.x, goal.y, goal.z);
  RunTutorial(walk + R"(, {"type": "TimedDelayAction", "m_timeDuration": 20})");
  const auto distance = [&] { return (citizen->Position() - FixedVector3(goal)).Magnitude().ToFloat(); };
  TestGameServer::Frames([&] { return distance() > 2; });
  EXPECT_LE(distance(), 2);
  TestGameServer::Pass(5);
  EXPECT_LE(distance(), 2.5f) << "must not move any more";
  const FixedVector3 toCamera = FixedVector3(QorvSimCamera::Instance()->Owner().Position()) - citizen->Position();
  constexpr int32_t c_few = 40;  // the unit of angles: a full circle has many more
  EXPECT_LE(std::abs(FixedMath::DeltaAngle(citizen->Rotation(), FixedMath::Atan2(toCamera.x, toCamera.z))), c_few);
}

}  // namespace qorv
