#include "simulation/world/PvPData.h"

#include <gmock/gmock.h>

#include "net/server_actions/RewardActions.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "tests/simulation/economy/TestEconomy.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Band = Enums::SURVIVALREWARDBAND;

Ref<PvPData> Read(const std::string& a_text) {
  QSJsonReader reader(a_text);
  return New<PvPData>(reader);
}

// Up to three crates can wait to be opened. They arrive one hour apart.
struct DefenceCrateTest : testing::Test {
  TestEconomy economy;
  Ref<SurvivalRewardManager> manager = New<SurvivalRewardManager>();
  SafeTemplate& safe = economy.Safe(20, 0, 0);
  std::vector<bool> opened;  // for each crate, whether there were rewards

  DefenceCrateTest() {
    manager->Manifest = New<SurvivalRewardManager::SurvivalRewardManifest>();
    manager->Manifest->MaxRewards = 3;
    manager->Manifest->TimeBetweenRewards = 60;
    manager->Manifest->MaxDefenseRecords = 5;
    manager->Manifest->Rewards = {SurvivalRewardManager::CreateEntry(1, 20), SurvivalRewardManager::CreateEntry(2, 21)};
  }
  ~DefenceCrateTest() override { manager->Manifest = nullptr; }
  PvPData& Standing() const { return *economy.player->PvP; }
  SurvivalRewardData* Add() {
    return Standing().AddCrate(New<SurvivalCrateData>(safe, 1, Band::SILVER), *economy.data);
  }
  void Open(int32_t a_index) {
    Standing().RewardCrate(Standing().GetRewardData(a_index),
                           [this](LootTableRewards* a_rewards) { opened.push_back(a_rewards != nullptr); });
  }
  static void Answer(Ref<LootTableRewards> a_rewards) {
    const Ref<SafeLootRoll> roll = TestEconomy::Action<SafeLootRoll>();
    ASSERT_TRUE(roll);
    roll->OnActionProcessed(*roll, Value(a_rewards));
  }
};

}  // namespace

TEST(PvPDataTest, ReadsSharedDataAtBothLevels) {
  const Ref<PvPData> standing = Read(R"({"m_currentBandID":3,"m_currentStreak":-3,"Shared":{"ELO":1042}})");
  EXPECT_EQ(standing->DisplayELO(), 4042);
  EXPECT_EQ(standing->LossStreak(), 3);
  standing->UpdateAttackRecord(true, 10, 99, -1, 0);
  EXPECT_EQ(standing->WinStreak(), 1);
  EXPECT_EQ(Read(R"({"ELO":1007})")->Shared->ELO, 1007);
}

TEST(PvPDataTest, InvalidTimesAreInThePast) {
  for (const char* time : {"null", "NaN", "-1e300"}) {
    const Ref<PvPData> standing = Read(fmt::format(
        R"({{"DailyRecordResetTime":{0},"m_guildJoinTime":{0},"m_pendingRewards":[{{"m_timeAwarded":{0}}}]}})", time));
    EXPECT_TRUE(standing->DailyRecordResetTime->IsExpired());
    EXPECT_EQ(standing->GuildMembershipDuration(), TimeSpan());
    EXPECT_LT(standing->GetRewardData(0)->m_timeAwarded.AsDateTime(), TimeUtility::Server());
  }
}

TEST(PvPDataTest, CanSkipDelayOfNewGuildMember) {
  PvPData standing;
  standing.CompleteTokenActionDelay(TimeSpan::FromHours(8));
  EXPECT_GE(standing.GuildMembershipDuration(), TimeSpan::FromHours(8));
}

TEST(PvPDataTest, KeepsLatestResults) {
  PvPData standing;
  for (int i = 0; i < 12; ++i) standing.UpdateAttackRecord(i < 4, 10, 5, -1, 0);
  EXPECT_EQ(standing.Wins(), 2);
  EXPECT_EQ(standing.Losses(), 8);
  EXPECT_EQ(standing.LossStreak(), 5);
  EXPECT_EQ(standing.TotalWins(), 4);
}

TEST(PvPDataTest, CountsStarsOfAttacksBeforeFirstDefence) {
  const Ref<PvPData> standing = Read(R"({"m_previousAttacks":[1,3],"m_previousAttackStarAvg":1.0})");
  EXPECT_EQ(standing->TotalStarAvg(), 2);
  EXPECT_EQ(standing->NetTotalStarAvg(), 1);
}

