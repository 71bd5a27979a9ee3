/*
 * Rolls loot tables with a seeded random generator and reads the outcome from the roll data on the
 * event, where the results that ran have put their rewards. A roll filters the options by their
 * requirements, weighs them, with a history lowering those that came up often, and runs the
 * results of the one it draws. The fixture shares one table, roll and history among its helpers,
 * so Roll() clears earlier rewards first. Other tests cover lookups by level, reward cycles and
 * defence crates.
 */
#include <gmock/gmock.h>

#include "net/server_actions/RewardActions.h"
#include "serialization/json/JsonTypeAbstractorClient.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/RewardCycleManager.h"
#include "simulation/economy/rewards/RewardResults.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/rules/Requirement.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct LootTableTest : testing::Test {
  LootTableTest() {
    economy.loot->LootTables->LootTemplates = {table};
    event->AddData(roll);
  }
  Ref<LootResultList> Option(int32_t a_weight, Ref<ServerShared::Result> a_result = nullptr) {
    const auto option = New<LootResultList>();
    if (a_result) option->AddResult(a_result);
    table->AddEntry(option, a_weight);
    return option;
  }
  // Each option gives a safe whose template id identifies the option.
  void Options(const std::vector<int32_t>& a_weights) {
    table->Entries->Options.clear();
    int32_t unit = 1000;
    for (const int32_t weight : a_weights) Option(weight, New<ResAddSafe>(unit++));
  }
  std::vector<int32_t> Roll(int32_t a_times) {
    roll->Rewards->Clear();
    for (int32_t i = 0; i < a_times; ++i) table->Roll(*event);
    std::vector<int32_t> picked;
    // Safes are not combined, so each roll leaves its own reward, and its id minus 1000 is the
    // index of the option: 1002 stands for option 2.
    for (const auto& reward : roll->Rewards->Rewards)
      picked.push_back(As<SafeReward>(reward.Get())->TemplateID() - 1000);
    return picked;
  }
  LootHistoryData& History() { return *histories->HistoryData->at("H"); }
  std::vector<int32_t> Weights() { return table->GetLootWeights(*event, *table->Entries); }
  // Sets up a history that starts to change weights at a_min rolls and is cleared once it has
  // exceeded a_max. The shared name links the table to its limits. History() looks the entry up
  // with at(), so it needs this call first.
  void KeepHistory(int32_t a_min, int32_t a_max) {
    const auto limits = New<LootHistoryTemplate>();
    limits->Name = table->HistoryName = "H";
    limits->MinHistorySize = a_min;
    limits->MaxHistorySize = a_max;
    economy.loot->HistoryManifest->Templates = {limits};
    economy.loot->HistoryManifest->OnPostLoad();
    event->AddData(histories);
    Weights();  // creates the history
  }

  TestEconomy economy;
  Ref<LootTableTemplate> table = New<LootTableTemplate>(5);
  Ref<LootTableEventData> roll = New<LootTableEventData>(1);
  Ref<LootHistoryEventData> histories = New<LootHistoryEventData>();
  Ref<GameEventParticipant> event = New<GameEventParticipant>(economy.game.Get());
};

struct Never final : ServerShared::Requirement {
  bool TestRequirement(ServerShared::EventParticipant&) override { return false; }
};

}  // namespace

TEST_F(LootTableTest, SameSeedGivesSameLoot) {
  Options({1, 2, 3});
  EXPECT_THAT(Roll(5), ElementsAre(2, 1, 2, 2, 2));
  // Restarts the numbers, so that the second expectation does not depend on how many the first
  // five rolls used. Options 0 and 2 have weight 0 and cannot come up.
  economy.game->Random->ResetSequence(1);
  Options({0, 5, 0, 5});
  EXPECT_THAT(Roll(5), ElementsAre(3, 1, 3, 3, 3));
}

TEST_F(LootTableTest, DrawsRandomNumberEvenWithoutPossibleOption) {
  const auto never = New<Never>();
  never->SetApplyNOT(true);  // ignored by loot tables
  Option(5, New<ResAddSafe>(1000))->AddRequirement(never);
  // The copy starts in the same state. One NextFixed brings it level with the original, so a roll
  // that finds no option still uses exactly one number and later draws stay in step.
  RandomManager other = *economy.game->Random;
  EXPECT_FALSE(table->Roll(*event));
  other.NextFixed(FixedValue(), FixedValue());
  EXPECT_EQ(economy.game->Random->NextInt(0, 1 << 30), other.NextInt(0, 1 << 30));
  EXPECT_EQ(table->Entries->Options[0]->Weight, 5);
}

