// Live events in the whole client with the local server, without their screens: the player's actions count, and rewards
// arrive once.
#include "tests/server/EventJourney.h"

#include <algorithm>
#include <initializer_list>
#include <ranges>

#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/ports/LoginIDsPort.h"
#include "net/server_actions/RewardActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/MissionInstance.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/LeaderboardPort.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/events/QorvEventData.h"

namespace qorv {
namespace {

struct EventJourneyTest : EventJourney {
  // The player has some gems (TP) and an epic crystal.
  EventJourneyTest()
      : EventJourney(
            {{"Trained", "\"TP\": 20", "\"TP\": 100"},
             {"Trained", "\"m_crystals\": []",
              R"("m_crystals": [{"AttributeData": {"S": 1, "FAC": -1, "RAR": 3, "IDX": -1, "PMN": "HealthPercent",
                          "SMN": [], "FLG": 0}, "Level": 1}])"}}) {}

  static QorvEventThermometerComponentInstance& Bar(int32_t a_id) {
    return **std::ranges::find(Events().m_activeThermometerContainer.m_componentInstances, a_id,
                               &QorvEventThermometerComponentInstance::m_componentId);
  }
  // Returns the id of the price table that replaces the default one.
  static int32_t PriceTable() {
    return Game().Player->Data->CostTableData->GetCostTableAddress(CostTableAddress(1, 0)).TemplateID;
  }
  // Wins a fight on the event's map and returns to the town. Returns the number of stars.
  static int32_t WinOnMap() {
    Game().Combat->AttackEventPOI(Events().m_activeMapContainer.m_componentInstances[0], 101, false);
    BeginFight();
    Fight();
    const int32_t stars = Game().Combat->StarsAwarded;
    EXPECT_GT(stars, 0);
    TestGameServer::Pass(10);
    TapPixel({568, 40});  // outside of the summary, to close it
    Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::OutOfCombat; });
    return stars;
  }
  static QorvEventMarketComponentInstance& Market(int32_t a_id) {
    return **std::ranges::find(Events().m_activeMarketContainer.m_componentInstances, a_id,
                               &QorvEventMarketComponentInstance::m_componentId);
  }
};

}  // namespace

