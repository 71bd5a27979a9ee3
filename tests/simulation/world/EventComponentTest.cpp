#include <gmock/gmock.h>

#include "net/server_actions/MapActions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "tests/simulation/world/TestEvents.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using BreakpointState = RewardProgressBarInstance::BreakpointState;
using Item = QorvEventMarketItemTemplate;

Ref<LootTableRewards> Gold(int32_t a_amount) {
  const auto rewards = New<LootTableRewards>();
  rewards->Rewards = {New<ResourceReward>(Enums::RTYPE::GOLD, a_amount)};
  return rewards;
}

// The thermometer of the event has rewards at 5 points. Its market sells one item, which costs 4 and can be bought five
// times.
struct EventComponentTest : testing::Test {
  TestEvents events;
  std::vector<int> answers;  // the number of rewards in each callback; -1 for none

  EventComponentTest() {
    Thermometer().m_breakpoints[0]->m_value = 5;
    Thermometer().m_breakpoints[0]->m_rewardIDs = {7, 8};
    const auto item = New<Item>();
    item->m_itemTemplateID = 1;
    item->Cost = 4;
    item->Limit = 5;
    item->SafeID = 20;
    events.market->Items = {item};
  }
  RewardProgressBarTemplate& Thermometer() const {
    return *events.bars->FindRewardProgressBar(TestEvents::c_thermometer);
  }
  QorvEventInstance& Begin() { return events.Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2)); }
  auto Note() {
    return [this](const QorvEventComponentInstance::Rewards* a_rewards) {
      answers.push_back(a_rewards ? static_cast<int>(a_rewards->size()) : -1);
    };
  }
  auto NotePurchase() {
    return [this](bool a_done, LootTableRewards* a_rewards) {
      answers.push_back(a_done && a_rewards ? a_rewards->Count() : -1);
    };
  }
  static std::string Collected() {
    const auto reply = New<CollectProgressBarRewardResponse>();
    reply->m_rewardIDs = {7, 8};
    reply->m_rewards = {Gold(10), Gold(5)};
    return QVServiceClient::ToJson(Value(reply));
  }
};

}  // namespace

TEST_F(EventComponentTest, CollectsReachedBreakpointOnce) {
  const std::string call = "QorvEventsAPI/RequestCollectThermometerBreakpoint";
  Begin();
  events.Thermometer().CollectBreakpoint(0, Note());
  events.Thermometer().CollectBreakpoint(-1, Note());
  EXPECT_THAT(answers, ElementsAre(-1, -1));  // without asking the server
  EXPECT_EQ(TestServer::Count(call), 0u);

  events.SpendEnergy();
  events.Thermometer().CollectBreakpoint(0, Note());
  TestServer::Answer(call, "[]");  // an invalid reply, after which the player can try again
  EXPECT_EQ(answers.back(), -1);
  events.Thermometer().CollectBreakpoint(0, Note());
  events.Sync();  // the reply must change the new data
  events.analytics.clear();
  TestServer::Answer(call, Collected());
  EXPECT_EQ(answers.back(), 2);
  EXPECT_EQ(events.Thermometer().GetBreakpointState(0), BreakpointState::Collected);
  EXPECT_THAT(events.analytics, ElementsAre("bar 51 of 5: 0 at 5"));
  EXPECT_TRUE(events.Heard<MissionTownData>());
  // The ledger books both groups of rewards under the id of the first.
  const auto booked = Ledger::PendingEntries();
  ASSERT_FALSE(booked.empty());
  int64_t gold = 0;
  for (const Ref<Ledger::Entry>& entry : booked) {
    gold += entry->amount;
    EXPECT_EQ(entry->itemId, 7u);
    EXPECT_EQ(entry->gameDetails, "Collecting rewards from Breakpoint Index:0 EventTemplateID:5 RewardBarID:51");
  }
  EXPECT_EQ(gold, 15);

  events.Thermometer().CollectBreakpoint(0, Note());
  EXPECT_EQ(answers.back(), -1);
  EXPECT_EQ(TestServer::Count(call), 0u);
}

TEST_F(EventComponentTest, PurchaseChangesCurrentData) {
  const std::string call = "QorvEventsAPI/RequestPurchaseEventItem";
  Begin();
  events.Market().CurrencyBalance = 3;
  events.Market().RequestPurchaseItem(1, 1, NotePurchase());
  events.Market().CurrencyBalance = 10;
  events.Market().RequestPurchaseItem(2, 1, NotePurchase());  // not for sale
  events.Market().RequestPurchaseItem(1, 6, NotePurchase());  // over the limit
  EXPECT_THAT(answers, ElementsAre(-1, -1, -1));
  EXPECT_EQ(TestServer::Count(call), 0u);

  events.Market().RequestPurchaseItem(1, 3, NotePurchase());  // the server decides what three of them cost
  events.Sync();
  const auto reply = New<QorvEventMarketPurchaseResponse>();
  reply->Quantity = 2;
  reply->CurrencySpent = 8;
  reply->Rewards = Gold(10);
  TestServer::Answer(call, QVServiceClient::ToJson(Value(reply)));
  EXPECT_EQ(answers.back(), 1);
  EXPECT_EQ(events.Market().CurrencyBalance, 2);
  EXPECT_EQ(events.Market().GetPurchaseRecord(1)->m_purchaseCount, 2);
  EXPECT_EQ(events.analytics.back(), "item 1 with 10");
  EXPECT_EQ(Ledger::PendingEntries().back()->itemId, 20u);
}

