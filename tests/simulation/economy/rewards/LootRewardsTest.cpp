/*
 * Grants loot rewards to a player and compares the pending ledger entries, the token balance and
 * the safe slots with what each reward should cause. The fixture puts the purchase details on the
 * participant before a test runs, and the bookings made by a grant carry them. Other tests stay
 * with the reward list itself, where they check merging, bounds and sort order.
 */
#include "simulation/economy/rewards/LootRewards.h"

#include <gmock/gmock.h>

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/rewards/GrantRewardLists.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/player/CitizenData.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using enum Enums::RTYPE;

struct LootRewardsTest : testing::Test {
  LootRewardsTest() {
    const auto info = New<PurchaseInfo>(LedgerReason::Reward);
    info->transactionReferenceNumber = "the grant";
    grant->AddData(New<LootTablePurchaseData>(info));
  }
  // Tokens() reads through this entry without a null check, so a test that compares tokens calls
  // this first.
  void OwnUnit() { economy.data->AllCitizens.push_back(New<CitizenData>(TestEconomy::c_unit, 1)); }
  int32_t Tokens() { return economy.data->GetCitizenDataByID(TestEconomy::c_unit)->RewardTokens(); }

  TestEconomy economy;
  Ref<GameEventParticipant> grant = New<GameEventParticipant>(economy.game.Get());
};

}  // namespace

TEST_F(LootRewardsTest, BooksGoldForSurplusTokensAsConverted) {
  OwnUnit();
  const auto rewards = QVServiceClient::ServiceResponse(0, R"({"Rewards":[
      {"$type":"QorvSim.Common.CitizenTokenReward","m_citizenTemplateId":7,"m_amount":5,"m_extraGooAmount":250,
       "m_convertedTokenAmount":5},
      {"$type":"QorvSim.Common.ResourceReward","m_resourceType":2,"m_amount":4}],"Count":9})")
                           .Get<Ref<LootTableRewards>>();
  ASSERT_TRUE(rewards);
  // The stored Count of 9 is not used; the number comes from the two entries in the list.
  ASSERT_EQ(rewards->Count(), 2);
  for (const auto& reward : rewards->Rewards) reward->GrantReward(*grant);
  EXPECT_EQ(Tokens(), 5);
  EXPECT_FALSE(As<CitizenTokenReward>(rewards->At(0))->IsNew);
  EXPECT_THAT(TestEconomy::Booked(),
              ElementsAre("QV-QS-RESOURCE-1 5 Reward", "QV-QS-BASIC-1 250 Convert", "QV-QS-PREMIUM-1 4 Reward"));
  const auto& entries = Ledger::PendingEntries();
  // Entry 1 is the conversion: it books 250 of the basic currency and keeps the 5 converted tokens
  // as its quantity.
  EXPECT_EQ(entries[1]->itemQuantity, 5);
  for (const auto& entry : entries) EXPECT_EQ(entry->transRefNum, "the grant");
}

TEST_F(LootRewardsTest, ConversionKeepsBookingOfFollowingLists) {
  OwnUnit();
  const auto tokens = New<CitizenTokenReward>(TestEconomy::c_unit, 5);
  tokens->m_extraGooAmount = 250;
  LootTableRewards first;
  first.Rewards = {New<ResourceReward>(TP, 1)};
  LootTableRewards second;
  // The conversion books its own entry with the reason Convert. The TP reward behind it in the
  // same list shows that the reason returns to Reward afterwards.
  second.Rewards = {tokens, New<ResourceReward>(TP, 4)};
  GrantRewardLists({{1, &first}, {2, &second}}, "");
  EXPECT_THAT(TestEconomy::Booked(), ElementsAre("QV-QS-PREMIUM-1 1 Reward", "QV-QS-RESOURCE-1 5 Reward",
                                                 "QV-QS-BASIC-1 250 Convert", "QV-QS-PREMIUM-1 4 Reward"));
}

TEST_F(LootRewardsTest, IgnoreUnknownTemplates) {
  const auto rewards = QVServiceClient::ServiceResponse(0, R"({"Rewards":[null,
      {"$type":"QorvSim.Common.CitizenTokenReward","m_citizenTemplateId":999,"m_amount":5},
      {"$type":"QorvSim.Common.DefenseTowerTokenReward","TowerDataTemplateId":999,"m_amount":5},
      {"$type":"QorvSim.Common.CrystalAttributeDataReward","m_amount":1},
      {"$type":"QorvSim.Common.ResourceReward","m_resourceType":2,"m_amount":4}]})")
                           .Get<Ref<LootTableRewards>>();
  ASSERT_TRUE(rewards);
  const size_t citizens = economy.data->AllCitizens.size();
  // The loop calls through each reference without a check, so the null has to be dropped while
  // reading. The 999 ids and the crystal reward without data grant nothing, and none of them may
  // stop the valid resource reward at the end.
  for (const auto& reward : rewards->Rewards) reward->GrantReward(*grant);
  EXPECT_EQ(economy.data->AllCitizens.size(), citizens);
  EXPECT_TRUE(economy.data->AllDefenseTowers.empty());
  EXPECT_THAT(TestEconomy::Booked(), ElementsAre("QV-QS-PREMIUM-1 4 Reward"));
}

