/*
 * Follows safes from their slot through unlocking and opening to the booked rewards. The fixture
 * puts a safe of four hours and 100 TP into slot 0 of a row of four. Open sends a SafeLootRoll and
 * Answer plays the server's reply to it, so a slot is emptied and rewards are granted only after
 * both. TestEconomy supplies the clock and records actions, bookings, analytics and events, which
 * the tests compare. A locked safe with an unlock time has to pass BeginUnlock and either the wait
 * or UnlockEarly before Open succeeds.
 */
#include "simulation/economy/safes/Locksmith.h"

#include <gmock/gmock.h>

#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/game/SyncedTimer.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using enum Locksmith::SlotStatus;

struct LocksmithTest : testing::Test {
  static constexpr int32_t c_safe = 20;

  LocksmithTest() {
    economy.Info().Locksmith = New<Locksmith>(4);
    economy.data->AllCitizens.push_back(New<CitizenData>(TestEconomy::c_unit, 1));
    Add(economy.Safe(c_safe, 4 * 3600, 100));
  }
  // Looks the row up on each call, so the helpers also work after a test has replaced the
  // Locksmith.
  Locksmith& Row() { return *economy.Info().Locksmith; }
  void Add(const SafeTemplate& a_kind) { Row().AddSafe(New<SafeData>(a_kind, 1)); }
  void Open(int32_t a_slot) {
    Row().OpenSafe(a_slot, nullptr,
                   [this](LootTableRewards* a_rewards) { opened.push_back(a_rewards ? a_rewards->Count() : -1); });
  }
  // Simulates the response of the server.
  void Answer(const std::string& a_result) {
    // Needs a SafeLootRoll sent earlier. ASSERT_TRUE leaves only this function, so the test itself
    // runs on if there is none. An empty a_result yields no rewards, which the callback of Open
    // logs as -1.
    const Ref<SafeLootRoll> roll = TestEconomy::Action<SafeLootRoll>();
    ASSERT_TRUE(roll);
    const auto rewards = QVServiceClient::ServiceResponse(0, a_result).Get<Ref<LootTableRewards>>();
    roll->OnActionProcessed(*roll, Value(rewards));
  }

  // The two type names have different prefixes, and both must be recognised. Opening a safe with
  // this answer adds 100 gold and 3 tokens for citizen 7, and the callback logs the Count, 2.
  static constexpr const char* c_rewards = R"({"Rewards":[
      {"$type":"ClientMeta.QorvSim.Common.ResourceReward, Server","m_resourceType":0,"m_amount":100},
      {"$type":"QorvSim.Common.CitizenTokenReward, Server","m_citizenTemplateId":7,"m_amount":3,"m_rarity":2}],"Count":2})";

  TestEconomy economy;
  std::vector<int32_t> opened;  // the numbers of rewards; -1: opening failed
};

}  // namespace

TEST_F(LocksmithTest, UnlocksSafeForTPAndOpensIt) {
  economy.Info().IncrementResource(Enums::RTYPE::TP, 60);
  EXPECT_TRUE(Row().BeginUnlock(0));
  EXPECT_EQ(TestEconomy::Action<BeginUnlockSafeAction>()->m_safeSlot, 0);
  Open(0);  // still locked
  EXPECT_THAT(opened, ElementsAre(-1));
  EXPECT_FALSE(TestEconomy::Action<SafeLootRoll>());
  economy.Wait(TimeSpan::FromHours(2));
  EXPECT_EQ(Row().GetSlotStatus(0), Unlocking);
  // Half of the time is left, which costs 51 of the 100 TP and leaves 9 of the 60. The second call
  // finds the safe already unlocked and must not charge again.
  EXPECT_TRUE(Row().UnlockEarly(0));
  EXPECT_FALSE(Row().UnlockEarly(0));
  EXPECT_EQ(economy.Info().TP(), 9);
  EXPECT_EQ(TestEconomy::Action<UnlockSafeEarlyAction>()->m_paidAmount, 51);

  Open(0);
  Open(0);  // ignored while the first request is running
  EXPECT_EQ(TestEconomy::ActionCount<SafeLootRoll>(), 1);
  EXPECT_EQ(TestEconomy::Action<SafeLootRoll>()->m_templateID, c_safe);
  Answer(c_rewards);
  EXPECT_THAT(opened, ElementsAre(-1, 2));
  EXPECT_EQ(Row().GetSlotStatus(0), Empty);
  EXPECT_EQ(economy.Info().GetResourceBalance(Enums::RTYPE::GOLD), 100);
  EXPECT_EQ(economy.data->GetCitizenDataByID(7)->RewardTokens(), 3);
  // The purchase is booked when the safe is unlocked early, hence before the two rewards of the
  // answer.
  EXPECT_THAT(TestEconomy::Booked(),
              ElementsAre("QV-QS-PREMIUM-1 -51 Purchase", "QV-QS-BASIC-1 100 Reward", "QV-QS-RESOURCE-1 3 Reward"));
  EXPECT_THAT(economy.analytics, ElementsAre("push", "safe 20 skipped 7200 waited 7200"));
}

