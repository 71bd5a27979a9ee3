// The live events with the whole client and the local server, but without their screens: what the player does fills
// them, and what they give arrives once.
#include "server/Journey.h"

#include "client/input/InputManager.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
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

  EventJourneyTest()
      : Journey({.content = ContentWith({StrongArmy(), {"New", "\"m_hasAccess\": false", "\"m_hasAccess\": true"}})}) {}
  // One that the calendar has not begun by itself at this hour.
  void Begin(std::initializer_list<const char*> a_events) {
    for (const char* event : a_events) server.StartEvent(event, c_hour, c_hour);
    Sync();
  }
  static void Sync() {
    const Ref<QorvEventData> before(&Events());
    Game().Player->RequestMissionEventSync();
    TestGameServer::Frames([&] { return &Events() == before; });
  }

  static QorvEventData& Events() { return *Game().Player->Data->QorvEventData; }

  static QorvEventThermometerComponentInstance& Bar(int32_t a_id) {
    return **std::ranges::find(Events().m_activeThermometerContainer.m_componentInstances, a_id,
                               &QorvEventThermometerComponentInstance::m_componentId);
  }
  int32_t GoldOnServer() const {
    const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
    return record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt().value_or(-1);
  }
  static QorvEventMarketComponentInstance& Market() {
    return *Events().m_activeMarketContainer.m_componentInstances.at(0);
  }
};

}  // namespace

// One of each kind, whatever the day.
TEST_F(EventJourneyTest, EachKindBeginsWithItsParts) {
  Begin({"Harvest", "Purse", "Raid", "Squatters", "Meltdown", "Loosening"});
  EXPECT_GE(Events().m_events.size(), 6U);
  EXPECT_EQ(Events().m_activeThermometerContainer.m_componentInstances.size(), 3U);
  EXPECT_EQ(Events().m_activeMarketContainer.m_componentInstances.size(), 2U);
  EXPECT_EQ(Events().m_activeLeaderboardContainer.m_componentInstances.size(), 1U);
  ASSERT_EQ(Events().m_activeMapContainer.m_componentInstances.size(), 1U);
  EXPECT_EQ(Events().m_activeMapContainer.m_componentInstances[0]->POIs().size(), 5U);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// Also when the answers get lost, and the client asks again.
TEST_F(EventJourneyTest, AWonFightFillsABarWhoseRewardIsCollectedAndWhoseCurrencyBuys) {
  Begin({"Harvest", "Squatters"});
  Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
  BeginFight();
  Fight();
  const int32_t stars = Game().Combat->StarsAwarded;
  ASSERT_GT(stars, 0);
  TestGameServer::Pass(10);
  TapPixel({568, 40});  // beside the result
  Wait([&] { return Game().Combat->CurrentStage != CombatManager::Stage::OutOfCombat; });
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Bar(101).Progress(), 20 + 5 * stars);
    EXPECT_EQ(Bar(402).Progress(), 20 + 5 * stars);
    EXPECT_EQ(Market().CurrencyBalance, 10);
    Sync();  // the server has counted the same
  }

  const int32_t gold = Game().Player->GoldBalance();
  int answers = 0;
  server.Disturb({.call = "RequestCollectThermometerBreakpoint", .what = Fault::LoseAnswer});
  Bar(101).CollectBreakpoint(0, [&](const auto* a_rewards) { answers += a_rewards ? 1 : 100; });
  TestGameServer::Frames([&] { return answers == 0; });
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(Game().Player->GoldBalance(), gold + 60);
  Bar(101).CollectBreakpoint(0, [&](const auto* a_rewards) { answers += a_rewards ? 100 : 1; });
  EXPECT_EQ(answers, 2);

  server.Disturb({.call = "RequestPurchaseEventItem", .what = Fault::LoseAnswer});
  const auto onBought = [&](bool a_isBought, const auto*) { answers += a_isBought ? 1 : 100; };
  Market().RequestPurchaseItem(1, 1, onBought);
  TestGameServer::Frames([&] { return answers == 2; });
  EXPECT_EQ(answers, 3);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Market().CurrencyBalance, 0);
    EXPECT_EQ(Market().GetPurchaseRecord(1)->m_purchaseCount, 1);
    EXPECT_EQ(Bar(101).GetBreakpointState(0), RewardProgressBarInstance::BreakpointState::Collected);
    EXPECT_EQ(Game().Player->GoldBalance(), gold + 120);
    Sync();
  }
  EXPECT_EQ(GoldOnServer(), gold + 120);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

}  // namespace qorv