// One event of each kind.
TEST_F(EventJourneyTest, StartsEachKindWithItsParts) {
  StartEvents({"Harvest", "Purse", "Raid", "Squatters", "Meltdown", "Loosening"});
  EXPECT_GE(Events().m_events.size(), 6U);
  // Other events may be running on this day, too.
  const auto expectOnce = [](const auto& a_parts, std::initializer_list<int32_t> a_ids) {
    const auto idOf = [](const auto& a_part) { return a_part->m_componentId; };
    for (const int32_t id : a_ids) EXPECT_EQ(std::ranges::count(a_parts.m_componentInstances, id, idOf), 1) << id;
  };
  expectOnce(Events().m_activeThermometerContainer, {101, 201, 402});
  expectOnce(Events().m_activeMarketContainer, {102, 501});
  expectOnce(Events().m_activeLeaderboardContainer, {301});
  expectOnce(Events().m_activeMapContainer, {401});
  ASSERT_FALSE(Events().m_activeMapContainer.m_componentInstances.empty());
  EXPECT_EQ(Events().m_activeMapContainer.m_componentInstances[0]->POIs().size(), 5U);

  // The lantern reveals the whole map at once.
  const QorvEventInstance& squatters = *Events().FindEventInstance(Bar(402));
  const std::string order =
      Json::Object({{"ItemID", "EventLantern"}, {"Quantity", 1}, {"SKU", "event_lantern"}}).ToText();
  server.SendRequest("/Game/QorvStoreAPI/RqCrEvBo",
                     "ContactID=" + LoginIDsPort::Get().CID() + "&a_msg=" + Listener::Encode(order));
  EXPECT_EQ(Events().GetEventBoosterMultiplier(*squatters.Identifier()), FixedValue::ONE);
  Sync();
  EXPECT_EQ(Events().GetEventBoosterMultiplier(*Bar(402).m_instanceIdentifier), FixedValue(1.5F));
  for (const Ref<MapPOIData>& point : Events().m_activeMapContainer.m_componentInstances[0]->POIs()) {
    EXPECT_TRUE(point->MeetsUnlockRequirements()) << point->TemplateID();
  }
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// Also if responses are lost and the client repeats its requests.
TEST_F(EventJourneyTest, AddsProgressAndCurrencyForWonFight) {
  StartEvents({"Harvest", "Squatters"});
  for (const auto noFight : {Location::LOCATIONTYPE::OWNTOWN, Location::LOCATIONTYPE::REPLAY}) {
    const auto end = New<MissionCombatEndedData>(3, -1, noFight, "", 0, true, -1);
    QorvSimClient::Get().HandleMissionEvent(end, true, false);
  }
  EXPECT_EQ(PlayerMissionData::GetNonDailyMissionInstance(133)->Progress(), 0);
  const int32_t stars = WinOnMap();
  EXPECT_EQ(PlayerMissionData::GetNonDailyMissionInstance(133)->Progress(), 1);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Bar(101).Progress(), 20 + 5 * stars);
    EXPECT_EQ(Bar(402).Progress(), 20 + 5 * stars);
    EXPECT_EQ(Market(102).CurrencyBalance, 10);
    Sync();  // the server has the same values
  }

  const int32_t gold = Gold();
  int answers = 0;
  server.Disturb({.call = "RequestCollectThermometerBreakpoint", .what = Fault::LoseResponse});
  Bar(101).CollectBreakpoint(0, [&](const auto* a_rewards) { answers += a_rewards ? 1 : 100; });
  TestGameServer::Frames([&] { return answers == 0; });
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(Gold(), gold + 60);
  Bar(101).CollectBreakpoint(0, [&](const auto* a_rewards) { answers += a_rewards ? 100 : 1; });
  EXPECT_EQ(answers, 2);

  server.Disturb({.call = "RequestPurchaseEventItem", .what = Fault::LoseResponse});
  const auto onBought = [&](bool a_isBought, const auto*) { answers += a_isBought ? 1 : 100; };
  Market(102).RequestPurchaseItem(1, 1, onBought);
  TestGameServer::Frames([&] { return answers == 2; });
  EXPECT_EQ(answers, 3);
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Market(102).CurrencyBalance, 0);
    EXPECT_EQ(Market(102).GetPurchaseRecord(1)->m_purchaseCount, 1);
    EXPECT_EQ(Bar(101).GetBreakpointState(0), RewardProgressBarInstance::BreakpointState::Collected);
    EXPECT_EQ(Gold(), gold + 120);
    Sync();
  }
  EXPECT_EQ(GoldOnServer(), gold + 120);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(EventJourneyTest, PaysRewardsUntilGracePeriodEnds) {
  StartEvents({"Harvest", "Raid", "Squatters", "Loosening"});
  EXPECT_EQ(PriceTable(), 2);
  WinOnMap();
  const Ref<QorvEventLeaderboardComponentInstance> raid(Events().m_activeLeaderboardContainer.m_componentInstances[0]);
  TestGameServer::Frames([&] { return !raid->GetLeaderboard() || !raid->GetLeaderboard()->LocalUserScore(); });
  EXPECT_EQ(raid->GetLeaderboard()->LocalUserScore()->value, raid->Score());
  EXPECT_GE(raid->GetLeaderboard()->LocalUserScore()->rank, 1);  // falls over time because other players score
  EXPECT_FALSE(raid->CanCollectRewards());

  AdvanceServer(c_hour);
  const int32_t progress = Bar(101).Progress();
  EXPECT_EQ(Events().FindEventInstance(Bar(101))->GetEventState(TimeUtility::Server()), QorvEventState::GracePeriod);
  EXPECT_TRUE(raid->CanCollectRewards());
  int answers = 0;
  const auto onGiven = [&](const auto* a_rewards) { answers += a_rewards && !a_rewards->empty() ? 1 : 100; };
  raid->CollectReward(onGiven);
  TestGameServer::Frames([&] { return answers == 0; });
  Bar(101).CollectBreakpoint(0, onGiven);
  TestGameServer::Frames([&] { return answers == 1; });
  EXPECT_EQ(answers, 2);
  Sync();
  EXPECT_TRUE(Events().m_activeLeaderboardContainer.m_componentInstances[0]->m_collectedRewards);
  EXPECT_EQ(Bar(101).Progress(), progress);

  // The client requests another reward before it knows that the event has ended.
  const Ref<QorvEventThermometerComponentInstance> bar(&Bar(402));
  server.Forward(c_hour + 60);
  bar->CollectBreakpoint(0, [&](const auto* a_rewards) { answers += a_rewards ? 100 : 1; });
  TestGameServer::Frames([&] { return answers == 2; });
  EXPECT_EQ(answers, 3);
  WaitUntilIdle();  // the refusal reloads the player
  Sync();
  EXPECT_FALSE(Events().FindEventInstance(*bar));
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(EventJourneyTest, ConvertsCrystalIntoCurrency) {
  StartEvents({"Meltdown"});
  CrystalInventory& inventory = *Game().Player->Data->Info->CrystalInventory;
  ASSERT_TRUE(Events().FindEventInstance(Market(501))->RecycleInventoryCrystal(0, &inventory));
  server.Forward(c_hour);  // the server receives the action after the end of the event
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(Market(501).CurrencyBalance, 6);
    EXPECT_TRUE(inventory.AllCrystals().empty());
    Sync();
  }
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_TRUE(record["Info"]["CrystalInventory"]["m_crystals"].Items().empty());
}

