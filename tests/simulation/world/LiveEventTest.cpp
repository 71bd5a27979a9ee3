#include <gmock/gmock.h>

#include "simulation/world/TestEvents.h"

namespace qorv {

using testing::ElementsAre;
using EventState = QorvEventData::EventState;

static TimeSpan Hours(double a_hours) {
  return TimeSpan::FromHours(a_hours);
}

TEST(LiveEventTest, AMissionEventEarnsCurrencyThatBuysGoods) {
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
  EXPECT_FALSE(events.SpendEnergy());
  QorvEventMarketComponentInstance& market = events.Market();
  EXPECT_EQ(market.m_progressBarInstance->Progress(), 5);
  EXPECT_EQ(market.CurrencyBalance, 7);
  const auto& thermometers = events.player->QorvEventData->m_activeThermometerContainer.m_componentInstances;
  ASSERT_EQ(thermometers.size(), 1u);  // the one without a bar is left out
  EXPECT_EQ(thermometers[0]->Progress(), 7);
  EXPECT_EQ(events.Leaderboard().Score(), 5);

  market.GetPurchaseRecord(1)->m_purchaseCount = market.GetPurchaseRecord(2)->m_purchaseCount = 4;
  std::vector<bool> bought;
  const auto note = [&](bool a_done, LootTableRewards*) { bought.push_back(a_done); };
  market.RequestPurchaseItem(1, 2, note);
  EXPECT_THAT(bought, ElementsAre(false));
  market.RequestPurchaseItem(1, 1, note);
  TestServer::Answer("QorvEventsAPI/RequestPurchaseEventItem", R"({"Quantity":1,"CurrencySpent":4})");
  EXPECT_THAT(bought, ElementsAre(false, true));
  EXPECT_EQ(market.CurrencyBalance, 3);

  events.player->QorvEventData->HandleDailyReset(QorvTime(events.Now() + Hours(24)));
  EXPECT_EQ(market.GetPurchaseRecord(1)->m_purchaseCount, 5);
  EXPECT_EQ(market.GetPurchaseRecord(2)->m_purchaseCount, 0);
}

TEST(LiveEventTest, AnEventIsOverAtItsTwoEnds) {
  TestEvents events;
  events.leaderboard->m_minRequiredPoints = 4;
  QorvEventInstance& event = events.Begin(Hours(2), Hours(4));
  const DateTime end = event.GMTActiveEndTime->AsDateTime(), graceEnd = event.GMTGracePeriodEndTime->AsDateTime();
  const TimeSpan instant = TimeSpan::FromSeconds(0.001);
  EXPECT_EQ(event.GetEventState(end), EventState::Active);
  EXPECT_EQ(event.GetEventState(end + instant), EventState::GracePeriod);
  EXPECT_EQ(event.GetEventState(graceEnd), EventState::GracePeriod);
  EXPECT_EQ(event.GetEventState(graceEnd + instant), EventState::Inactive);

  events.SpendEnergy();
  events.Wait(Hours(1));
  EXPECT_FALSE(events.Leaderboard().CanCollectRewards());
  events.Wait(Hours(1) + TimeSpan::FromSeconds(1));
  EXPECT_TRUE(event.HasEventEnded());
  EXPECT_TRUE(events.Leaderboard().CanCollectRewards());
  events.leaderboard->m_minRequiredPoints = 5;
  EXPECT_FALSE(events.Leaderboard().CanCollectRewards());
  events.SpendEnergy();
  EXPECT_EQ(events.Leaderboard().Score(), 5);  // what comes too late does not count
  events.Wait(Hours(2));
  EXPECT_TRUE(events.SpendEnergy());
}

// The server may leave out the ends. Such an instance is over, but nobody asks for the next one because of it.
TEST(LiveEventTest, AnEventWithoutEndsIsInactive) {
  TestEvents events;
  QorvEventInstance& event = events.Begin(Hours(1), Hours(2));
  event.GMTActiveEndTime = event.GMTGracePeriodEndTime = std::nullopt;
  EXPECT_EQ(event.GetEventState(events.Now()), EventState::Inactive);
  EXPECT_FALSE(events.player->QorvEventData->FindEventInstance(*event.Identifier()));
  EXPECT_FALSE(events.SpendEnergy());
  EXPECT_EQ(events.Market().CurrencyBalance, 0);
}

}  // namespace qorv