TEST(PvPDataTest, CountsFirstStarsAfterDefencesWithoutStars) {
  const Ref<PvPData> standing = Read(R"({"PreviousDefenses":[0]})");
  standing->StorePreviousValues();
  EXPECT_EQ(standing->NetTotalStarAvg(), 0);  // the newspaper shows negative changes in red
  standing->Shared->PreviousDefenses = {0, 2};
  EXPECT_EQ(standing->NetTotalStarAvg(), 1);
}

TEST(PvPDataTest, CountsStarsOfFirstDefences) {
  const Ref<PvPData> standing = Read(R"({"m_previousAttacks":[3]})");
  standing->StorePreviousValues();
  EXPECT_EQ(standing->NetTotalStarAvg(), 0);
  standing->Shared->PreviousDefenses = {0, 2};
  EXPECT_EQ(standing->NetTotalStarAvg(), 1);
}

TEST(PvPDataTest, CountsStarsOfVeryFirstFight) {
  const Ref<PvPData> standing = Read("{}");
  standing->StorePreviousValues();
  standing->Shared->PreviousDefenses = {3};
  EXPECT_EQ(standing->NetTotalStarAvg(), 3);
}

TEST_F(DefenceCrateTest, CratesArriveOneHourApart) {
  const DateTime noon = TimeUtility::Server();
  for (const auto& [wait, hours] : {std::pair{0, 0}, {30, 1}, {10, 2}}) {
    economy.Wait(TimeSpan::FromMinutes(wait));
    const SurvivalRewardData* crate = Add();
    ASSERT_TRUE(crate);
    EXPECT_EQ(crate->m_timeAwarded.AsDateTime(), noon + TimeSpan::FromHours(hours));
  }
  EXPECT_FALSE(Standing().NextReportTimer());
  EXPECT_FALSE(Add());

  const SurvivalRewardData* first = Standing().GetRewardData(0);
  const SurvivalRewardData* last = Standing().GetRewardData(2);
  Open(1);
  EXPECT_EQ(TestEconomy::Action<SafeLootRoll>()->m_location, CrateStorageLocation::Survival);
  Open(0);  // refused while another crate is being opened
  EXPECT_THAT(opened, ElementsAre(false));
  Answer(New<LootTableRewards>());
  EXPECT_THAT(opened, ElementsAre(false, true));
  ASSERT_EQ(Standing().NumCratesToOpen(), 2);
  EXPECT_EQ(Standing().GetRewardData(0), first);
  EXPECT_EQ(Standing().GetRewardData(1), last);
  ASSERT_TRUE(Standing().NextReportTimer());
  EXPECT_EQ(Standing().NextReportTimer()->EndTime(), TimeUtility::Server() + TimeSpan::FromHours(1));
}

TEST_F(DefenceCrateTest, CrateWithoutRewardsIsShownAgain) {
  const std::string text = R"({"Shared":{},"m_pendingRewards":[{"m_id":7,"m_crateData":{}},{"m_id":8}]})";
  economy.player->PvP = Read(text);
  Open(0);
  Answer(nullptr);
  EXPECT_THAT(opened, ElementsAre(false));
  EXPECT_THAT(economy.player->CollectedRewards(), IsEmpty());
  economy.player->SetNewPvPRankData(Read(text));
  EXPECT_EQ(Standing().NumCratesToOpen(), 2);
}

TEST_F(DefenceCrateTest, ReplyChangesCurrentData) {
  const std::string text = R"({"Shared":{},"m_pendingRewards":[{"m_id":7,"m_crateData":{}},{"m_id":8}]})";
  economy.player->PvP = Read(text);
  Open(0);
  economy.player->SetNewPvPRankData(Read(text));
  Answer(New<LootTableRewards>());
  ASSERT_EQ(Standing().NumCratesToOpen(), 1);
  EXPECT_EQ(Standing().GetRewardData(0)->m_id, 8);
  EXPECT_TRUE(Standing().NextReportTimer());
}

TEST_F(DefenceCrateTest, StarsDetermineBand) {
  EXPECT_EQ(manager->GetSurvivalRewardBand(1), Band::SILVER);
  EXPECT_EQ(manager->GetSurvivalRewardBand(9), Band::SILVER);
  EXPECT_EQ(manager->GetSurvivalRewardLootID(9), 0);
  EXPECT_EQ(manager->GetSurvivalRewardBand(Standing().TotalStarAvg()), Band::BRONZE);  // no fights yet
  EXPECT_EQ(manager->GetRewardBandCrateID(Band::SILVER), 21);
  EXPECT_EQ(manager->GetRewardBandCrateID(Band::NONE), 0);
}

}  // namespace qorv
