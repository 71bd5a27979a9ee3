#include <gtest/gtest.h>

#include "client/start/QorvSimClient.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerInstance.h"
#include "storage/LocalData.h"
#include "tests/support/TestScreens.h"

namespace qorv {
namespace {

// The player has a daily mission that counts victories against other players' towns.
struct MissionEventsTest : testing::Test {
  static Ref<ServerShared::EventData> Victory() {
    return New<MissionCombatEndedData>(3, 0, Location::LOCATIONTYPE::PVPTOWNS, "", 0, true, 0);
  }
  static int32_t Victories() {
    return PlayerMissionData::Current()->GetDailyMissionGroups().at(0)->GetSubMission(0)->Progress();
  }
  TestGame game{"Trained"};
};

}  // namespace

TEST_F(MissionEventsTest, KeepsEventsUntilPlayerIsLoaded) {
  game.Client().HandleMissionEvent(Victory());
  EXPECT_EQ(Victories(), 1);

  const Ref<PlayerInstance> player = std::exchange(game.Game().Player, nullptr);
  game.Client().HandleMissionEvent(Victory(), true, false);
  game.Client().HandleMissionEvent(Victory(), true, true);
  game.Game().Player = player;
  EXPECT_EQ(Victories(), 1);
  game.Client().ProcessPendingMissionEvents();
  game.Client().ProcessPendingMissionEvents();
  EXPECT_EQ(Victories(), 2);
}

TEST_F(MissionEventsTest, MissionsReceiveEventsOfSimulation) {
  TellMissions({Victory()}, ToldTo::Missions);
  EXPECT_EQ(Victories(), 1);
}

}  // namespace qorv