TEST_F(LocksmithTest, FailedOpeningCanBeRepeated) {
  Row().BeginUnlock(0);
  economy.Wait(TimeSpan::FromHours(5));
  int32_t told = 0;
  SafeData::SafeOpened.Add(nullptr, [&] { ++told; });
  Open(0);
  // A reply without rewards tells the caller -1 but keeps the safe unlocked in its slot, so the
  // next Open sends a new request. SafeOpened is raised for the successful attempt only.
  Answer("");
  EXPECT_EQ(Row().GetSlotStatus(0), Unlocked);
  Open(0);
  Answer(c_rewards);
  EXPECT_THAT(opened, ElementsAre(-1, 2));
  EXPECT_EQ(told, 1);
  // The safe was ready after four of the five hours, so 3600 seconds are reported as waited and
  // none as skipped.
  EXPECT_THAT(economy.analytics, ElementsAre("push", "safe 20 skipped 0 waited 3600"));
}

TEST_F(LocksmithTest, LostResponseDoesNotCallOldCallback) {
  const auto crate = New<CrateData>(economy.Safe(30, 0, 0), 1);
  std::string told;
  crate->GetRewards(CrateStorageLocation::Guild, 0, [&](LootTableRewards*) { told += "first "; });
  // Unlike a second Open of a safe, this call replaces the pending callback, so the single answer
  // reaches only the later caller.
  crate->GetRewards(CrateStorageLocation::Guild, 0, [&](LootTableRewards*) { told += "second "; });
  Answer(c_rewards);
  EXPECT_EQ(told, "second ");
  ASSERT_TRUE(economy.Heard<MissionLootData>());
  EXPECT_EQ(economy.Heard<MissionLootData>()->Location(), CrateStorageLocation::Guild);
}

TEST_F(LocksmithTest, UnlocksOneSafeAtATime) {
  Add(*economy.safes->GetSafeTemplate(c_safe));
  Add(economy.Safe(21, 0, 0));
  EXPECT_TRUE(Row().BeginUnlock(1));
  EXPECT_FALSE(Row().BeginUnlock(0));
  // The safe in slot 2 has no unlock time, so it opens while slot 1 is still unlocking and sends
  // no BeginUnlockSafeAction. Its slot stays Locked until the answer arrives.
  Open(2);  // opens without waiting
  EXPECT_EQ(TestEconomy::ActionCount<BeginUnlockSafeAction>(), 1);
  EXPECT_EQ(Row().GetSlotStatus(2), Locked);
  Answer(c_rewards);
  EXPECT_EQ(Row().GetSlotStatus(2), Empty);
  economy.Wait(TimeSpan::FromHours(4));
  EXPECT_TRUE(Row().BeginUnlock(0));
  // Indices outside the four slots give None, which differs from Empty for a free slot.
  EXPECT_EQ(Row().GetSlotStatus(-1), None);
  EXPECT_EQ(Row().GetSlotStatus(4), None);
}

TEST_F(LocksmithTest, CostDecreasesWithRemainingTime) {
  const struct {
    int32_t cost;
    double passed;
    // The prices fit the whole part of cost x remaining share, plus 1, but no more than the full
    // cost: 100 x 0.5 gives 51, and 10 x 0.9 gives 10. Once the time is over, the price is 0. A
    // time before the start must not raise the price above the cost.
    int32_t price;
  } cases[] = {{100, 0, 100},   {100, 0.5, 51}, {10, 0.1, 10},
               {100, 0.999, 1}, {100, 1, 0},    {100000, -30000, 100000}};  // the clock is not synchronised yet
  for (const auto& [cost, passed, price] : cases) {
    // The id is built from price and cost so that each case gets a template of its own.
    SafeData safe(economy.Safe(100 + price + cost, 100000, cost), 1);
    EXPECT_EQ(safe.GetRemainingCost(TimeUtility::Server()), cost);
    safe.BeginUnlock(TimeUtility::Server());
    EXPECT_EQ(safe.GetRemainingCost(TimeUtility::Server() + TimeSpan::FromSeconds(100000 * passed)), price) << passed;
  }

  Row().BeginUnlock(0);
  economy.Info().IncrementResource(Enums::RTYPE::TP, 99);
  // Right after the start the full 100 TP are due, so 99 are not enough and must stay untouched.
  EXPECT_FALSE(Row().UnlockEarly(0));
  EXPECT_EQ(economy.Info().TP(), 99);
  EXPECT_EQ(Row().GetSafe(0)->UnlockEarlyTime(), TimeSpan::FromHours(4));
}

TEST_F(LocksmithTest, OpensSafeWithUnknownAmounts) {
  const auto kind = New<SafeTemplate>();
  kind->m_lootAmountID = 77;
  Add(*kind);
  EXPECT_EQ(Row().GetSafe(1)->GetRemainingCost(TimeUtility::Server()), 0);
  Open(1);
  EXPECT_EQ(TestEconomy::Action<SafeLootRoll>()->m_amountsID, 77);  // the server may know the id
}

