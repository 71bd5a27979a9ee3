/*
 * Writes results as JSON, runs them on an event and checks the rewards they put on the roll. Run()
 * clears the roll, parses the text and returns what the results added, so each call stands for one
 * roll. The fixture also starts an event whose market outlasts it and records the analytics and
 * offer calls in a list. Rewards reach the player only when a test grants them afterwards.
 */
#include "simulation/economy/rewards/RewardResults.h"

#include <gmock/gmock.h>

#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/economy/safes/DMBoosterManager.h"
#include "tests/simulation/world/TestEvents.h"
#include "tests/support/Authored.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct RewardResultsTest : testing::Test, TestEvents {
  RewardResultsTest() {
    const auto amounts = New<LootAmountsTemplate>();
    amounts->m_totalTokens = 100;
    amounts->m_rareTokens = 10;
    roll->Amounts = New<LootAmountsData>(amounts, 1.0f);
    event->AddData(roll);
    Begin(TimeSpan::FromHours(1), TimeSpan::FromHours(2));
  }
  // Runs the result like an option of a loot table and returns its rewards.
  std::vector<Ref<LootTableReward>> Run(const std::string& a_result) {
    roll->Rewards->Clear();
    // The text of a_result starts inside the quotes of the type name, so it has to close them
    // itself. It may also close the object and open another one, which runs two results in one
    // roll.
    Authored<LootResultList>(R"({"m_results": [{"type": ")" + a_result + "}]}")->RunResults(*event);
    return roll->Rewards->Rewards;
  }
  int32_t TokensLeft() const {
    // Adds both rarities, so a test need not know which one a token was taken from.
    return roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::COMMON) +
           roll->Amounts->TokenPool->RemainingTokens(Enums::RARITY::RARE);
  }
  void PostMarketingEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments) override {
    for (const int32_t argument : a_arguments) analytics.push_back(fmt::format("{} {}", a_name, argument));
  }
  void CheckForDMOffers() override { analytics.push_back("offers"); }

  Ref<LootTableEventData> roll = New<LootTableEventData>(1);
  Ref<GameEventParticipant> event = New<GameEventParticipant>(game.Get());
};

}  // namespace

// Each result is written as in the content, with the amount that it gives by itself and with an override of 5.
TEST_F(RewardResultsTest, AddOneRewardToTheRoll) {
  const struct {
    const char* result;
    const TypeInfo& reward;
    int32_t amount, fixedAmount;
    bool isOfPool;
  } cases[] = {
      {R"(ResAddRewardTokens", "m_citizenTemplateID": 7)", CitizenTokenReward::StaticType(), 1, 5, true},
      {R"(ResAddDefenseRewardTokens", "TowerDataTemplateID": 9)", DefenseTowerTokenReward::StaticType(), 1, 5, true},
      {R"(ResAddRandomRewardTokens", "m_rarity": "EPIC", "m_minAmount": 3, "m_maxAmount": 4)",
       CitizenTokenRandomReward::StaticType(), 3, 3, false},
      {R"(ResAddRandomDefenseRewardTokens", "m_minAmount": 2, "m_maxAmount": 2)",
       DefenseTowerTokenRandomReward::StaticType(), 2, 2, false},
      {R"(ResAddResource", "m_resourceID": "DUST")", ResourceReward::StaticType(), 0, 5, false},
      {R"(ResAddActiveEventCurrency", "m_eventMarketTID": 50)", MarketEventCurrencyReward::StaticType(), 0, 5, false},
      {R"(ResAddCrate", "m_templateID": 20)", CrateReward::StaticType(), 0, 0, false},
      {R"(ResAddSafe", "m_templateID": 20)", SafeReward::StaticType(), 1, 1, false},
      {R"(ResAddBooster", "m_BoosterID": 3)", BoosterReward::StaticType(), 1, 1, false},
      {R"(ResAddExperience")", XPReward::StaticType(), 1, 1, false},
  };
  for (const auto& [result, reward, amount, fixedAmount, isOfPool] : cases) {
    SCOPED_TRACE(result);
    const int32_t tokens = TokensLeft();
    const auto own = Run(result);
    ASSERT_EQ(own.size(), 1u);
    EXPECT_EQ(&own[0]->Type(), &reward);
    EXPECT_EQ(own[0]->Amount, amount);
    EXPECT_EQ(TokensLeft() < tokens, isOfPool);
    EXPECT_TRUE(roll->IgnoreUpdateRewards.empty());

    const int32_t tokensBefore = TokensLeft();
    // The override replaces the amount of unit and tower tokens and of currencies, and the pool
    // stays untouched. Random tokens, crates, safes, boosters and experience keep their own
    // amount. A result that used the override puts one reward on the ignore list.
    event->AddData(New<OverrideLootAmountEventData>(5));
    const auto fixed = Run(result);
    ASSERT_EQ(fixed.size(), 1u);
    EXPECT_EQ(fixed[0]->Amount, fixedAmount);
    EXPECT_EQ(TokensLeft(), tokensBefore);
    EXPECT_EQ(roll->IgnoreUpdateRewards.size(), fixedAmount == 5 ? 1u : 0u);
    roll->IgnoreUpdateRewards.clear();
    event->RemoveDataByType<OverrideLootAmountEventData>();

    // Without roll data on the event a result has nowhere to put its reward. Run() reads the
    // member roll, which it has just cleared, so it returns an empty list. The data goes back on
    // the event for the next case.
    event->RemoveDataByType<LootTableEventData>();
    EXPECT_TRUE(Run(result).empty());
    event->AddData(roll);
  }
}