TEST_F(EventJourneyTest, RestocksMarketAtMidnight) {
  server.StartEvent("Harvest", 48 * c_hour, c_hour);
  Sync();
  Sync();
  int answers = 0;
  Market(102).AddCurrency(50, [&](bool a_isAdded) { answers += a_isAdded; });
  TestGameServer::Frames([&] { return answers == 0; });
  const auto onBought = [&](bool a_isBought, const auto*) { answers += a_isBought ? 1 : 100; };
  Market(102).RequestPurchaseItem(1, 5, onBought);
  TestGameServer::Frames([&] { return answers == 1; });
  EXPECT_EQ(Market(102).GetPurchaseRecord(1)->m_purchaseCount, 5);
  AdvanceServer(24 * c_hour);
  TestGameServer::Frames([&] { return Market(102).GetPurchaseRecord(1)->m_purchaseCount > 0; });
  EXPECT_EQ(Market(102).GetPurchaseRecord(1)->m_purchaseCount, 0);
  Sync();
  EXPECT_EQ(Market(102).GetPurchaseRecord(1)->m_purchaseCount, 0);
  EXPECT_EQ(answers, 2);
}

TEST_F(EventJourneyTest, RenewsDailyDuelsAtMidnight) {
  constexpr int32_t c_duels = 1007;
  const auto collect = New<CollectSubMissionAction>();
  collect->m_missionTemplateID = c_duels;
  ServerActionManager::SendAction(collect);
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(2);
  Sync();
  const auto isCollected = [] {
    return PlayerMissionData::Current()->GetDailyMissionGroups().at(0)->GetSubMission(0)->CollectedReward();
  };
  EXPECT_TRUE(isCollected());
  AdvanceServer(24 * c_hour);
  TestGameServer::Pass(5);
  EXPECT_FALSE(isCollected());
}

