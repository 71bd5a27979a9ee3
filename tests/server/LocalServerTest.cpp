#include "driver/servers/LocalServer.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <random>
#include <thread>

#include "engine/device/Network.h"
#include "engine/frame/FrameLoop.h"
#include "engine/net/WebForm.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Database.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/ids/GUID.h"
#include "foundation/json/QorvTime.h"
#include "foundation/time/Clock.h"
#include "net/ClientConfig.h"
#include "net/ClientID.h"
#include "net/QVWWW.h"
#include "net/ServerActionManager.h"
#include "net/ports/LoginIDsPort.h"
#include "net/server_actions/CSRActions.h"
#include "net/server_actions/MapActions.h"
#include "net/server_actions/RewardActions.h"
#include "net/server_actions/TownActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/SerializerBridge.h"
#include "server/battle/Battle.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "services/friends/QorvUserManager.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/QorvLoginManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/BattleRecording.h"
#include "simulation/combat/recording/DeployCitizenRecord.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/AttackDeclaration.h"
#include "simulation/combat/reports/AttackLedgerManager.h"
#include "simulation/combat/reports/BattleRecordPvE.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/PlayerMissionData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/world/LimitedTimePOIData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"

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

  // Waits at most a minute, because the machine may be busy.
  template <class Test>
  static void Frames(Test a_waits) {
    for (int i = 0; i < 30000 && a_waits(); ++i) {
      ::usleep(2000);
      FrameLoop::Step(0.004f);
    }
  }
  static void SignIn() {
    Frames([] { return !QorvLoginManager::Instance()->HasReceievedLoginResponse(); });
    ASSERT_EQ(LoginClient::Get().GetLoginState(), LoginResult::LR_OK) << LoginClient::Get().LastError();
  }
  // Repeats the request if there is no response, as the client does.
  static Ref<PlayerData> Load() {
    Ref<QVServiceClient::ServiceRequest> request;
    for (int i = 0; i < 10 && !(request && request->Response); ++i) {
      request = QVServiceClient::Request(
          "PlayerDataStore/LoadPlayerData",
          {{"ID", QorvUserManager::LocalPlayerHandleID()}, {"ForceNew", false}, {"ClientID", Value(ClientID())}});
      Frames([&] { return !request->isDone; });
    }
    Ref<PlayerData> player;
    if (!request->Response || !request->Response->Data) return nullptr;
    QSJsonReader reader(*request->Response->Data);
    reader.ProcessObject([&](QSJsonReader& a_reader, const std::string& a_member) {
      if (a_member == "Obj") player = New<PlayerData>(a_reader);
    });
    return player;
  }
  static Ref<PvPData> RequestStanding() {
    const auto request =
        QVServiceClient::Request("PlayerDataStore/GetPvPData", {{"ID", QorvUserManager::LocalPlayerHandleID()}});
    Frames([&] { return !request->isDone; });
    return request->Get<Ref<PvPData>>();
  }
  // Fights in this process until the given number of stars is won, and fills in the record for the server.
  static void Fight(const std::string& a_town, Battle::Place a_place, const PlayerData& a_player,
                    BattleRecord& a_record, int32_t a_stars = 3) {
    const TownDefinition town = TownDefinition::Load("content", a_town);
    Battle battle(town, a_place, a_player.Town->AllCitizens);
    ScriptedAttacker attacker(battle, {}, 4711);
    battle.Visit(4711);
    battle.Start();
    for (; battle.IsRunning() && battle.Combat().StarsAwarded < a_stars; battle.Tick()) attacker.Act();
    if (battle.IsRunning()) battle.End();
    GUID guid;
    guid.GenerateID();
    a_record.m_guid = guid.ToString();
    a_record.m_starsAwarded = battle.Combat().StarsAwarded;
    a_record.m_replayData = battle.Received("");
    a_record.m_replayData->m_initialTownStateJSON.reset();
  }
  template <class Result>
  static std::function<void(Result*)> Into(Ref<Result>& a_result, bool& a_isDone) {
    return [&](Result* a_received) {
      a_result = a_received;
      a_isDone = true;
    };
  }
  static Ref<BattleResultPvE> Register(const Ref<BattleRecordSupplyRun>& a_record) {
    Ref<BattleResultPvE> result;
    bool isDone = false;
    const auto pending = AttackLedgerManager::Get().RegisterPvEBattle(a_record, Into(result, isDone));
    Frames([&isDone] { return !isDone; });
    return result;
  }
  static void Send(Ref<ServerAction> a_action) {
    ServerActionManager::SendAction(a_action);
    bool isDone = false;
    ServerActionManager::Get().FlushImmediate([&isDone] { isDone = true; });
    Frames([&isDone] { return !isDone; });
    EXPECT_TRUE(isDone);
  }
};

TEST_F(LocalServerTest, ReturnsSameAccountAtNextSignIn) {
  SignIn();
  const std::string handle = QorvUserManager::LocalPlayerHandleID();
  EXPECT_NE(handle, "");
  EXPECT_TRUE(LoginClient::Get().LocalUser().FirstLogin());
  const Ref<PlayerData> player = Load();
  ASSERT_TRUE(player);
  EXPECT_TRUE(player->IsNew);
  EXPECT_EQ(player->Info->GetResourceBalance(Enums::RTYPE::GOLD), 500);

  server.Kill();
  server.Start();
  bool isDone = false;
  LoginClient::Get().OnLogin().Add(nullptr, [&isDone](const LoginDetails&) { isDone = true; });
  LoginClient::Get().Login(true, false);
  Frames([&isDone] { return !isDone; });
  EXPECT_EQ(QorvUserManager::LocalPlayerHandleID(), handle);
  EXPECT_FALSE(LoginClient::Get().LocalUser().FirstLogin());
  EXPECT_FALSE(Load()->IsNew);
}

