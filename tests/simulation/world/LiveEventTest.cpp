/*
 * Plays through the life of live events with a test clock and a test server. Begin adds an
 * instance with a time when it ends and a later time when its grace period ends, and SpendEnergy
 * then sends progress to the thermometer, market and leaderboard components of the active
 * instances. SpendEnergy returns true if the server has to be asked for events again. An instance
 * and its components are tied together by an identifier that contains the event's ID and end time,
 * so two instances of one event can exist side by side.
 */
#include <gmock/gmock.h>

#include "net/server_actions/MapActions.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/safes/CostTableData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/RegionTemplate.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {

using testing::ElementsAre;
using EventState = QorvEventData::EventState;

TEST(LiveEventTest, MissionEventsEarnCurrencyForPurchases) {
  TestEvents events;
  for (const auto& [id, period] : {std::pair(1, QorvEventMarketItemTemplate::PeriodType::Event),
                                   {2, QorvEventMarketItemTemplate::PeriodType::Daily}}) {
    const auto item = New<QorvEventMarketItemTemplate>();
    item->m_itemTemplateID = id;
    item->Cost = 4;
    item->Limit = 5;
    item->LimitPeriodType = period;
    events.market->Items.push_back(item);
  }
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  event.BoostEvent();
  std::vector<int32_t> told;
  // The handler writes to a local vector, so it has to be removed before that goes out of scope.
  // It is registered for this one event.
  const EventToken telling = RewardProgressBarInstance::OnAddEventProgress.Add(
      &event, [&](int32_t, int32_t a_points, Enums::ActivitySource) { told.push_back(a_points); });
  EXPECT_FALSE(events.SpendEnergy());
  RewardProgressBarInstance::OnAddEventProgress.Remove(telling);
  // These come from the thermometer and the leaderboard. Currency does not count as progress.
  EXPECT_THAT(told, ElementsAre(7, 5));
  QorvEventMarketComponentInstance& market = events.Market();
  EXPECT_EQ(market.m_progressBarInstance->Progress(), 5);
  // The booster multiplies by 1.5 and the fraction is dropped: 5 points give 7.5, so 7 are
  // credited. The market's own progress bar and the leaderboard get the plain 5.
  EXPECT_EQ(market.CurrencyBalance, 7);
  const auto& thermometers = events.player->QorvEventData->m_activeThermometerContainer.m_componentInstances;
  ASSERT_EQ(thermometers.size(), 1u);  // the thermometer without a bar is left out
  EXPECT_EQ(thermometers[0]->Progress(), 7);
  EXPECT_EQ(events.Leaderboard().Score(), 5);

  market.GetPurchaseRecord(1)->m_purchaseCount = market.GetPurchaseRecord(2)->m_purchaseCount = 4;
  std::vector<bool> bought;
  const auto note = [&](bool a_done, LootTableRewards*) { bought.push_back(a_done); };
  // Four of five allowed purchases are used. Two more would make 6, and would cost 8 with a
  // balance of 7, so the callback gets false at once without an answer from the server.
  market.RequestPurchaseItem(1, 2, note);
  EXPECT_THAT(bought, ElementsAre(false));
  // One more fits exactly: 4 + 1 reaches the limit of 5, and 7 - 4 leaves 3. Success is reported
  // from the server's answer.
  market.RequestPurchaseItem(1, 1, note);
  TestServer::Answer("QorvEventsAPI/RequestPurchaseEventItem", R"({"Quantity":1,"CurrencySpent":4})");
  EXPECT_THAT(bought, ElementsAre(false, true));
  EXPECT_EQ(market.CurrencyBalance, 3);

  events.player->QorvEventData->HandleDailyReset(QorvTime(events.Now() + Hours(24)));
  EXPECT_EQ(market.GetPurchaseRecord(1)->m_purchaseCount, 5);
  EXPECT_EQ(market.GetPurchaseRecord(2)->m_purchaseCount, 0);
}

