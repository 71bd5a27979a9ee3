#include "simulation/player/CitizenData.h"

#include <gmock/gmock.h>

#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/QuestManager.h"
#include "tests/simulation/economy/TestEconomy.h"
#include "tests/simulation/town/TestTownLevels.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(CitizenData, ReadsTheOldNamesFromRecordsOnly) {
  const std::string old =
      R"("TemplateID":7,"m_currentLevel":4,"m_rewardTokens":5,"CurrentQuestID":6,"FLG":3,"IsNew":false})";
  const auto citizen =
      SerializerBridge::FromJson(R"({"Obj":{"$type":"QorvSim.Common.CitizenData, QVClient",)" + old + "}")
          .GetObject<CitizenData>();
  ASSERT_TRUE(citizen);
  EXPECT_EQ(citizen->TemplateID(), 7);
  EXPECT_EQ(citizen->Level(), 4);
  EXPECT_EQ(citizen->RewardTokens(), 5);
  EXPECT_EQ(citizen->CurrentQuestID, 6);
  EXPECT_TRUE(citizen->QuestCompleted());
  EXPECT_FALSE(citizen->IsNew());
  EXPECT_EQ(citizen->CrystalSlotData->OwnerTemplateID, 7);
  EXPECT_EQ(SerializerBridge::ToJson(citizen).find("IsNew"), std::string::npos);

  QSJsonReader reader("{" + old);
  const CitizenData streamed(reader);
  EXPECT_EQ(streamed.TemplateID(), 0);
  EXPECT_EQ(streamed.Level(), 1);
  EXPECT_TRUE(streamed.IsNew());
}

struct CitizenDataTest : testing::Test, TestEconomy {
  Ref<TownDataManager> townLevels =
      TestTownLevels(1, [](TownDataTemplate& a_level) { a_level.m_maxQuestsDisplayed = 2; });
  Ref<QuestManager> quests = New<QuestManager>();
  Ref<CitizenData> citizen = New<CitizenData>(c_unit, 49);

  CitizenDataTest() {
    quests->Manifest = New<QuestManager::QuestManifest>();
    data->AllCitizens.push_back(citizen);
    Load();
  }
  void TokenUpgraded(int32_t a_templateID, int32_t a_gold, int32_t a_level) override {
    analytics.push_back(fmt::format("{} from {} to {} with {} gold", a_templateID, citizen->Level(), a_level, a_gold));
  }
  void PostMarketingEvent(const std::string& a_name, const std::vector<int32_t>& a_arguments) override {
    analytics.push_back(fmt::format("{} {}", a_name, fmt::join(a_arguments, " ")));
  }
  void AddQuest(int32_t a_id, int32_t a_level) {
    const auto quest = New<QuestTemplate>();
    quest->TemplateID = a_id;
    quest->CitizenID = c_unit;
    quest->Level = a_level;
    quests->Manifest->QuestTemplates.push_back(quest);
    quests->Manifest->QuestDictionary.reset();
  }
};

TEST_F(CitizenDataTest, StartsFirstOpenQuestAtMaximumLevel) {
  AddQuest(30, 1);
  AddQuest(31, 50);
  AddQuest(32, 50);
  player->Challenges->m_completedQuests = {30};
  Info().InitInventory(80, 0, 0);
  citizen->LevelUp(*game);
  EXPECT_EQ(citizen->Level(), 50);
  EXPECT_THAT(analytics, ElementsAre("7 from 49 to 50 with 80 gold", "TokenUpgrade 7 50"));
  const auto* upgrade = Heard<MissionCitizenLevelUpgradeData>();
  ASSERT_TRUE(upgrade);
  EXPECT_EQ(upgrade->m_oldLevel, 49);
  EXPECT_EQ(upgrade->m_newLevel, 50);
  EXPECT_EQ(citizen->CurrentQuestID, 31);
  EXPECT_TRUE(town->GetActiveCitizenByID(c_unit));  // citizens with a quest are shown in the town

  const size_t events = heard.size();
  citizen->CurrentQuestID = 0;
  citizen->LevelUp(*game);
  EXPECT_EQ(citizen->Level(), 50);
  EXPECT_EQ(heard.size(), events);
  EXPECT_EQ(citizen->CurrentQuestID, 0);
}

TEST_F(CitizenDataTest, NewCitizenWithQuestIsNotShownInTownYet) {
  AddQuest(30, 1);
  data->AllCitizens.clear();
  town->ModifyCitizenRewardTokens(c_unit, 5, nullptr, false);
  EXPECT_EQ(data->GetCitizenDataByID(c_unit)->CurrentQuestID, 30);
  EXPECT_FALSE(town->GetActiveCitizenByID(c_unit));
}

TEST_F(CitizenDataTest, ClearsCompletedQuestWithoutSuccessor) {
  citizen->CurrentQuestID = 12;
  citizen->SetQuestCompleted(true);
  citizen->FindNextQuest(*game);
  EXPECT_EQ(citizen->CurrentQuestID, 0);
  EXPECT_FALSE(citizen->QuestCompleted());
}

TEST_F(CitizenDataTest, BooksTokenChangesInLedger) {
  std::vector<int32_t> told;
  citizen->TokenChangedEvent.Add(nullptr, [&](int32_t a_count) { told.push_back(a_count); });
  PurchaseInfo info(LedgerReason::Reward);
  citizen->SetTokenAmount(25, &info, true);
  citizen->SetTokenAmount(10, &info, true);
  citizen->ModifyTokenAmount(0, &info, true);
  citizen->ModifyTokenAmount(3, nullptr, true);
  EXPECT_THAT(told, ElementsAre(25, 10, 13));
  EXPECT_THAT(Booked(), ElementsAre("QV-QS-RESOURCE-1 25 Reward", "QV-QS-RESOURCE-1 -15 Reward"));
}

}  // namespace
}  // namespace qorv