TEST(LocalServer, KeepsPortReservedWhileDown) {
  LocalServer server;
  const std::string address = server.Address();
  server.Kill();
  sockaddr_in same{};
  same.sin_family = AF_INET;
  same.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
  same.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const int other = ::socket(AF_INET, SOCK_STREAM, 0);
  EXPECT_NE(::bind(other, reinterpret_cast<sockaddr*>(&same), sizeof same), 0);
  ::close(other);
  server.Start();
  EXPECT_EQ(server.Address(), address);
}

// Several games can share the server, also if the terminal of the first one is closed.
TEST(LocalServer, RunsUntilNoGameLocksFile) {
  const std::string file = Folders::Files() + "/games";
  const int game = ::open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
  ASSERT_EQ(::flock(game, LOCK_SH), 0);
  const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "server/qorv_server";
  const std::string options = " --port 0 --folder '" + Folders::Files() + "' --games '" + file + "'";
  FILE* server = popen(("echo $$; exec " + program.string() + options).c_str(), "r");
  int process = 0, port = 0;
  ASSERT_EQ(std::fscanf(server, "%d %d", &process, &port), 2);  // the port is printed when the server has started
  ::kill(process, SIGHUP);
  ::close(game);
  EXPECT_EQ(pclose(server), 0);
}

TEST(LocalServer, DeletesOnlyItsOwnLeftoverFiles) {
  const std::string folder = Folders::Files() + "/server";
  Files::MakeFolders(folder);
  Files::Replace(folder + "/fight12.json", "");
  Files::Replace(folder + "/fight13.json.part", "");  // the server was killed while it wrote the file
  Files::Replace(folder + "/fight-notes.txt", "");
  const LocalServer server;
  EXPECT_FALSE(Files::Exists(folder + "/fight12.json"));
  EXPECT_FALSE(Files::Exists(folder + "/fight13.json.part"));
  EXPECT_TRUE(Files::Exists(folder + "/fight-notes.txt"));
}

TEST(LocalServer, ServesBundlesWholeAndInParts) {
  const std::string folder = Folders::Files() + "/packed";
  Files::MakeFolders(folder);
  Files::Replace(folder + "/Extra.ab", "0123456789");
  const LocalServer server({.bundles = folder});
  const auto get = [&](const std::string& a_name, const WebHeaders& a_headers) {
    const Ref<WebRequest> request = WebRequest::Get(server.Address() + "/bundles/r0/" + a_name, a_headers);
    for (int i = 0; i < 5000 && !request->Done(); ++i) {
      ::usleep(2000);
      FrameLoop::Step(0.004f);
    }
    return request;
  };
  EXPECT_EQ(get("Extra.ab", {})->Text(), "0123456789");
  const Ref<WebRequest> part = get("Extra.ab", {{"Range", "bytes=1-2"}});
  EXPECT_EQ(part->Text(), "12");
  EXPECT_EQ(part->Headers().at("CONTENT-RANGE"), "bytes 1-2/10");
  EXPECT_EQ(get("%2e%2e/server/control.key", {})->Text(), "");
}

TEST_F(LocalServerTest, CountsRepeatedBatchOnce) {
  SignIn();
  const Ref<PlayerData> player = Load();
  server.Disturb({.call = "ProcessBatch", .what = Fault::LoseResponse});
  const auto name = New<CommitTownNameAction>();
  name->m_name = "Lindenau";
  Send(name);
  EXPECT_EQ(Load()->Town->TownName, "Lindenau");
  EXPECT_EQ(server.Log("done ServerActionProcess/ProcessBatch").size(), 2U);
  EXPECT_EQ(server.Log("refused"), std::vector<std::string>());
}

TEST_F(LocalServerTest, AcceptsActionsOnlyFromClientThatLoadedPlayerLast) {
  SignIn();
  const std::string other = "ContactID=" + LoginIDsPort::Get().CID();
  const auto name = New<CommitTownNameAction>();
  for (const std::string client : {"&ClientID=tablet", ""}) {  // older versions send no id
    name->m_name = "Lindenau" + std::to_string(client.size());
    Load();
    server.SendRequest("/Game/PlayerDataStore/LoadPlayerData", other + client);
    Send(name);
    EXPECT_NE(Load()->Town->TownName, name->m_name);
    // The client continues with its own batch number, which the other one cannot reset.
    server.SendRequest("/Game/ServerActionProcess/ResetBatchCounter", other + client);
    Send(name);
    EXPECT_EQ(Load()->Town->TownName, name->m_name);
    // The other one must load the player again.
    const std::string batch = "&Batch=" + Listener::Encode(R"({"m_actions":[],"m_batchNumber":0})");
    const std::string reply = server.SendRequest("/Game/ServerActionProcess/ProcessBatch", other + client + batch);
    EXPECT_EQ(Json::Parse(reply)["result"].AsText(), "ActionBatchFail") << reply;
  }
}