TEST_F(LocksmithTest, InvalidRewardDoesNotBlockOthers) {
  Add(*economy.safes->GetSafeTemplate(c_safe));
  Row().BeginUnlock(0);
  economy.Wait(TimeSpan::FromHours(5));
  // Only one safe unlocks at a time, so slot 1 has to wait until slot 0 is done.
  Row().BeginUnlock(1);
  economy.Wait(TimeSpan::FromHours(5));
  Open(0);
  // The first reward names no creature and the second has an unknown type. The gold after them
  // must still be paid, and the slot must be freed so that slot 1 can be opened next.
  Answer(R"({"Rewards":[{"$type":"QorvSim.Common.CreatureReward, Server","m_amount":1},
      {"$type":"QorvSim.Common.OfANewerServer, Server","m_amount":1},
      {"$type":"QorvSim.Common.ResourceReward, Server","m_resourceType":0,"m_amount":100}],"Count":3})");
  EXPECT_EQ(economy.Info().GetResourceBalance(Enums::RTYPE::GOLD), 100);
  EXPECT_EQ(Row().GetSlotStatus(0), Empty);
  Open(1);
  Answer(c_rewards);
  EXPECT_EQ(Row().GetSlotStatus(1), Empty);
}

TEST_F(LocksmithTest, ReadsSlotsFromJson) {
  // Safes 11 and 1 serve as fallbacks. The id 999 is unknown, so slot 2 gets template 11 and the
  // amounts of 1. The null entry keeps its place as an empty slot: the capacity is 3, the count 2.
  economy.Safe(11, 60, 5);
  economy.Safe(1, 60, 5);
  QSJsonReader reader(R"({"m_safeSlots":[null,{"TemplateID":20,"AmountID":20,"Level":2,"Other":{},"UnlockTimer":
      {"m_startTime":1577836800000.0,"m_length":"01:00:00"}},{"TemplateID":999,"AmountID":999,"UnlockTimer":null}]})");
  const Locksmith row(reader);
  EXPECT_EQ(row.MaxCapacity(), 3);
  EXPECT_EQ(row.SafeCount(), 2);
  EXPECT_EQ(row.GetSlotStatus(1), Unlocking);
  EXPECT_EQ(row.GetSafe(2)->Template->TemplateID, 11);
  EXPECT_EQ(row.GetSafe(2)->AmountsTemplate()->m_templateID, 1);
  EXPECT_FALSE(CrateData(999, 1).AmountsTemplate() == nullptr);

  SafeTemplate unknownRank;
  unknownRank.m_lootAmountID = 0;
  unknownRank.m_lootAmountCategory = "Nothing";
  EXPECT_EQ(New<CrateData>(unknownRank, 3)->AmountsTemplate()->m_templateID, 1);
}

TEST_F(LocksmithTest, OnlyLongTimersRegisterForNotifications) {
  // The limit is inclusive: exactly three hours register, one second less does not.
  for (const auto& [seconds, asks] : std::map<int32_t, size_t>{{3 * 3600, 1}, {3 * 3600 - 1, 0}}) {
    economy.analytics.clear();
    New<SafeData>(economy.Safe(seconds, seconds, 1), 1)->BeginUnlock(TimeUtility::Server());
    EXPECT_EQ(economy.analytics.size(), asks) << seconds;
  }
}

TEST_F(LocksmithTest, OnlyPvPSafesRaiseMissionEvents) {
  const struct {
    int32_t id;
    const char* category;
    bool isPvP;
  } cases[] = {{12, "", true}, {41, "PvPBand", true}, {42, "DEFENSE1", true}, {43, "pvp", false}, {44, "", false}};
  for (const auto& [id, category, isPvP] : cases) {
    SafeTemplate& kind = economy.Safe(id, 0, 0);
    kind.m_lootAmountCategory = category;
    economy.Info().Locksmith = New<Locksmith>(1);
    Add(kind);
    Open(0);
    // Drops what was heard up to here, so only events raised by the answer are judged.
    economy.heard.clear();
    Answer(c_rewards);
    EXPECT_EQ(economy.Heard<MissionLootData>() != nullptr, isPvP) << id;
  }
}

TEST(LocksmithFullReward, SumsRewardsUpToEarnedStars) {
  const auto manager = New<LocksmithFullRewardManager>();
  manager->Manifest = New<LocksmithFullRewardManager::LocksmithFullRewardManifest>();
  EXPECT_EQ(manager->GetRewardAmount(2), 0);
  manager->Manifest->m_rewards = {10, 20, 30};
  // The rewards are added up to and including the index of the stars: 2 stars give 10 + 20 + 30.
  // More stars than entries add nothing, and negative stars give 0.
  for (const auto& [stars, amount] : std::map<int32_t, int32_t>{{-1, 0}, {0, 10}, {2, 60}, {5, 60}}) {
    EXPECT_EQ(manager->GetRewardAmount(stars), amount) << stars;
  }
}

}  // namespace qorv
