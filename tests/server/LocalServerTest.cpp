#include "server/LocalServer.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include "battle/Battle.h"
#include "battle/ScriptedAttacker.h"
#include "battle/TownPicture.h"
#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/ids/GUID.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "net/server_actions/TownActions.h"
#include "serialization/json/QSJsonReader.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/QorvLoginManager.h"
#include "simulation/combat/AttackLedgerManager.h"
#include "simulation/combat/BattleRecordPvE.h"
#include "simulation/combat/BattleRecording.h"
#include "simulation/combat/BattleResultData.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/InputRecorder.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"

namespace qorv {
namespace {

constexpr int32_t c_hamlet = 1;

class LocalServerTest : public testing::Test {
 protected:
  LocalServer server;

  LocalServerTest() {
    Battle::StartManagers("content");
    Network::SetKind(NetworkKind::Local);
  }
  ~LocalServerTest() override { EXPECT_EQ(server.Log("unknown"), std::vector<std::string>()); }

  template <class Test>
  static void Frames(Test a_waits) {
    for (int i = 0; i < 20000 && a_waits(); ++i) {
      ::usleep(300);
      FrameLoop::Step(0.02f);
    }
  }
  static void SignIn() {
    Frames([] { return !QorvLoginManager::Instance()->HasReceievedLoginResponse(); });
    ASSERT_EQ(LoginClient::Instance()->GetLoginState(), LoginResult::LR_OK) << LoginClient::Instance()->LastError();
  }
  static Ref<PlayerData> Load() {
    const auto request = QVServiceClient::Request(
        "PlayerDataStore/LoadPlayerData", {{"ID", QorvUserManager::LocalPlayerHandleID()}, {"ForceNew", false}});
    Frames([&] { return !request->isDone; });
    Ref<PlayerData> player;
    if (!request->Response || !request->Response->Data) return nullptr;
    QSJsonReader reader(*request->Response->Data);
    reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_member) {
      if (a_member == "Obj") player = New<PlayerData>(a_reader);
    });
    return player;
  }
  static void Send(Ref<ServerAction> a_action) {
    ServerActionManager::SendAction(a_action);
    bool isDone = false;
    ServerActionManager::Instance()->FlushImmediate([&isDone] { isDone = true; });
    Frames([&isDone] { return !isDone; });
    EXPECT_TRUE(isDone);
  }
};

TEST_F(LocalServerTest, APlayerSignsInAndHasTheSameAccountAgain) {
  SignIn();
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  EXPECT_NE(handle, "");
  EXPECT_TRUE(LoginClient::Instance()->LocalUser().FirstLogin);
  const Ref<PlayerData> player = Load();
  ASSERT_TRUE(player);
  EXPECT_TRUE(player->IsNew);
  EXPECT_EQ(player->Info->GetResourceBalance(Enums::RTYPE::GOLD), 500);

  server.Kill();
  server.Start();
  bool isDone = false;
  LoginClient::Instance()->OnLogin().Add(nullptr, [&isDone](const LoginDetails&) { isDone = true; });
  LoginClient::Instance()->Login(true, false);
  Frames([&isDone] { return !isDone; });
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), handle);
  EXPECT_FALSE(LoginClient::Instance()->LocalUser().FirstLogin);
  EXPECT_FALSE(Load()->IsNew);
}

TEST_F(LocalServerTest, ABatchWhoseAnswerWasLostCountsOnce) {
  SignIn();
  const Ref<PlayerData> player = Load();
  server.Disturb({.call = "ProcessBatch", .what = Fault::LoseAnswer});
  const auto name = New<CommitTownNameAction>();
  name->m_name = "Lindenau";
  Send(name);
  EXPECT_EQ(Load()->Town->TownName, "Lindenau");
  EXPECT_EQ(server.Log("done ServerActionProcess/ProcessBatch").size(), 2U);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

// The way of a first fight, through the model alone.
TEST_F(LocalServerTest, AFightIsCheckedAndPaidAndItsSafeOpened) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const TownPicture hamlet = TownPicture::Load("content", "Hamlet");
  const auto record = New<BattleRecordSupplyRun>();
  {
    Battle battle(hamlet, Battle::Place::Point, player->Town->AllCitizens);
    ScriptedAttacker(battle, {}, 4711).Play();
    GUID guid;
    guid.GenerateID();
    record->m_guid = guid.ToString();
    record->m_starsAwarded = battle.Combat().StarsAwarded;
    record->m_poiTemplateID = c_hamlet;
    record->m_replayData = battle.Received("");
    record->m_replayData->m_initialTownStateJSON.reset();
  }
  ASSERT_GT(record->m_starsAwarded, 0);

  Ref<BattleResultPvE> result;
  bool isDone = false;
  const auto pending = AttackLedgerManager::Instance()->RegisterPvEBattle(record, [&](BattleResultPvE* a_result) {
    result = a_result;
    isDone = true;
  });
  Frames([&isDone] { return !isDone; });
  ASSERT_TRUE(result);
  EXPECT_EQ(result->m_verificationResult, BattleRecord::VerifyResult::Passed) << server.Log("fight").back();
  ASSERT_TRUE(result->m_rewards);
  EXPECT_GT(result->m_rewards->Count(), 0);

  Ref<PlayerData> after = Load();
  const SafeData* safe = after->Info->Locksmith->GetSafe(0);
  ASSERT_TRUE(safe);
  EXPECT_EQ(after->MapData->LookupPOIByID(c_hamlet)->HighestRewardCollected(), record->m_starsAwarded);

  const auto unlock = New<BeginUnlockSafeAction>();
  Send(unlock);
  const auto early = New<UnlockSafeEarlyAction>();
  early->m_paidAmount = safe->GetRemainingCost(DateTime());
  Send(early);
  const auto roll = New<SafeLootRoll>();
  roll->m_templateID = safe->TemplateID;
  roll->m_amountsID = safe->AmountID;
  Ref<LootTableRewards> loot;
  roll->OnActionProcessed = [&loot](ServerAction&, const Value& a_result) {
    loot = a_result.GetObject<LootTableRewards>();
  };
  Send(roll);
  ASSERT_TRUE(loot);
  EXPECT_GT(loot->Count(), 0);
  server.Kill();
  server.Start();
  after = Load();
  EXPECT_FALSE(after->Info->Locksmith->GetSafe(0));
  EXPECT_EQ(after->MapData->LookupPOIByID(c_hamlet)->HighestRewardCollected(), record->m_starsAwarded);
}

}  // namespace
}  // namespace qorv