// Everything that belongs to a first fight, without any screens.
TEST_F(LocalServerTest, VerifiesFightAndRewardsSafe) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto record = New<BattleRecordSupplyRun>();
  Fight("Hamlet", Battle::Place::Point, *player, *record);
  record->m_poiTemplateID = c_hamlet;
  ASSERT_GT(record->m_starsAwarded, 0);

  const Ref<BattleResultPvE> result = Register(record);
  ASSERT_TRUE(result);
  EXPECT_EQ(result->m_verificationResult, BattleRecord::VerifyResult::Passed) << server.Log("fight").back();
  EXPECT_EQ(result->m_won, record->m_starsAwarded >= 2);
  ASSERT_TRUE(result->m_rewards);
  EXPECT_GT(result->m_rewards->Count(), 0);

  Ref<PlayerData> after = Load();
  constexpr int32_t c_slot = 1;  // the first safe contains only Runners
  const SafeData* safe = after->Info->Locksmith->GetSafe(c_slot);
  ASSERT_TRUE(safe);
  EXPECT_EQ(after->MapData->LookupPOIByID(c_hamlet)->HighestRewardCollected(), record->m_starsAwarded);

  const auto unlock = New<BeginUnlockSafeAction>();
  unlock->m_safeSlot = c_slot;
  Send(unlock);
  const auto early = New<UnlockSafeEarlyAction>();
  early->m_safeSlot = c_slot;
  early->m_paidAmount = safe->GetRemainingCost(DateTime());
  Send(early);
  const auto roll = New<SafeLootRoll>();
  roll->m_templateID = safe->TemplateID;
  roll->m_amountsID = safe->AmountID;
  roll->m_slotNum = c_slot;
  Ref<LootTableRewards> loot;
  roll->OnActionProcessed = [&loot](ServerAction&, const Value& a_result) {
    loot = a_result.GetObject<LootTableRewards>();
  };
  Send(roll);
  ASSERT_TRUE(loot);
  int32_t tokens = 0;
  for (const Ref<LootTableReward>& reward : loot->Rewards) {
    if (!As<ResourceReward>(reward.Get())) tokens += reward->Amount;
  }
  EXPECT_EQ(tokens, safe->AmountsTemplate()->m_totalTokens);
  server.Kill();
  server.Start();
  after = Load();
  EXPECT_FALSE(after->Info->Locksmith->GetSafe(c_slot));
  EXPECT_EQ(after->MapData->LookupPOIByID(c_hamlet)->HighestRewardCollected(), record->m_starsAwarded);
}

TEST_F(LocalServerTest, KeepsBestResultAfterWorseFight) {
  SignIn();
  const Ref<PlayerData> player = Load();
  for (const int32_t stars : {3, 1}) {
    const auto record = New<BattleRecordSupplyRun>();
    Fight("Hamlet", Battle::Place::Point, *player, *record, stars);
    record->m_poiTemplateID = c_hamlet;
    ASSERT_EQ(record->m_starsAwarded, stars);
    const Ref<BattleResultPvE> result = Register(record);
    ASSERT_TRUE(result);
    EXPECT_EQ(result->m_highestCollectedReward, 3);
  }
}

TEST_F(LocalServerTest, CountsDuelOnceForBothPlayers) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto search = QVServiceClient::Request(
      "Matchmaker/GetRandomPvPTarget",
      {{"ForceSeedTown", true}, {"HandleID", QorvUserManager::LocalPlayerHandleID()}, {"ClientID", Value(ClientID())}});
  Frames([&] { return !search->isDone; });
  const auto found = SerializerBridge::FromJson(*search->Response->Data).GetObject<PvPTargetData>();
  ASSERT_TRUE(found && found->m_targetInfo && found->m_pvpTown);
  const std::string rival = found->m_targetInfo->m_id;
  // Meanwhile, the opponent removes his houses. The player's other device loads his town, then that of somebody else.
  server.Kill();
  Database(Folders::Files() + "/server/server.db")
      .Execute("update players set record = json_set(record, '$.Town.Grid.BLD', json('[]')) where handle = ?", rival);
  server.Start();
  for (const std::string& target : {R"({"m_id":")" + rival + "\"}", std::string(R"({"m_id":"1","m_player":false})")}) {
    const std::string other = server.SendRequest(
        "/Game/Matchmaker/GetSpecificPvPTarget",
        "ContactID=" + LoginIDsPort::Get().CID() +
            "&ClientID=tablet&HandleID=" + QorvUserManager::LocalPlayerHandleID() + "&a_target=" + target);
    ASSERT_EQ(Json::Parse(other)["status"].AsInt(), 0) << other;
  }

  const auto record = New<BattleRecordPvP>();
  Fight(found->m_pvpTown->TownName, Battle::Place::PlayerTown, *player, *record, 1);
  ASSERT_EQ(record->m_starsAwarded, 1);
  server.Disturb({.call = "RegisterPvPBattle", .what = Fault::LoseResponse});
  Ref<BattleResultPvP> result;
  bool isDone = false;
  const auto pending = AttackLedgerManager::Get().RegisterPvPBattle(record, found->m_targetInfo, Into(result, isDone));
  Frames([&isDone] { return !isDone; });
  ASSERT_TRUE(result);
  EXPECT_EQ(result->m_verificationResult, BattleRecord::VerifyResult::Passed) << server.Log("fight").back();
  EXPECT_FALSE(result->m_won);  // two stars are needed to win
  EXPECT_LT(result->m_attackerELOChange, 0);
  EXPECT_EQ(server.Log("done AttackLedger/RegisterPvPBattle").size(), 2U);
  EXPECT_EQ(Load()->PvP->Shared->ELO, 1000 + result->m_attackerELOChange);
  EXPECT_EQ(server.Record(rival)["PvP"]["Shared"]["ELO"].AsInt(), 1000 + result->m_defenderELOChange);
}