TEST_F(LootTableTest, ReducesWeightsOfFrequentOptions) {
  Options({50, 50});
  KeepHistory(10, 20);
  for (int32_t i = 0; i < 9; ++i) History().AddRollToRecord(i < 7 ? 0 : 1);
  EXPECT_THAT(Weights(), ElementsAre(50, 50));
  History().AddRollToRecord(1);
  // From 10 rolls on the history counts. Each weight is doubled and reduced by the option's share
  // of the rolls times the total weight: 2 * 50 - 0.7 * 100 = 30 and 2 * 50 - 0.3 * 100 = 70.
  EXPECT_THAT(Weights(), ElementsAre(30, 70));
  // The limit is checked before a roll is recorded: 20 rolls still grow to 21, and the next roll
  // clears the history and is then counted as 1.
  Roll(11);
  EXPECT_EQ(History().m_numRolls, 21);
  Roll(1);
  EXPECT_EQ(History().m_numRolls, 1);

  // As a float, 21 / 25 is slightly less than 0.84.
  Options({75});
  History().m_entryRolls = {21};
  History().m_numRolls = 25;
  economy.loot->HistoryManifest->Templates[0]->MaxHistorySize = 100;
  EXPECT_THAT(Weights(), ElementsAre(150 - 62));
  History().ClearHistory();
  economy.loot->HistoryManifest->Templates[0]->MinHistorySize = 0;
  // With no rolls and a minimum of 0 the history already applies, but the share counts as 0, so
  // only the doubling remains.
  EXPECT_THAT(Weights(), ElementsAre(150));
}

TEST_F(LootTableTest, ProvidesPossibleRewardsForScreens) {
  Option(0, New<ResAddCrystal>(1));
  Option(1, New<ResAddRandomRewardTokens>(Enums::RARITY::EPIC, 1, 2));
  EXPECT_FALSE(table->CanGiveCrystal());
  EXPECT_EQ(table->Entries->GetLowestPossibleRarity(), Enums::RARITY::EPIC);
  Option(0, New<ResAddRewardTokens>(TestEconomy::c_unit));
  // An option with weight 0 counts here, unlike for CanGiveCrystal. A second option with tokens
  // makes the answer -1, even for the same unit.
  EXPECT_EQ(table->GetCitizenId(), TestEconomy::c_unit);
  Option(1, New<ResAddRewardTokens>(TestEconomy::c_unit));
  EXPECT_EQ(table->GetCitizenId(), -1);
  EXPECT_EQ(table->GetTowerId(), -1);
  EXPECT_EQ(table->Entries->GetLowestPossibleRarity(), Enums::RARITY::RARE);
  Option(1, New<ResAddCrystal>(1));
  EXPECT_TRUE(table->CanGiveCrystal());
}

TEST_F(LootTableTest, FixedAmountsDoNotUseTokenPool) {
  const auto amounts = New<LootAmountsTemplate>();
  amounts->m_totalTokens = 40;
  amounts->m_rareTokens = 10;
  roll->Amounts = New<LootAmountsData>(amounts, 0.5f);
  const auto results = New<LootResultList>();
  results->AddResult(New<ResAddRewardTokens>(TestEconomy::c_unit));
  results->AddResult(New<ResAddResource>(Enums::RTYPE::GOLD));
  results->RunResults(*event);
  // Half of 40 tokens is 20, with 5 of them rare. The unit token takes one rare token, which
  // leaves 4 rare and 15 common.
  EXPECT_EQ(roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::RARE), 4);
  EXPECT_EQ(roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::COMMON), 15);
  EXPECT_EQ(roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::EPIC), 1);
  EXPECT_TRUE(roll->IgnoreUpdateRewards.empty());

  event->AddData(New<OverrideLootAmountEventData>(5));
  results->RunResults(*event);
  EXPECT_EQ(roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::RARE), 4);
  EXPECT_EQ(roll->IgnoreUpdateRewards.size(), 2u);
  ASSERT_EQ(roll->Rewards->Count(), 2);  // rewards of the same kind were combined
  EXPECT_EQ(roll->Rewards->At(0)->Amount, 6);
  EXPECT_EQ(roll->Rewards->At(1)->Amount, 5);

  event->RemoveDataByType<LootTableEventData>();
  EXPECT_FALSE(ResAddSafe(1).RunResult(*event));
}

TEST_F(LootTableTest, GeneratedTableGivesUnlockedUnits) {
  const auto generated = New<GeneratedLootTableTemplate>();
  for (const std::vector<int32_t>& ids : std::vector<std::vector<int32_t>>{{99}, {11, 12}, {13}}) {
    generated->m_levelData.push_back(New<GeneratedLootTableTemplate::LevelData>());
    generated->m_levelData.back()->m_templateIDs = ids;
  }
  // The ids at index 0 are not offered. A level above the last index starts at the last one, and
  // the list goes down from there: 13, then 11 and 12.
  EXPECT_THAT(generated->GetTemplatesForLevel(5), ElementsAre(13, 11, 12));
  EXPECT_THAT(generated->GetTemplatesForLevel(1), ElementsAre(11, 12));
  EXPECT_EQ(generated->Roll(*economy.game->Random, 0, std::nullopt), -1);
  // The set excludes ids, so 12 is the only one left and the random number does not matter.
  EXPECT_EQ(generated->Roll(*economy.game->Random, 5, std::set<int32_t>{11, 13}), 12);
  EXPECT_FALSE(generated->HasValidTemplatesToAward(5, std::set<int32_t>{11, 12, 13}));
}