TEST_F(LootRewardsTest, CombinesRewardsOfSameKind) {
  LootTableRewards rewards;
  const auto first = New<CitizenTokenReward>(7, 3);
  for (const Ref<LootTableReward>& reward : std::vector<Ref<LootTableReward>>{
           first, New<CitizenTokenReward>(7, 5), New<CitizenTokenReward>(9, 1), New<XPReward>(10), New<XPReward>(15),
           New<SafeReward>(1), New<SafeReward>(1), New<ResourceReward>(GOLD, 1), New<ResourceReward>(TP, 1)}) {
    rewards.AddReward(reward);
  }
  std::vector<int32_t> amounts;
  for (const auto& reward : rewards.Rewards) amounts.push_back(reward->Amount);
  // Equal unit tokens add up, 3 + 5 = 8, and so does experience, 10 + 15 = 25. Unit 9 and the two
  // resources differ in kind, and the two safes stay separate although their id is the same.
  EXPECT_THAT(amounts, ElementsAre(8, 1, 25, 1, 1, 1, 1));
  EXPECT_EQ(rewards.At(0), first.Get());
  EXPECT_FALSE(rewards.At(-1));
  EXPECT_FALSE(rewards.At(7));
  // A list may be merged into itself. Its 7 entries are appended without combining, which gives
  // 14.
  rewards.MergeLootRewards(&rewards);
  EXPECT_EQ(rewards.Count(), 14);
}

TEST_F(LootRewardsTest, AreSortedByKind) {
  const auto crystal = New<CrystalAttributeData>();
  crystal->Rarity = Enums::RARITY::RARE;
  const auto token = New<CitizenTokenReward>(TestEconomy::c_unit, 1);
  const std::vector<std::pair<Ref<LootTableReward>, int32_t>> cases = {{New<ResourceReward>(GOLD, 1), 0},
                                                                       {New<ResourceReward>(TP, 1), 1},
                                                                       {New<ResourceReward>(DUST, 1), 19},
                                                                       {New<MarketEventCurrencyReward>(1, 1), 2},
                                                                       {token, 9},
                                                                       {New<CrystalAttributeDataReward>(crystal, 1), 5},
                                                                       {New<BoosterReward>(1), 16}};
  for (const auto& [reward, order] : cases) EXPECT_EQ(static_cast<int32_t>(reward->GetSortOrder()), order);
  token->m_hasBeenUpdated = true;
  EXPECT_EQ(token->GetSortOrder(), Enums::LOOTSORTORDER::RARE);
}

TEST_F(LootRewardsTest, NewCitizenGetsOneRandomToken) {
  // Gives the owned unit the rarity of the second draw; the LEGENDARY draw before it books
  // nothing.
  economy.units->FindUnit(TestEconomy::c_unit)->Rarity = Enums::RARITY::EPIC;
  CitizenTokenRandomReward none(Enums::RARITY::LEGENDARY, 10);
  none.GrantReward(*grant);
  EXPECT_TRUE(TestEconomy::Booked().empty());
  OwnUnit();
  CitizenTokenRandomReward reward(Enums::RARITY::EPIC, 10);
  reward.GrantReward(*grant);
  EXPECT_EQ(Tokens(), 10);
}

TEST_F(LootRewardsTest, SafeNeedsFreeSlot) {
  economy.Safe(20, 60, 1);
  economy.Info().Locksmith = New<Locksmith>(1);
  SafeReward(999).GrantReward(*grant);
  EXPECT_EQ(economy.Info().Locksmith->SafeCount(), 0);
  SafeReward reward(20);
  reward.GrantReward(*grant);
  const SafeData* safe = economy.Info().Locksmith->GetSafe(0);
  ASSERT_TRUE(safe);
  // The only slot is taken, so this grant must leave the first safe alone; comparing pointers also
  // catches a replacement with equal data.
  reward.GrantReward(*grant);
  EXPECT_EQ(economy.Info().Locksmith->GetSafe(0), safe);
}

TEST_F(LootRewardsTest, GrantingRequiresGame) {
  ServerShared::EventParticipant plain;
  // The participant is cast by reference to one with a game, so a wrong type throws before
  // anything is booked.
  EXPECT_THROW(ResourceReward(GOLD, 1).GrantReward(plain), std::bad_cast);
  EXPECT_THROW(CitizenTokenReward(7, 1).GrantReward(plain), std::bad_cast);
  EXPECT_EQ(economy.Info().GetResourceBalance(GOLD), 0);
}

}  // namespace qorv