// The player sees an error message, which other code displays.
TEST_F(EventComponentTest, RefusalChangesNothing) {
  Begin();
  events.SpendEnergy();
  events.Thermometer().CollectBreakpoint(0, Note());
  events.Market().RequestPurchaseItem(1, 1, NotePurchase());
  events.Leaderboard().CollectReward(Note());
  events.Market().AddCurrency(5, [this](bool) { answers.push_back(0); });
  for (const char* call : {"RequestCollectThermometerBreakpoint", "RequestPurchaseEventItem",
                           "RequestCollectLeaderboardReward", "RequestAddEventCurrency"}) {
    TestServer::Refuse("QorvEventsAPI/" + std::string(call));
  }
  EXPECT_THAT(answers, IsEmpty());
  EXPECT_EQ(events.Thermometer().GetBreakpointState(0), BreakpointState::Complete);
  EXPECT_EQ(events.Market().CurrencyBalance, 5);
  EXPECT_FALSE(events.Leaderboard().m_collectedRewards);
}

TEST_F(EventComponentTest, MultipliesCurrencyWithoutOverflow) {
  struct Case {
    int32_t amount;
    float multiplier;
    int32_t gained;
  };
  QorvEventInstance& event = Begin();
  event.BoostEvent();
  for (const Case& c :
       {Case{5, 1.5f, 7}, Case{1, 1.5f, 1}, Case{10, 1.1f, 10}, Case{131071, 1.5f, 196606}, Case{131072, 1.5f, 196608},
        Case{200001, 1, 200001}, Case{INT32_MAX, 1, INT32_MAX}, Case{INT32_MAX, 1.5f, INT32_MAX}}) {
    events.boosters->GetBooster(3)->m_multiplier = FixedValue(c.multiplier);
    events.Market().CurrencyBalance = 0;
    events.Market().AddCurrencyDirect(c.amount, *events.player->QorvEventData);
    EXPECT_EQ(events.Market().CurrencyBalance, c.gained) << c.amount << " * " << c.multiplier;
  }
  events.Market().AddCurrencyDirect(1000, *events.player->QorvEventData);
  EXPECT_EQ(events.Market().CurrencyBalance, INT32_MAX);
  EXPECT_EQ(events.analytics.back(), "market 50 of 5: 1500 gives 2147483647");
}

TEST_F(EventComponentTest, KeepsCurrencyAtLeastZero) {
  Begin();
  events.Market().CurrencyBalance = 5;
  events.Market().AddCurrencyDirect(-1, *events.player->QorvEventData);
  EXPECT_EQ(events.Market().CurrencyBalance, 4);
  events.Market().AddCurrencyDirect(-10, *events.player->QorvEventData);
  EXPECT_EQ(events.Market().CurrencyBalance, 0);
}

TEST_F(EventComponentTest, CollectsRankRewardsOnce) {
  Begin();
  events.Leaderboard().CollectReward(Note());
  events.Sync();
  TestServer::Answer("QorvEventsAPI/RequestCollectLeaderboardReward", Collected());
  EXPECT_TRUE(events.Leaderboard().m_collectedRewards);
  events.Leaderboard().CSRCollectReward(Note());
  EXPECT_THAT(answers, ElementsAre(2, -1));
  EXPECT_EQ(TestServer::Count("QorvEventsAPI/CSRRequestCollectLeaderboardReward"), 0u);

  for (int i = 0; i < 3; ++i) events.Leaderboard().IncrementActiveStatus();
  EXPECT_EQ(TestEconomy::ActionCount<QorvEventIncrementLeaderboardActiveStatusAction>(), 2);
}

TEST(EventComponentTemplateTest, FindsTierForRank) {
  QorvEventLeaderboardComponentTemplate leaderboard;
  EXPECT_FALSE(leaderboard.GetBreakpointForRank(1));
  for (const int32_t bound : {1, 10, 100}) {
    leaderboard.m_rankBreakpoints.push_back(New<RewardProgressBarTemplate::RewardBreakpoint>());
    leaderboard.m_rankBreakpoints.back()->m_value = bound;
  }
  for (const auto& [rank, tier] : {std::pair(1, 0), {2, 1}, {7, 1}, {10, 1}, {100, 2}}) {
    EXPECT_EQ(leaderboard.GetBreakpointForRank(rank), leaderboard.m_rankBreakpoints[size_t(tier)].Get()) << rank;
  }
  EXPECT_FALSE(leaderboard.GetBreakpointForRank(101));
}

TEST_F(EventComponentTest, ItemNeedsAllRequirements) {
  using Type = Item::UnlockRequirement::RequirementType;
  Item& item = *events.market->Items[0];
  const auto isUnlocked = [&](const PvPData* a_pvp) { return item.IsUnlocked(events.data.Get(), nullptr, a_pvp); };
  EXPECT_TRUE(isUnlocked(nullptr));
  for (const auto& [type, value] : {std::pair(Type::None, 9), {Type::PvpBand, 3}, {Type::PlayerTownLevel, 2}}) {
    item.UnlockRequirements.push_back(New<Item::UnlockRequirement>());
    item.UnlockRequirements.back()->m_type = type;
    item.UnlockRequirements.back()->m_value = value;
  }
  events.data->XP = New<Experience>(2);
  PvPData standing;
  standing.SetCurrentBandID(3);
  EXPECT_TRUE(isUnlocked(&standing));
  EXPECT_FALSE(isUnlocked(nullptr));
  standing.SetCurrentBandID(2);
  EXPECT_FALSE(isUnlocked(&standing));
  standing.SetCurrentBandID(3);
  item.UnlockRequirements[2]->m_type = Type::POICompleted;
  EXPECT_FALSE(isUnlocked(&standing));
}

}  // namespace qorv