TEST_F(LocalServerTest, SharesFirstVictoryOfDayWithCloseFriends) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const std::string self = QorvUserManager::LocalPlayerHandleID();
  const std::string account = "ContactID=" + LoginIDsPort::Get().CID();
  const Json other = Json::Parse(
      server.SendRequest("/mobile/rest/external/AuthService/loginV2", "authenticator=ANONYMOUS&deviceId=other"));
  const std::string cid = other["cid"].AsText().value_or("");
  const std::string handle = other["playerId"].AsText().value_or("");
  const std::string api = "/Game/CloseFriendsAPI/";
  const Json invited = Json::Parse(server.SendRequest(api + "InviteCloseFriend", account + "&a_slotIndex=0"));
  const std::string id =
      "&a_inviteID=" + Json::Parse(invited["result"].AsText().value_or(""))["m_ID"].AsText().value_or("");
  server.SendRequest(api + "AcceptCloseFriendInvite", "ContactID=" + cid + "&a_inviteSourceID=" + self + id);
  server.SendRequest(api + "ConfirmCloseFriendInvite", account + "&a_inviteTargetID=" + handle + id);

  const auto record = New<BattleRecordSupplyRun>();
  Fight("Hamlet", Battle::Place::Point, *player, *record);
  record->m_poiTemplateID = c_hamlet;
  const auto crates = [&] {
    record->m_guid += "+";
    server.SendRequest("/Game/AttackLedger/RegisterPvEBattle",
                       account + "&BattleData=" + Listener::Encode(SerializerBridge::ToJson(record)));
    const Json mail =
        Json::Parse(server.SendRequest("/mobile/rest/external/MailboxService/getMessagesV2", "cid=" + cid))["result"];
    std::vector<int32_t> shared;
    for (const Json& message : mail.Items()) {
      const Json& benefit = message["action"]["CloseFriendLootBenefit"];
      if (benefit["BenefitSender"].AsText() == self) shared.push_back(benefit["LootBenefits"].AsInt().value_or(0));
    }
    return shared;
  };
  EXPECT_EQ(crates(), std::vector<int32_t>({21}));
  EXPECT_EQ(crates(), std::vector<int32_t>({21}));
  server.Forward(24 * 60 * 60);
  EXPECT_EQ(crates(), std::vector<int32_t>({21, 22}));
  server.Forward(48 * 60 * 60);
  EXPECT_EQ(crates(), std::vector<int32_t>({21, 22, 21}));
}

// The client's copy has its levels and points from the server.
TEST_F(LocalServerTest, SyncsLevelsMissionsAndPoints) {
  SignIn();
  const auto experience = New<CSRSyncXPAction>();
  experience->m_amount = 100;
  Send(experience);
  const auto level = New<LevelPlayerAction>();
  Ref<CrateReward> crate;
  level->OnActionProcessed = [&crate](ServerAction&, const Value& a_result) {
    crate = a_result.GetObject<CrateReward>();
  };
  Send(level);
  ASSERT_TRUE(crate && crate->Crate() && crate->RolledRewards);
  EXPECT_GT(crate->RolledRewards->Count(), 0);

  const auto points = New<UpdatePeriodicPOIStateAction>();
  LimitedTimePOIData::ControllerStates states;
  points->OnActionProcessed = [&states](ServerAction&, const Value& a_result) {
    if (const auto* result = a_result.Get<LimitedTimePOIData::ControllerStates>()) states = *result;
  };
  Send(points);
  ASSERT_EQ(states.size(), 1U);
  EXPECT_EQ(states.begin()->second->ActivePOIs().size(), 1U);

  const Ref<PlayerData> player = Load();
  EXPECT_EQ(player->Town->XP->Level(), 2);
  EXPECT_TRUE(player->Town->GetCitizenDataByID(4));
  const Json missions = server.Record(QorvUserManager::LocalPlayerHandleID())["Challenges"]["m_playerMissionData"];
  EXPECT_EQ(missions["m_missionGroups"][4]["SUB"][0]["PRG"].AsInt(), 2);  // the mission "Reach town level 2"
  player->Challenges->m_playerMissionData->RequestSyncDailyMissions();
  Frames([&] { return player->Challenges->m_playerMissionData->IsRefreshing(); });
  EXPECT_EQ(player->Challenges->m_playerMissionData->GetDailyMissionGroups().size(), 1U);

  const auto reset = QVServiceClient::Request("QorvEventsAPI/RequestDailySync", {});
  Frames([&] { return !reset->isDone; });
  const auto next = reset->Response->Get<std::optional<QorvTime>>();
  EXPECT_TRUE(next && next->AsDateTime() > Clock::Utc());
}

