#include "simulation/economy/missions/TellMissions.h"

#include <gtest/gtest.h>

#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {
namespace {

size_t Count(std::vector<Ref<ServerShared::EventParticipant>>& a_heard) {
  return std::exchange(a_heard, {}).size();
}

}  // namespace

TEST(TellMissionsTest, NotifiesOnlySelectedReceivers) {
  TestEvents player;
  player.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2));
  TellMissions({New<MissionWatchReplayData>()}, ToldTo::Both);
  EXPECT_EQ(Count(player.heard), 1u);
  EXPECT_EQ(Count(player.heardByEvents), 0u);  // the player has no access to live events yet

  player.GiveAccess();
  const struct {
    ToldTo whom;
    size_t missions, events;
  } cases[] = {{ToldTo::Missions, 1, 0}, {ToldTo::LiveEvents, 0, 1}, {ToldTo::Both, 1, 1}};
  for (const auto& [whom, missions, events] : cases) {
    TellMissions({New<MissionWatchReplayData>()}, whom);
    EXPECT_EQ(Count(player.heard), missions);
    EXPECT_EQ(Count(player.heardByEvents), events);
  }
}

TEST(TellMissionsTest, PassesAllDataAndTheGame) {
  TestEconomy player;
  TellMissions({New<MissionRarityData>(Enums::RARITY::EPIC), nullptr, TownOfPlayer()}, ToldTo::Missions);
  ASSERT_EQ(player.heard.size(), 1u);
  const auto* event = dynamic_cast<GameEventParticipant*>(player.heard[0].Get());
  ASSERT_TRUE(event);
  EXPECT_EQ(event->Game, player.Game());
  EXPECT_EQ(event->GetDataByType<MissionRarityData>()->m_rarity, Enums::RARITY::EPIC);
  EXPECT_EQ(event->GetDataByType<MissionTownData>()->TownData, player.Game()->PlayerTown->Data);
}

}  // namespace qorv