TEST(LiveEventTest, StateChangesAfterEachEndTime) {
  TestEvents events;
  events.leaderboard->m_minRequiredPoints = 4;
  QorvEventInstance& event = events.Begin(Hours(2), Hours(4));
  const DateTime end = event.GMTActiveEndTime->AsDateTime(), graceEnd = event.GMTGracePeriodEndTime->AsDateTime();
  const TimeSpan instant = TimeSpan::FromSeconds(0.001);
  // Both end times are inclusive. One millisecond later the next state begins.
  EXPECT_EQ(event.GetEventState(end), EventState::Active);
  EXPECT_EQ(event.GetEventState(end + instant), EventState::GracePeriod);
  EXPECT_EQ(event.GetEventState(graceEnd), EventState::GracePeriod);
  EXPECT_EQ(event.GetEventState(graceEnd + instant), EventState::Inactive);

  events.SpendEnergy();
  events.Wait(Hours(1));
  // The score of 5 is above the minimum of 4, but rewards wait until the event is no longer
  // active.
  EXPECT_FALSE(events.Leaderboard().CanCollectRewards());
  events.Wait(Hours(1) + TimeSpan::FromSeconds(1));
  EXPECT_TRUE(event.HasEventEnded());
  EXPECT_TRUE(events.Leaderboard().CanCollectRewards());
  // The minimum is read from the template on each call, and the score has to exceed it: 5 is not
  // enough for a minimum of 5.
  events.leaderboard->m_minRequiredPoints = 5;
  EXPECT_FALSE(events.Leaderboard().CanCollectRewards());
  events.SpendEnergy();
  EXPECT_EQ(events.Leaderboard().Score(), 5);  // progress after the end does not count
  // Now 4 hours and 1 second have passed, so the grace period is over as well and a new event has
  // to be requested.
  events.Wait(Hours(2));
  EXPECT_TRUE(events.SpendEnergy());
}

// The server may leave out the end times. Such an instance is over, but does not lead to a request for the next one.
TEST(LiveEventTest, EventWithoutEndTimesIsInactive) {
  TestEvents events;
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  event.GMTActiveEndTime = event.GMTGracePeriodEndTime = std::nullopt;
  EXPECT_EQ(event.GetEventState(events.Now()), EventState::Inactive);
  // Without an end time, the instance cannot be found even with its own identifier.
  EXPECT_FALSE(events.player->QorvEventData->FindEventInstance(*event.Identifier()));
  EXPECT_FALSE(events.SpendEnergy());
  EXPECT_EQ(events.Market().CurrencyBalance, 0);
  // The same holds for a component: the search for the latest one passes over identifiers without
  // an end time.
  events.Thermometer().m_instanceIdentifier->GMTActiveEndTime = std::nullopt;
  EXPECT_FALSE(events.player->QorvEventData->m_activeThermometerContainer.FindInLast(TestEvents::c_event));
}

// The data can arrive in two ways. Both must give the same result, even with values that a server should not send.
TEST(LiveEventTest, ReadsDataFromServer) {
  // The text mixes ordinary values with times far out of range, null in place of a time or an
  // object, a negative controller ID and an unknown member. None of these may stop the rest from
  // being read.
  const std::string text = R"({"m_events":[{"m_templateId":5,"GMTActiveEndTime":-1e18,"GMTGracePeriodEndTime":-1e18,
      "m_flags":1,"m_sourceWorldEvent":"Fair","m_seenCompletion":true},{"m_templateId":6,"GMTActiveEndTime":null}],
    "m_completedExclusiveControllers":{"-1":5.0,"8":7.0},"m_completedTrackedMissionEvents":[3,4],"m_hasAccess":true,
    "m_dailyResetTime":1000.0,"Unknown":[{}],
    "m_activeMarketContainer":{"m_componentInstances":[{"m_componentId":50,"CurrencyBalance":9,
      "m_instanceIdentifier":{"TemplateId":5,"GMTActiveEndTime":2000.0},
      "m_progressBarInstance":{"TID":50,"PRG":12},"m_purchaseRecords":[{"m_itemTemplateID":1,"m_purchaseCount":2}]}]},
    "m_activeLeaderboardContainer":{"m_componentInstances":[{"m_activeStatus":1,"m_collectedRewards":true,
      "m_progressBarInstance":null}]}})";
  TestEvents events;
  QSJsonReader reader(text);
  for (const auto& record :
       {New<QorvEventData>(reader), QVServiceClient::ServiceResponse(0, text).Get<Ref<QorvEventData>>()}) {
    ASSERT_TRUE(record);
    ASSERT_EQ(record->m_events.size(), 2u);
    EXPECT_TRUE(record->m_events[0]->Boosted() && record->m_events[0]->HasSeenEventCompleted());
    EXPECT_EQ(record->m_events[0]->SourceWorldEvent(), "Fair");
    EXPECT_EQ(record->m_events[0]->GetEventState(events.Now()), EventState::Inactive);
    EXPECT_FALSE(record->m_events[1]->IsExpired(events.Now()));
    // The entry for controller -1 is dropped, and only 8 remains.
    ASSERT_EQ(record->m_completedExclusiveControllers.size(), 1u);
    EXPECT_EQ(record->m_completedExclusiveControllers.at(8), QorvTime(7.0));
    EXPECT_THAT(record->m_completedTrackedMissionEvents, ElementsAre(3, 4));
    EXPECT_EQ(record->m_dailyResetTime, QorvTime(1000.0));
    events.player->QorvEventData = record;
    EXPECT_EQ(events.Market().m_progressBarInstance->Progress(), 12);
    EXPECT_EQ(events.Market().GetPurchaseRecord(1)->m_purchaseCount, 2);
    EXPECT_TRUE(record->m_activeMarketContainer.Find(QorvEventInstanceIdentifier(5, QorvTime(2000.0)), 50));
    EXPECT_TRUE(events.Leaderboard().m_collectedRewards);
    EXPECT_TRUE(events.SpendEnergy());  // must not crash; the first event is long over
  }
}

