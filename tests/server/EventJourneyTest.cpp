// The live events with the whole client and the local server, but without their screens: what the player does fills
// them, and what they give arrives once.
#include "server/Journey.h"

#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {
namespace {

struct EventJourneyTest : Journey {
  static constexpr int32_t c_hour = 3600;

  static QorvEventData& Events() { return *Game().Player->Data->QorvEventData; }

  // Events open with a level of the town.
  static void GrowTown() {
    Experience& experience = *Game().PlayerTown->Data->XP;
    const auto action = New<CSRSyncXPAction>();
    action->m_amount = 150;
    ServerActionManager::SendAction(action);
    experience.AddTownXpPoints(150, 0);
    experience.LevelUp();
    experience.LevelUp();
  }
};

}  // namespace

// One of each kind, whatever the day.
TEST_F(EventJourneyTest, EventsBeginOnceTheTownIsLargeEnough) {
  for (const char* event : {"Harvest", "Purse", "Raid", "Squatters", "Meltdown", "Loosening"}) {
    server.StartEvent(event, c_hour, c_hour);
  }
  EXPECT_TRUE(Events().m_events.empty());
  GrowTown();
  TestGameServer::Frames([] { return Events().m_events.empty(); });
  EXPECT_GE(Events().m_events.size(), 6U);
  EXPECT_EQ(Events().m_activeThermometerContainer.m_componentInstances.size(), 3U);
  EXPECT_EQ(Events().m_activeMarketContainer.m_componentInstances.size(), 2U);
  EXPECT_EQ(Events().m_activeLeaderboardContainer.m_componentInstances.size(), 1U);
  ASSERT_EQ(Events().m_activeMapContainer.m_componentInstances.size(), 1U);
  EXPECT_EQ(Events().m_activeMapContainer.m_componentInstances[0]->POIs().size(), 5U);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