TEST_F(LocalServerTest, KeepsDailyMissionsUntilCrateIsCollected) {
  constexpr int32_t c_day = 24 * 3600, c_group = 1;
  SignIn();
  const Ref<PlayerData> player = Load();
  PlayerMissionData& missions = *player->Challenges->m_playerMissionData;
  const auto nextEnd = [&] {
    server.Forward(c_day);
    missions.RequestSyncDailyMissions();
    Frames([&] { return missions.IsRefreshing(); });
    return missions.GetDailyMissionGroups().at(0)->ExpirationTime();
  };
  const DateTime first = nextEnd();
  EXPECT_EQ(nextEnd(), first);
  const auto collected =
      QVServiceClient::Request("MissionsAPI/RequestCollectMissionGroup", {{"a_missionTemplateID", Value(c_group)}});
  Frames([&] { return !collected->isDone; });
  EXPECT_EQ(nextEnd(), first + TimeSpan::FromDays(3));
}

TEST_F(LocalServerTest, RenewsDailyDuelsForFirstFightAfterMidnight) {
  constexpr int32_t c_duels = 1007;
  SignIn();
  const auto collect = New<CollectSubMissionAction>();
  collect->m_missionTemplateID = c_duels;
  Send(collect);
  const Ref<PlayerData> player = Load();
  const PlayerMissionData& missions = *player->Challenges->m_playerMissionData;
  const auto hasCollected = [&] {
    Ref<AttackDeclarationResponse> response;
    AttackLedgerManager::Get().DeclarePvPAttack("", {}, "", [&](auto* a_response) { response = a_response; });
    Frames([&] { return !response; });
    player->Challenges->m_playerMissionData->ProcessDailyMissionResponseData(response->MissionSyncData.Get());
    return missions.GetDailyMissionGroups().at(0)->GetSubMission(0)->CollectedReward();
  };
  EXPECT_TRUE(hasCollected());
  server.Forward(24 * 3600);
  EXPECT_FALSE(hasCollected());
}

// Tests the point in the Crater.
TEST_F(LocalServerTest, DelaysNextMeteorAfterVictory) {
  constexpr int32_t c_crater = 4, c_hour = 3600;
  SignIn();
  const auto ask = [] {
    Ref<PeriodicPOIControllerData> state;
    const auto action = New<UpdatePeriodicPOIStateAction>();
    action->OnActionProcessed = [&state](ServerAction&, const Value& a_result) {
      if (const auto* all = a_result.Get<LimitedTimePOIData::ControllerStates>()) state = all->begin()->second;
    };
    Send(action);
    return state;
  };
  const auto hasMeteor = [](const Ref<PeriodicPOIControllerData>& a_state) {
    return a_state && a_state->ActivePOIs().size() == 1;
  };
  const auto win = [] {
    const auto won = New<UpdatePeriodicPOICompletionStateAction>();
    won->m_poiID = c_crater;
    won->m_victory = true;
    Send(won);
  };
  EXPECT_TRUE(hasMeteor(ask()));
  win();
  const Ref<PeriodicPOIControllerData> waiting = ask();
  EXPECT_FALSE(hasMeteor(waiting));
  EXPECT_TRUE(waiting->m_replenishTime);
  server.Forward(7 * c_hour);
  EXPECT_FALSE(hasMeteor(ask()));
  server.Forward(c_hour);
  EXPECT_TRUE(hasMeteor(ask()));

  // Paying skips the waiting time. While a meteor is available, nothing is charged.
  const auto pay = [&](int32_t a_shownPrice = 1000) {
    const auto reset = QVServiceClient::Request(
        "PlayerDataStore/ForceResetPeriodicPOIController",
        {{"ControllerID", 1}, {"HandleID", QorvUserManager::LocalPlayerHandleID()}, {"Price", a_shownPrice}});
    Frames([&] { return !reset->isDone; });
    return reset->Response->Get<std::vector<int32_t>>();
  };
  const auto gems = [&] { return Load()->Info->GetResourceBalance(Enums::RTYPE::TP); };
  const int32_t before = gems();
  EXPECT_EQ(pay(), std::vector<int32_t>());
  EXPECT_EQ(gems(), before);
  win();
  EXPECT_EQ(pay(1), std::vector<int32_t>());  // the price is higher
  EXPECT_EQ(gems(), before);
  EXPECT_EQ(pay(), std::vector<int32_t>{c_crater});
  EXPECT_LT(gems(), before);
  EXPECT_TRUE(hasMeteor(ask()));

  // A meteor that nobody attacks is replaced after a day.
  server.Forward(24 * c_hour + 1);
  const Ref<PeriodicPOIControllerData> next = ask();
  ASSERT_TRUE(hasMeteor(next));
  EXPECT_GT(next->m_groupData.at(0).second->RefreshTime(), Clock::Utc() + TimeSpan::FromHours(24));
}

TEST_F(LocalServerTest, TownLevelLimitsNumberOfMeteors) {
  SignIn();
  const auto fallen = [](int32_t a_level) {
    const auto level = New<CSRSetPlayerLevelAction>();
    level->m_level = a_level;
    Send(level);
    Send(New<UpdatePeriodicPOIStateAction>());
    return Load()->Challenges->m_limitedTimePOIData->GetActivePOIsForController(1)->size();
  };
  for (const auto& [level, meteors] : {std::pair(1, 1U), {3, 2U}, {5, 3U}}) EXPECT_EQ(fallen(level), meteors) << level;
}