TEST(LiveEventTest, KeepsInstancesOfSameEventApart) {
  TestEvents events;
  QorvEventInstance& first = events.Begin(Hours(1), Hours(5));
  QorvEventInstance& second = events.Begin(Hours(2), Hours(5));
  const Ref<QorvEventData> record = events.player->QorvEventData;
  events.Wait(Hours(1.5));
  // After 1.5 hours the first instance is in its grace period and the second is active until 2
  // hours, so the 5 points go only to the second.
  events.SpendEnergy();
  EXPECT_EQ(record->m_activeThermometerContainer.Find(first, TestEvents::c_thermometer)->Progress(), 0);
  EXPECT_EQ(record->m_activeThermometerContainer.Find(second, TestEvents::c_thermometer)->Progress(), 5);
  EXPECT_EQ(record->FindActiveEventWithID(TestEvents::c_event), &second);
  EXPECT_EQ(record->FindActiveOrGraceEventWithID(TestEvents::c_event), &first);

  // Customer service moves the end of the event. Its components follow, except for the leaderboard.
  const QorvTime later(events.Now() + Hours(3));
  // This has to come before the change to the event itself. Its identifier still holds the old end
  // time, which is how the components are found.
  record->CSRForceChangeComponentTimes(*second.Identifier(), later);
  second.GMTActiveEndTime = later;
  EXPECT_EQ(record->m_activeMarketContainer.FindAll(second).size(), 1u);
  EXPECT_THAT(record->m_activeLeaderboardContainer.FindAll(second), testing::IsEmpty());

  // Removing an event also removes its components. One of two markets is left, and it belongs to
  // the second instance.
  record->RemoveEvent(&first, *New<QorvEventUpdateData>(events.player, events.Now()));
  EXPECT_THAT(record->m_events, ElementsAre(&second));
  EXPECT_EQ(record->m_activeMarketContainer.m_componentInstances.size(), 1u);
  EXPECT_TRUE(events.Market().BelongsTo(*second.Identifier()));
}

TEST(LiveEventTest, PricesChangeWhileEventExists) {
  TestEvents events;
  const auto prices = New<QorvEventPriceChangeComponentTemplate>();
  prices->m_templateID = 60;
  prices->m_baseCostTableID = 1;
  prices->m_eventCostTableID = 2;
  events.manager->Manifest->m_priceChangeComponentTemplates.m_componentTemplates = {prices};
  // The manager has to process the manifest again after a change, or it would not know the new
  // template by its ID.
  events.manager->Manifest->OnPostLoad();
  // The component's ID and type together select the price change template with ID 60. They are set
  // before Begin, which creates the component instances.
  events.kind->m_components[0]->m_componentID = 60;
  events.kind->m_components[0]->m_componentType = TestEvents::ComponentType::PriceChange;
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  ASSERT_TRUE(events.player->CostTableData);  // the server had not sent any
  // While the event exists, cost table 2 stands in for table 1. Removing the event takes the entry
  // for table 1 out as well, so no empty list stays behind.
  EXPECT_EQ(events.player->CostTableData->GetOverrides().at(1).at(0)->m_tableID, 2);
  events.player->QorvEventData->RemoveEvent(&event, *New<QorvEventUpdateData>(events.player, events.Now()));
  EXPECT_THAT(events.player->CostTableData->GetOverrides(), testing::IsEmpty());
}