TEST_F(RewardResultsTest, GiveNothingForUnknownTemplates) {
  for (const char* result : {R"(ResAddActiveEventCurrency", "m_eventMarketTID": 99)",
                             R"(ResAddGeneratedUnitListReward", "GeneratedTableID": 99)",
                             R"(ResRollLootTable", "m_lootTableID": 99)", R"(ResAddCrystal", "m_generatorID": 1)",
                             R"(ResCFGrantDerivedCurrency", "m_currencyType": "TP", "m_percentage": 0.5)",
                             R"(ResCFGrantLootBundle", "m_lootID": 20)", R"(ResCFShowDMOffer", "SKU": "Kite")"}) {
    EXPECT_TRUE(Run(result).empty()) << result;
  }
  // Even the known market 50 gives nothing while the player has no event data.
  player->QorvEventData = nullptr;
  EXPECT_TRUE(Run(R"(ResAddActiveEventCurrency", "m_eventMarketTID": 50)").empty());
  // This result is refused with an exception, unlike the unknown ids above, which are passed over
  // quietly.
  EXPECT_THROW(Run(R"(ResAddCreature", "m_creatureTemplateId": 7)"), std::logic_error);
}

TEST_F(RewardResultsTest, NestedTableAddsToSameRoll) {
  loot->LootTables->LootTemplates = {Authored<LootTableTemplate>(R"({"m_templateID": 5, "Entries": {"Options": [
      {"Weight": 1, "Option": {"m_results": [{"type": "ResAddResource", "m_resourceID": "GOLD"}]}}]}})")};
  event->AddData(New<OverrideLootAmountEventData>(5));
  // The nested table and the second result each give 5 GOLD under the override, and the shared
  // roll combines them to 10.
  const auto rewards =
      Run(R"(ResRollLootTable", "m_lootTableID": 5}, {"type": "ResAddResource", "m_resourceID": "GOLD")");
  ASSERT_EQ(rewards.size(), 1u);
  EXPECT_EQ(rewards[0]->Amount, 10);
}

TEST_F(RewardResultsTest, RewardsReachThePlayer) {
  const auto boosterOffers = New<DMBoosterManager>();
  boosterOffers->Manifest->BoosterTemplates = {Authored<DMBoosterTemplate>(R"({"m_templateID": 3})")};
  boosterOffers->Manifest->OnPostLoad();
  const int32_t experience = data->XP->Points();
  event->AddData(New<OverrideLootAmountEventData>(5));
  for (const char* result : {R"(ResAddBooster", "m_BoosterID": 3)", R"(ResAddBooster", "m_BoosterID": 99)",
                             R"(ResAddExperience")", R"(ResAddActiveEventCurrency", "m_eventMarketTID": 50)"}) {
    for (const auto& reward : Run(result)) reward->GrantReward(*event);
  }
  // Experience does not take the override and adds 1, while the event currency adds 5.
  EXPECT_EQ(data->XP->Points(), experience + 1);
  EXPECT_EQ(Market().CurrencyBalance, 5);
  EXPECT_THAT(std::vector(analytics.begin(), analytics.begin() + 2), ElementsAre("Booster 3", "offers"));
  // The known booster asks for offers once; booster 99 does not ask for them.
  EXPECT_EQ(std::ranges::count(analytics, "offers"), 1);

  // The reward is made while the event runs and granted at 1.5 hours, between its end at 1 hour
  // and the market's at 2 hours. The time of the grant decides, so the balance stays at 5.
  const auto currency = Run(R"(ResAddActiveEventCurrency", "m_eventMarketTID": 50)");
  Wait(TimeSpan::FromMinutes(90));  // the event has ended, but its market is still open
  currency.at(0)->GrantReward(*event);
  EXPECT_EQ(Market().CurrencyBalance, 5);
}

}  // namespace qorv
