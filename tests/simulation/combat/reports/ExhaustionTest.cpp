#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "net/TimeUtility.h"
#include "net/VTSServerTime.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "tests/simulation/combat/TestPlayer.h"

namespace qorv {

namespace {

struct ExhaustionTest : testing::Test {
  static constexpr int32_t c_kind = 3;

  ExhaustionTest() {
    kinds->Manifest = New<ExhaustionTemplateManager::ExhaustionTemplateManifest>();
    kind->m_templateID = c_kind;
    kind->m_autoResetInfo = New<ExhaustionAutoResetInfo>(ExhaustionAutoResetInfo::ExhaustionType::Daily, 1);
    const auto endless = New<ExhaustionTemplate>();
    endless->m_templateID = c_kind + 1;
    kinds->Manifest->m_exhaustionTemplates = {kind, endless};
    kinds->Manifest->OnPostLoad();
    SetServerTime(TimeSpan());
    player.player->Info->IncrementResource(Enums::RTYPE::TP, 20);
    player.player->Info->Army = New<TownArmyList>(TownArmyList::Seats{7});
  }
  PlayerExhaustionData& Data() { return *player.player->PlayerExhaustionData; }
  void SetServerTime(TimeSpan a_sinceStart) {
    VTSServerTimeResponse response;
    response.UTCNow = clock.Utc() + a_sinceStart;
    VTSServerTime::Get().HandleResponse(&response);
  }
  bool ArmyIsValid() { return TownArmyExhaustionList(player.player->Info->Army, c_kind, *player.player).IsListValid(); }
  void Tire(int32_t a_kind, std::map<int32_t, int32_t> a_units) {
    Data().SyncExhaustion({a_kind, TimeUtility::Server() + TimeSpan::FromDays(1), std::move(a_units)});
  }

  TestClock clock;
  TestPlayer player;
  Ref<ExhaustionTemplateManager> kinds = New<ExhaustionTemplateManager>();
  Ref<ExhaustionTemplate> kind = New<ExhaustionTemplate>();
  ExhaustionRequestManager& requests = ExhaustionRequestManager::Get();
};

}  // namespace

TEST_F(ExhaustionTest, ClearsExhaustionAfterServerAccepts) {
  EXPECT_TRUE(ArmyIsValid());
  Tire(c_kind, {{7, 1}});
  EXPECT_FALSE(ArmyIsValid());
  std::vector<int32_t> cleared;
  requests.SingleExhaustionCleared.Add(nullptr, [&](int32_t a_unit) { cleared.push_back(a_unit); });
  requests.RequestClearUnitExhaustion(4, c_kind, 7);
  const auto request = TestServer::Find("PlayerDataStore/ClearUnitExhaustion");
  EXPECT_EQ(QVServiceClient::ToJson(request->Params()[0].second),
            R"({"CurrencySpent":4,"ExhaustionID":3,"HandleID":"me","InstanceID":7})");
  EXPECT_FALSE(ArmyIsValid());
  TestServer::Answer(request->URL(), R"({"CurrencySpent":5,"ExhaustionID":3,"InstanceID":7})");
  EXPECT_EQ(player.player->Info->TP(), 15);
  EXPECT_EQ(cleared, std::vector<int32_t>{7});
  EXPECT_TRUE(ArmyIsValid());
}

TEST_F(ExhaustionTest, RaisesFailureEventForGroupsOnly) {
  Tire(c_kind, {{7, 1}, {8, 1}});
  std::string told;
  requests.GroupExhaustionClearFailure.Add(nullptr, [&](const std::vector<int32_t>&) { told += "failed "; });
  requests.GroupExhaustionClearSuccess.Add(nullptr, [&](const std::vector<int32_t>&) { told += "cleared "; });
  requests.AllExhaustionCleared.Add(nullptr, [&] { told += "all "; });
  const auto answer = [](const char* a_url, int32_t a_status) {
    const auto request = TestServer::Find(a_url);
    ASSERT_TRUE(request);
    request->OnSuccess(
        New<QVServiceClient::ServiceResponse>(a_status, R"({"CurrencySpent":2,"ExhaustionID":3})").Get());
  };
  for (const int32_t status : {7, 0}) {
    requests.RequestClearGroupExhaustion(2, c_kind, {7});
    answer("PlayerDataStore/ClearGroupExhaustion", status);
    requests.RequestClearAllExhaustion(2, c_kind);
    answer("PlayerDataStore/ClearAllExhaustion", status);
  }
  EXPECT_EQ(told, "failed cleared all ");
  EXPECT_EQ(player.player->Info->TP(), 16);
  EXPECT_FALSE(Data().TryGetExhaustionData(c_kind)->IsExhaustionActive());
}

TEST_F(ExhaustionTest, LastsUntilResetTimeOrForever) {
  Tire(c_kind, {{7, 1}, {8, 0}});
  Tire(c_kind + 1, {{7, 1}});
  Tire(c_kind + 2, {{7, 1}});  // unknown template id
  EXPECT_FALSE(Data().TryGetExhaustionData(c_kind + 2));
  EXPECT_TRUE(Data().IsInstanceExhausted(7, c_kind));
  EXPECT_FALSE(Data().IsInstanceExhausted(8, c_kind));
  EXPECT_EQ(Data().TryGetExhaustionData(c_kind)->InstancesExhausted(), 2);
  SetServerTime(TimeSpan::FromDays(1));
  EXPECT_TRUE(Data().IsInstanceExhausted(7, c_kind));  // still active exactly at the reset time
  SetServerTime(TimeSpan::FromDays(1) + TimeSpan::FromMilliseconds(1));
  EXPECT_FALSE(Data().IsInstanceExhausted(7, c_kind));
  EXPECT_TRUE(Data().IsInstanceExhausted(7, c_kind + 1));
  EXPECT_EQ(Data().TryGetExhaustionData(c_kind + 1)->GetUTCResetTime().Year(), 9999);
}

}  // namespace qorv