// If a live event is started by mission events, the server is asked until there is an instance, whatever its state.
TEST(LiveEventTest, MissionEventRequestsNewLiveEvent) {
  TestEvents events;
  const auto controller = New<MissionEventLifetimeControllerTemplate>();
  controller->TemplateID = 8;
  controller->m_tracked = true;
  events.manager->Manifest->m_missionEventLifetimeControllers.m_lifetimeControllerTempates = {controller};
  events.manager->Manifest->OnPostLoad();
  events.kind->m_lifetimeControllerData->m_controllerTemplateID = 8;
  EXPECT_FALSE(events.SpendEnergy());
  events.kind->m_lifetimeControllerData->m_controllerType = TestEvents::ControllerType::MISSIONEVENT;
  EXPECT_TRUE(events.SpendEnergy());
  // The reference keeps the instance alive after it leaves the list, because it is removed twice
  // below.
  const Ref<QorvEventInstance> event = &events.Begin(Hours(1), Hours(2));
  EXPECT_FALSE(events.SpendEnergy());
  // The second removal must not record controller 8 again.
  for (int i = 0; i < 2; ++i) {
    events.player->QorvEventData->RemoveEvent(event, *New<QorvEventUpdateData>(events.player, events.Now()));
  }
  EXPECT_THAT(events.player->QorvEventData->m_completedTrackedMissionEvents, ElementsAre(8));
  EXPECT_TRUE(events.SpendEnergy());
}

TEST(LiveEventTest, BoosterAffectsOnlyActiveEvents) {
  TestEvents events;
  const QorvEventBooster& booster = *events.boosters->GetBooster(3);
  QorvEventInstance& ended = events.Begin(Hours(1), Hours(9));
  // The first instance is now in its grace period, where unlocking a booster has no effect.
  events.Wait(Hours(2));
  events.player->QorvEventData->UnlockBoosterForEvent(booster);
  EXPECT_FALSE(ended.Boosted());
  QorvEventInstance& active = events.Begin(Hours(1), Hours(2));
  events.player->QorvEventData->UnlockBoosterForEvent(booster);
  EXPECT_TRUE(active.Boosted());
  EXPECT_EQ(events.player->QorvEventData->GetEventBoosterMultiplier(*active.Identifier()), FixedValue(1.5f));
  events.kind->m_boosterID = 4;  // there is no such booster
  EXPECT_EQ(events.player->QorvEventData->GetEventBoosterMultiplier(*active.Identifier()), FixedValue::ONE);
}

TEST(LiveEventTest, BoosterUnlocksPointsOnMap) {
  TestEvents events;
  const auto regions = New<RegionManifestContainer>();
  regions->RegionTemplates = {New<RegionTemplate>()};
  regions->RegionTemplates[0]->m_regionID = 9;
  Content::Add("Regions", WorldMapManager::REGION_MANIFEST_TID, regions);
  const auto points = New<MapPOIManifestContainer>();
  points->m_templates = {New<MapPOITemplate>()};
  points->m_templates[0]->m_templateID = 30;
  points->m_templates[0]->m_regionID = 9;
  points->m_templates[0]->m_unlockDelayAfterRegionInHours = 24;
  Content::Add("MapPoints", WorldMapManager::MAP_POI_MANIFEST_TID, points);
  // The map manager has to be constructed after both manifests have been added, since it takes its
  // regions and points from them.
  events.map = New<WorldMapManager>();
  const auto map = New<QorvEventMapComponentTemplate>();
  map->m_templateID = 61;
  map->m_regionID = 9;
  events.manager->Manifest->m_mapComponentTemplates.m_componentTemplates = {map};
  events.manager->Manifest->OnPostLoad();
  events.kind->m_components[0]->m_componentID = 61;
  events.kind->m_components[0]->m_componentType = TestEvents::ComponentType::Map;

  events.Begin(Hours(48), Hours(50));
  events.Sync();
  const auto& maps = events.player->QorvEventData->m_activeMapContainer.m_componentInstances;
  ASSERT_EQ(maps.size(), 1u);
  const MapPOIData* point = maps[0]->LookupPOIByID(30);
  ASSERT_TRUE(point);
  // The point opens 24 hours after its region, which opens with the event. A booster removes this
  // delay on the same point object, so the pointer stays valid.
  EXPECT_EQ(point->UnlockTime(), QorvTime(events.Now() + Hours(24)));
  events.player->QorvEventData->UnlockBoosterForEvent(*events.boosters->GetBooster(3));
  EXPECT_FALSE(point->UnlockTime());
}