TEST_F(EventJourneyTest, StartsAndReschedulesEventsByCommand) {
  StartEvents({"Squatters"});
  PlayerInstance& player = *Game().Player;
  constexpr int32_t c_teaser = 15, c_squatters = 4;
  const size_t count = Events().m_events.size();
  player.CSRRequestForceEventActive(c_teaser, 30, 10);
  TestGameServer::Frames([&] { return Events().m_events.size() == count; });
  player.CSRRequestModifyEventActiveTime(c_squatters, 600, 10);
  player.CSRForceDecreaseStartTime(c_squatters, 5);
  const auto lasts = [](int32_t a_event) {
    const auto newestFirst =
        Events().m_events | std::views::reverse;  // the server's schedule may contain the same event
    const auto event = std::ranges::find(newestFirst, a_event, &QorvEventInstance::m_templateId);
    return event == newestFirst.end() ? 0
                                      : ((*event)->GMTActiveEndTime->AsDateTime() - TimeUtility::Server()).TotalHours();
  };
  const auto isOpen = [](const Ref<MapPOIData>& a_point) { return a_point->MeetsUnlockRequirements(); };
  const auto isWholeMapOpen = [&] {
    return std::ranges::all_of(Events().m_activeMapContainer.m_componentInstances[0]->POIs(), isOpen);
  };
  TestGameServer::Frames([&] { return !isWholeMapOpen(); });
  Sync();  // the server has the same state
  EXPECT_TRUE(isWholeMapOpen());
  EXPECT_NEAR(lasts(c_squatters), 10, 0.1);
  EXPECT_NEAR(lasts(c_teaser), 0.5, 0.1);
}

// The client would not even send these requests.
TEST_F(EventJourneyTest, RefusesUnearnedRewards) {
  StartEvents({"Harvest", "Raid"});
  const auto name = [](const QorvEventComponentInstance& a_part) {
    return Json::Object({{"TemplateId", a_part.EventTemplateID()},
                         {"GMTActiveEndTime", a_part.m_instanceIdentifier->GMTActiveEndTime->AsEpochTime()}});
  };
  const auto partOf = [&](const QorvEventComponentInstance& a_part) {
    return "a_instanceIdentifier=" + Listener::Encode(name(a_part).ToText()) +
           "&a_componentID=" + std::to_string(a_part.m_componentId);
  };
  const auto item = [&](int32_t a_id, int32_t a_quantity) {
    const Json message = Json::Object(
        {{"InstanceIdentifier", name(Market(102))}, {"ComponentID", 102}, {"ItemID", a_id}, {"Quantity", a_quantity}});
    return "a_purchaseMessage=" + Listener::Encode(message.ToText());
  };
  const auto& raid = *Events().m_activeLeaderboardContainer.m_componentInstances[0];
  const std::pair<const char*, std::string> calls[] = {
      {"RequestCollectThermometerBreakpoint", partOf(Bar(101)) + "&a_breakpointIndex=0"},
      {"RequestCollectThermometerBreakpoint", partOf(Bar(101)) + "&a_breakpointIndex=99"},
      {"RequestCollectThermometerBreakpoint", partOf(raid) + "&a_breakpointIndex=0"},
      {"RequestCollectLeaderboardReward", partOf(raid)},
      {"RequestPurchaseEventItem", item(1, 1)},
      {"RequestPurchaseEventItem", item(1, -1)},
      {"RequestPurchaseEventItem", item(99, 1)},
  };
  const int32_t gold = GoldOnServer();
  for (const auto& [call, fields] : calls) {
    const Json reply = Json::Parse(server.SendRequest("/Game/QorvEventsAPI/" + std::string(call),
                                                      "ContactID=" + LoginIDsPort::Get().CID() + "&" + fields));
    EXPECT_EQ(reply["status"].AsInt(), 0) << fields;
    EXPECT_EQ(reply["result"].AsText(), "") << fields;
  }
  EXPECT_EQ(GoldOnServer(), gold);
  Sync();
  EXPECT_EQ(Market(102).CurrencyBalance, 0);
}

}  // namespace qorv