TEST_F(LootTableTest, FallsBackToAmountsOfNextHigherLevel) {
  for (const auto& [id, level] : std::map<int32_t, int32_t>{{1, 3}, {2, 9}, {3, 7}, {4, 7}}) {
    const auto amounts = New<LootAmountsTemplate>();
    amounts->m_templateID = id;
    amounts->m_level = level;
    amounts->m_lootCategory = "PvP";
    economy.loot->AmountsManifest->AmountTemplates.push_back(amounts);
  }
  // Level 7 is the lowest one at or above 5. Two templates have it, and the first in the list
  // wins.
  EXPECT_EQ(economy.loot->GetLootAmounts(5, "PvP")->m_templateID, 3);
  EXPECT_EQ(economy.loot->GetLootAmounts(9, "PvP")->m_templateID, 2);
  EXPECT_FALSE(economy.loot->GetLootAmounts(10, "PvP"));
  EXPECT_FALSE(economy.loot->GetLootAmounts(5, "pvp"));

  LootAmountsTemplate amounts;
  for (const int32_t id : {-1, 7}) {
    amounts.m_eventCurrencies.push_back(New<LootAmountsTemplate::EventCurrencyRange>());
    amounts.m_eventCurrencies.back()->m_eventID = id;
  }
  EXPECT_EQ(amounts.GetEventCurrencyRange(7)->m_eventID, 7);
  // The range with id -1 serves events without their own range, while 7 gets its own although -1
  // comes first.
  EXPECT_EQ(amounts.GetEventCurrencyRange(8)->m_eventID, -1);
}

TEST_F(LootTableTest, CycleGivesSafesOrRollsTables) {
  Options({1});
  const auto cycle = New<RewardCycleManager>();
  EXPECT_FALSE(cycle->GetEntry(0));
  cycle->Manifest = New<RewardCycleManager::RewardCycleManifest>();
  for (const RewardIDType type : {RewardIDType::SAFE, RewardIDType::LOOT}) {
    cycle->Manifest->CycleEntries.push_back(New<RewardCycleEntry>());
    cycle->Manifest->CycleEntries.back()->IDType = type;
    // The same id means safe template 5 for one type and loot table 5 for the other, whose single
    // option gives safe 1000.
    cycle->Manifest->CycleEntries.back()->RewardID = 5;
  }
  EXPECT_EQ(cycle->GetMaxValue(), 2);
  for (const int32_t slot : {0, 1}) cycle->GetEntry(slot)->GetReward(*event);
  ASSERT_EQ(roll->Rewards->Count(), 2);
  EXPECT_EQ(As<SafeReward>(roll->Rewards->At(0))->TemplateID(), 5);
  EXPECT_EQ(As<SafeReward>(roll->Rewards->At(1))->TemplateID(), 1000);
}

TEST_F(LootTableTest, GrantsDefenceCrateAndNotifiesServer) {
  const auto crates = New<SurvivalRewardManager>();
  crates->Manifest = New<SurvivalRewardManager::SurvivalRewardManifest>();
  crates->Manifest->Rewards = {SurvivalRewardManager::CreateEntry(1, 20)};
  crates->Manifest->MaxRewards = 2;
  economy.Safe(20, 0, 0);
  StartPlayerDefenseRewardResult result;
  // Without a band the server is still told, but no crate is added.
  EXPECT_TRUE(result.RunResult(*event));
  EXPECT_EQ(economy.player->PvP->NumCratesToOpen(), 0);
  EXPECT_EQ(TestEconomy::Action<StartPlayerDefenseRewardsAction>()->m_rewardBand, Enums::SURVIVALREWARDBAND::NONE);
  result.m_rewardBand = Enums::SURVIVALREWARDBAND::BRONZE;
  EXPECT_TRUE(result.RunResult(*event));
  EXPECT_EQ(economy.player->PvP->NumCratesToOpen(), 1);
  EXPECT_EQ(TestEconomy::Action<StartPlayerDefenseRewardsAction>()->m_rank, 1);
}

TEST(RewardResults, AreFoundByFullName) {
  EXPECT_EQ(JsonTypeAbstractorClient::BindToType("", "QorvSim.Common.ResAddResource"), &ResAddResource::StaticType());
}

}  // namespace qorv