TEST(LiveEventTest, RecycledCrystalAdvancesOnlyOneEvent) {
  struct Listener : ServerShared::Result {
    bool RunResult(ServerShared::EventParticipant& a_event) override {
      // Counts only the runs that carry crystal data. The return value is true once at least one
      // has been heard.
      return heard += a_event.GetDataByType<MissionEventRecycleCrystalData>() != nullptr;
    }
    int heard = 0;
  };
  TestEvents events;
  const auto listener = New<Listener>();
  events.bars->FindRewardProgressBar(TestEvents::c_thermometer)->m_activities[0]->m_results->AddResult(listener);
  const std::string crystal = R"({"AttributeData":{"S":2,"RAR":3},"Level":4})";
  QSJsonReader reader(R"({"m_crystals":[)" + crystal + "," + crystal + "]}");
  CrystalInventory inventory(reader);
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  events.Begin(Hours(2), Hours(3));

  EXPECT_FALSE(event.RecycleInventoryCrystal(0, &inventory));  // the event does not accept crystals
  events.kind->m_recycleFlags = QorvEventTemplate::EventRecycleFlags::Crystal;
  EXPECT_FALSE(event.RecycleInventoryCrystal(2, &inventory));
  EXPECT_TRUE(event.RecycleInventoryCrystal(0, &inventory));
  EXPECT_EQ(inventory.CrystalCount(), 1);
  // Both instances are active and share the bar template with the listener. A count of 1 shows
  // that only the chosen instance made progress.
  EXPECT_EQ(listener->heard, 1);
  const auto action = TestEconomy::Action<QorvEventRecycleInventoryCrystalAciton>();
  ASSERT_TRUE(action);
  EXPECT_TRUE(action->m_instanceIdentifier->Matches(*event.Identifier()));
  EXPECT_EQ(action->m_crystalInstanceLevel, 4);
  EXPECT_EQ(action->m_crystalSlot, 2);

  events.Wait(Hours(1.5));
  EXPECT_FALSE(event.RecycleInventoryCrystal(0, &inventory));
  EXPECT_EQ(inventory.CrystalCount(), 1);
}

TEST(LiveEventTest, FindsFirstThermometerOfNewestInstance) {
  TestEvents events;
  events.Begin(Hours(1), Hours(2));
  const QorvEventInstance& newest = events.Begin(Hours(2), Hours(3));
  ThermometerComponentContainer& thermometers = events.player->QorvEventData->m_activeThermometerContainer;
  const auto second = New<QorvEventThermometerComponentInstance>();
  second->m_instanceIdentifier = newest.Identifier();
  thermometers.Add(second);
  ASSERT_EQ(thermometers.m_componentInstances.size(), 3u);
  // Index 0 belongs to the older instance, 1 and 2 to the newest. The search goes to the newest
  // instance first and takes its first thermometer.
  EXPECT_EQ(thermometers.FindInLast(newest.m_templateId), thermometers.m_componentInstances[1]);
}

TEST(LiveEventTest, NotifiesServerOnceAboutSeenEnd) {
  TestEvents events;
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  event.SeenEventCompleted();
  event.SeenEventCompleted();
  // The instance remembers the first call, so the second sends nothing.
  EXPECT_EQ(TestEconomy::ActionCount<EventCompletedSeenAction>(), 1);
  EXPECT_TRUE(event.IsLeaderboardEvent());
  EXPECT_TRUE(event.IsTieredSpenderEvent());
}

}  // namespace qorv