TEST_F(LocalServerTest, RefusesWholeBatchIfUnaffordable) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto name = New<CommitTownNameAction>();
  name->m_name = "Lindenau";
  ServerActionManager::SendAction(name);
  const auto upgrade = New<UpgradeCitizenAction>();
  upgrade->m_citizenTemplateID = 1;
  upgrade->m_primarySpent = 100000;
  ServerActionManager::SendAction(upgrade);
  ServerActionManager::PushActionsToVTSImmediately();
  Frames([this] { return server.Log("refused").empty(); });
  EXPECT_EQ(server.Log("refused ServerActionProcess/ProcessBatch").size(), 1U);
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  EXPECT_EQ(record["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt(), 500);
  EXPECT_NE(record["Town"]["TownName"].AsText(), "Lindenau");
}

TEST_F(LocalServerTest, CountsAttacksUntilEachDefenceCrate) {
  SignIn();
  Load();
  for (int i = 0; i < 2; ++i) server.Attack(QorvUserManager::LocalPlayerHandleID());
  server.Forward(9 * 3600);
  const Ref<PvPData> standing = RequestStanding();
  ASSERT_EQ(standing->NumCratesToOpen(), 2);
  EXPECT_EQ(standing->GetRewardData(0)->m_attackedCount, 2);
  EXPECT_EQ(standing->GetRewardData(1)->m_attackedCount, 0);
}

TEST_F(LocalServerTest, OpensDefenceCrateOnce) {
  SignIn();
  Load();  // the crate was not seen yet
  server.Forward(5 * 3600);
  const Ref<PvPData> later = RequestStanding();
  ASSERT_EQ(later->NumCratesToOpen(), 1);

  std::vector<Ref<LootTableRewards>> loot;
  for (int times = 0; times < 2; ++times) {
    const auto roll = New<SafeLootRoll>();
    roll->m_templateID = later->GetCrateAt(0)->TemplateID;
    roll->m_amountsID = later->GetCrateAt(0)->AmountID;
    roll->m_location = CrateStorageLocation::Survival;
    roll->m_slotNum = later->GetRewardData(0)->m_id;
    roll->OnActionProcessed = [&loot](ServerAction&, const Value& a_result) {
      loot.emplace_back(a_result.GetObject<LootTableRewards>());
    };
    Send(roll);
  }
  ASSERT_FALSE(loot.empty());
  EXPECT_GT(loot[0]->Count(), 0);
  EXPECT_EQ(server.Log("refused").size(), 1u);
  EXPECT_FALSE(RequestStanding()->HasCratesToOpen());
}

TEST_F(LocalServerTest, RecordsAttackInDefenceLog) {
  SignIn();
  Load();
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  AttackLedgerManager::Get().GetBattleRecords();
  Frames([] { return !AttackLedgerManager::Get().LastDefenseReport(); });
  const DefenseReport* report = AttackLedgerManager::Get().LastDefenseReport();
  ASSERT_TRUE(report && report->m_battleRecords.size() == 1);
  const BattleRecordPvP& record = *report->m_battleRecords.front();
  EXPECT_EQ(record.m_attackerName, "Rival");
  EXPECT_TRUE(record.ReplayAvailable());
  EXPECT_NE(record.m_defenderELOChange, 0);
}

TEST_F(LocalServerTest, MakesAttacksWinAndLose) {
  SignIn();
  Load();
  constexpr int32_t c_attacks = 8;
  for (int32_t i = 0; i < c_attacks; ++i) server.Attack(QorvUserManager::LocalPlayerHandleID());
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  int32_t kept = 0;  // stars that the defence kept, of three per attack
  for (const Json& stars : record["PvP"]["Shared"]["PreviousDefenses"].Items()) kept += stars.AsInt().value_or(0);
  EXPECT_GE(kept, c_attacks / 2);
  EXPECT_LE(kept, 3 * c_attacks - c_attacks / 2);
}

TEST_F(LocalServerTest, PaysDailyPointEachDay) {
  constexpr int32_t c_orchard = 2;
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto record = New<BattleRecordSupplyRun>();
  Fight("Orchard", Battle::Place::Point, *player, *record);
  record->m_poiTemplateID = c_orchard;
  ASSERT_GT(record->m_starsAwarded, 0);
  for (int day = 0; day < 2; ++day) {
    record->m_guid += "+";
    const Ref<BattleResultPvE> result = Register(record);
    ASSERT_TRUE(result && result->m_rewards);
    EXPECT_EQ(result->m_rewards->Count(), record->m_starsAwarded);
    ASSERT_TRUE(result->m_exhaustionData);
    EXPECT_EQ(result->m_exhaustionData->ResetTime.AsDateTime(), Clock::Utc().Date() + TimeSpan::FromDays(1))
        << "the fighters must recover at the daily reset";
  }
}

TEST_F(LocalServerTest, LetsFightersRecoverIfResultArrivesAfterReset) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto record = New<BattleRecordSupplyRun>();
  Fight("Orchard", Battle::Place::Point, *player, *record);
  record->m_poiTemplateID = 2;
  const DateTime reset = Clock::Utc().Date() + TimeSpan::FromDays(1);
  server.Forward(static_cast<int32_t>((reset - Clock::Utc()).TotalSeconds()) + 600);
  record->m_attackTime = QorvTime(reset - TimeSpan::FromMinutes(10));
  const Ref<BattleResultPvE> result = Register(record);
  ASSERT_TRUE(result && result->m_exhaustionData);
  EXPECT_EQ(result->m_exhaustionData->ResetTime.AsDateTime(), reset);

  // Each unit has fought once since the reset.
  for (const int32_t minutes : {5, -10}) {
    record->m_guid += "+";
    record->m_attackTime = QorvTime(reset + TimeSpan::FromMinutes(minutes));
    const Ref<BattleResultPvE> next = Register(record);
    ASSERT_TRUE(next && next->m_exhaustionData);
    EXPECT_FALSE(next->m_exhaustionData->m_exhaustionMap.empty());
    for (const auto& [unit, fights] : next->m_exhaustionData->m_exhaustionMap) EXPECT_EQ(fights, 1) << unit;
  }
}

