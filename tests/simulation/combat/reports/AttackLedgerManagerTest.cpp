#include "simulation/combat/reports/AttackLedgerManager.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {

namespace {

struct AttackLedgerTest : testing::Test {
  static constexpr const char* c_url = "AttackLedger/GetBattleRecords";
  TestClock clock;
  TestPlayer player;
  AttackLedgerManager& ledger = AttackLedgerManager::Get();
};

}  // namespace

TEST_F(AttackLedgerTest, RequestsReportEveryTwoMinutesUnlessPaused) {
  ledger.Init();
  EXPECT_EQ(TestServer::Count(c_url), 1u);
  ledger.ForceBattleRecordUpdate();  // a request is pending
  TestClock::Frames(3);
  EXPECT_EQ(TestServer::Count(c_url), 1u);
  TestServer::Answer(c_url, "{}");
  TestClock::Frames(1);
  EXPECT_EQ(TestServer::Count(c_url), 1u);  // the forced update
  TestServer::Refuse(c_url);
  TestClock::Frames(1, 119);
  EXPECT_EQ(TestServer::Count(c_url), 0u);
  ledger.SetPaused(true);
  ledger.SetPaused(true);
  TestClock::Frames(1, 2);
  ledger.SetPaused(false);
  TestClock::Frames(1);
  EXPECT_EQ(TestServer::Count(c_url), 0u);
  ledger.SetPaused(false);
  ledger.SetPaused(false);
  TestClock::Frames(1);
  EXPECT_EQ(TestServer::Count(c_url), 1u);
}

TEST_F(AttackLedgerTest, AddsNewAttacksToPendingResults) {
  const auto old = New<BattleRecordPvP>();
  old->m_id = 5;
  player.town->PendingResults = {old};
  ledger.GetBattleRecords();
  TestServer::Answer(c_url, R"({"m_latestScore":{"VictoryPoints":7},"m_battleRecords":[
      {"m_id":4,"m_attackTime":1500000000000,"m_attackerHandleID":"a"},
      {"m_id":6,"m_attackerHandleID":"a"},{"m_id":7,"m_attackTime":1500000000000},null,
      {"m_id":5,"m_attackTime":1500000000000,"m_attackerHandleID":"b"}]})");
  std::vector<int32_t> ids;
  for (const auto& record : player.town->PendingResults) ids.push_back(record->m_id);
  EXPECT_EQ(ids, (std::vector<int32_t>{5, 4}));
  EXPECT_EQ(player.player->PvP->VictoryPoints, 7);

  BattleRecordPvP::MarkAllBattleRecordsViewed();
  BattleRecordPvP::MarkAllBattleRecordsViewed();  // there are no new records, so no second request is sent
  EXPECT_EQ(TestServer::Count("AttackLedger/MarkAllBattleRecordsViewed"), 1u);
  Ref<BattleRecordPvP>(player.town->PendingResults[0])->RemoveRecord();
  EXPECT_EQ(player.town->PendingResults.size(), 1u);
  const auto dismissed = TestServer::Find("AttackLedger/DismissBattleRecord");
  ASSERT_TRUE(dismissed);
  EXPECT_EQ(*dismissed->Params()[0].second.Get<int32_t>(), 5);
}

}  // namespace qorv