TEST_F(LocalServerTest, SafesContainStatedNumberOfTokens) {
  SignIn();
  server.Give(QorvUserManager::LocalPlayerHandleID(), "TP", 1000);
  for (const int32_t kind : {11, 12, 13, 14}) {
    SCOPED_TRACE(kind);
    Load();
    const auto add = New<CSRAddSafeAction>();
    add->m_safeID = kind;
    Send(add);
    const Ref<PlayerData> player = Load();
    const SafeData* safe = player->Info->Locksmith->GetSafe(0);
    ASSERT_TRUE(safe);
    const auto unlock = New<BeginUnlockSafeAction>();
    unlock->m_safeSlot = 0;
    Send(unlock);
    const auto early = New<UnlockSafeEarlyAction>();
    early->m_safeSlot = 0;
    early->m_paidAmount = safe->GetRemainingCost(DateTime());
    Send(early);
    const auto roll = New<SafeLootRoll>();
    roll->m_templateID = kind;
    roll->m_amountsID = safe->AmountID;
    roll->m_slotNum = 0;
    int32_t tokens = 0;
    roll->OnActionProcessed = [&tokens](ServerAction&, const Value& a_result) {
      const auto loot = a_result.GetObject<LootTableRewards>();
      for (const Ref<LootTableReward>& reward : loot->Rewards) {
        if (As<UnitTokenReward>(reward.Get())) tokens += reward->Amount;
      }
    };
    Send(roll);
    EXPECT_EQ(tokens, safe->AmountsTemplate()->m_totalTokens);
  }
}

TEST_F(LocalServerTest, RejectsForgedFights) {
  SignIn();
  const Ref<PlayerData> player = Load();
  const auto record = New<BattleRecordSupplyRun>();
  Fight("Hamlet", Battle::Place::Point, *player, *record);
  record->m_poiTemplateID = c_hamlet;
  const auto verdict = [&] {
    GUID guid;
    guid.GenerateID();
    record->m_guid = guid.ToString();
    const Ref<BattleResultPvE> result = Register(record);
    return result ? result->m_verificationResult : BattleRecord::VerifyResult::Unverified;
  };
  const int32_t stars = std::exchange(record->m_starsAwarded, record->m_starsAwarded == 3 ? 2 : 3);
  EXPECT_EQ(verdict(), BattleRecord::VerifyResult::Fail_StarsMismatch);
  record->m_starsAwarded = stars;
  record->m_replayData->m_deployRecords.front()->m_position =
      FixedVector3();  // the middle of the town, where units cannot be deployed
  EXPECT_EQ(verdict(), BattleRecord::VerifyResult::Fail_BadDeployLocation);
  record->m_replayData->m_army->front()->SetTokenCount(0);
  record->m_replayData->m_army->push_back(New<CitizenData>(2, 1));
  EXPECT_EQ(verdict(), BattleRecord::VerifyResult::Fail_UnavailableUnit);
  EXPECT_EQ(server.Log("fight rejected").size(), 3U);
  const std::string folder = Folders::Files() + "/server/rejected";
  const std::vector<std::string> kept = Files::List(folder);
  ASSERT_EQ(kept.size(), 2U);  // the last one was not replayed
  const Json fight = Json::Parse(Files::Read(folder + "/" + kept.front()));
  EXPECT_EQ(fight["record"]["m_poiTemplateID"].AsInt(), c_hamlet);
  const Ref<PlayerData> after = Load();
  EXPECT_FALSE(after->Info->Locksmith->GetSafe(0));
  EXPECT_EQ(after->Info->GetResourceBalance(Enums::RTYPE::GOLD), 500);
}

TEST_F(LocalServerTest, BooksRepeatedLedgerEntriesOnce) {
  SignIn();
  server.Disturb({.call = "updateBalanceBatch", .what = Fault::LoseResponse});
  Ledger::Start();
  const PurchaseInfo info(LedgerReason::Reward);
  Ledger::Credit(QorvCurrencyConverter::GOLD_BASIC_CURRENCY, 7, 7, info);
  Frames([this, frame = 0]() mutable {
    if (++frame % 100 == 0) Ledger::UploadLedger();
    return server.Log("done CoinService/updateBalanceBatch").size() < 2;
  });
  WebForm form;
  form.Add("cid", LoginIDsPort::Get().CID());
  const auto request = QVWWW::RequestContentsWithTransaction(
      ClientConfig::Get().GetVeskarURL("CoinService") + "getBalances", LoginIDsPort::Get().CID(), std::move(form));
  Frames([&] { return !request->isDone(); });
  EXPECT_EQ(request->json()["result"][0]["balance"].AsInt(), 7) << request->json().ToText();
  Ledger::Stop();
}

// A fight changes both players, the defence log and the safes. A client without a response repeats its request.
TEST_F(LocalServerTest, CommitsFightsAtomicallyWhenKilled) {
  constexpr int32_t c_fights = 6;  // 200 fights with 10 kills take some minutes
  constexpr int32_t c_kills = 3;
  SignIn();
  const std::string self = QorvUserManager::LocalPlayerHandleID();
  const std::string account = "ContactID=" + LoginIDsPort::Get().CID();
  const Ref<PlayerData> player = Load();
  const std::string list = server.SendRequest("/Game/PlayerDataStore/CSRGetPlayerList", account + "&a_maxPerBand=1");
  const std::string entry = Json::Parse(Json::Parse(list)["result"].AsText().value_or(""))[0].AsText().value_or("");
  ASSERT_TRUE(entry.starts_with("Rival|"));
  const std::string rival = entry.substr(entry.find('|') + 1);
  const std::string target = Listener::Encode(Json::Object({{"m_id", rival}}).ToText());
  server.SendRequest("/Game/Matchmaker/GetSpecificPvPTarget", account + "&HandleID=" + self + "&a_target=" + target);
  const auto record = New<BattleRecordPvP>();
  Fight("Rival", Battle::Place::PlayerTown, *player, *record);

  std::atomic<int32_t> done = 0;
  int64_t gold = 500;
  std::thread fighter([&] {
    for (int32_t number = 0; number < c_fights; ++number, ++done) {
      record->m_guid = "fight" + std::to_string(number);
      const std::string fight = "&BattleData=" + Listener::Encode(SerializerBridge::ToJson(record));
      std::string answer;
      while (answer.empty()) {
        answer = server.SendRequest("/Game/AttackLedger/RegisterPvPBattle", account + "&Defender=" + target + fight);
      }
      const Json result = Json::Parse(Json::Parse(answer)["result"].AsText().value_or("{}"));
      EXPECT_EQ(result["m_verificationResult"].AsInt(), 2) << answer;
      for (const Json& reward : result["m_rewards"]["Rewards"].Items()) {
        if (reward["$type"].AsText().value_or("").find("ResourceReward") == std::string::npos) continue;
        gold += reward["m_amount"].AsInt64().value_or(0);
      }
    }
  });
  std::mt19937 random(4711);
  for (int32_t kill = 1; kill <= c_kills; ++kill) {
    while (done < kill * c_fights / (c_kills + 1)) ::usleep(1000);
    ::usleep(random() % 1000000);
    server.Kill();
    server.Start();
  }
  fighter.join();

  const Json attacker = server.Record(self);
  const Json defender = server.Record(rival);
  const auto rating = [](const Json& a_player) { return a_player["PvP"]["Shared"]["ELO"].AsInt().value_or(0); };
  EXPECT_EQ(rating(attacker) + rating(defender), 2000);
  EXPECT_EQ(attacker["PvP"]["m_totalWins"].AsInt(), record->m_starsAwarded > 0 ? c_fights : 0);
  EXPECT_EQ(attacker["PvP"]["LastVictoryAgainstName"].AsText().value_or(""), record->m_starsAwarded > 0 ? "Rival" : "");
  EXPECT_GT(attacker["PvP"]["LastPvPArmy"].Items().size(), 0U);
  EXPECT_EQ(attacker["Info"]["ResourceAmount"]["m_resources"]["GOLD"].AsInt64(), gold);
  server.Kill();
  Database state(Folders::Files() + "/server/server.db");
  EXPECT_EQ(state.Query("select id from reports").at(0).Integer("id"), c_fights);  // only the latest one is stored
  EXPECT_EQ(state.Query("pragma integrity_check").at(0).Text("integrity_check"), "ok");
}

// A client without a response repeats its request.
TEST_F(LocalServerTest, CommitsActionsAtomicallyWhenKilled) {
  SignIn();
  std::atomic<bool> isOver = false;
  std::atomic<int32_t> number = 0;
  const std::string account = "ContactID=" + LoginIDsPort::Get().CID();
  std::thread player([&] {
    for (; !isOver; ++number) {
      const std::string batch = R"({"m_batchNumber":)" + std::to_string(number) +
                                R"(,"m_actions":[{"$type":"CSRSyncXPAction","m_amount":1}]})";
      const std::string fields = account + "&RequestID=" + std::to_string(number) + "&Batch=" + Listener::Encode(batch);
      std::string answer;
      while (answer.empty()) answer = server.SendRequest("/Game/ServerActionProcess/ProcessBatch", fields);
      EXPECT_EQ(Json::Parse(answer)["status"].AsInt(), 0) << answer;
    }
  });
  for (useconds_t i = 1; i <= 5; ++i) {
    while (number <= static_cast<int32_t>(i)) ::usleep(1000);
    ::usleep(300000 + i * 37001);
    server.Kill();
    server.Start();
  }
  isOver = true;
  player.join();
  EXPECT_EQ(server.Record(QorvUserManager::LocalPlayerHandleID())["Town"]["m_XP"]["m_points"].AsInt(), number.load());
  EXPECT_GT(number, 5);
  server.Kill();
  Database state(Folders::Files() + "/server/server.db");
  EXPECT_EQ(state.Query("pragma integrity_check").at(0).Text("integrity_check"), "ok");
}

}  // namespace
}  // namespace qorv
