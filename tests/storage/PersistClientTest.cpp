#include "storage/PersistClient.h"

#include <gmock/gmock.h>

#include <filesystem>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Files.h"
#include "foundation/types/Describe.h"
#include "net/QVWWW.h"
#include "platform/device/OS.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventInstanceIdentifier.h"
#include "storage/LocalData.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Args = PersistClient::InitializationArgs;

struct PersistClientTest : testing::Test, LoginIDsPort {
  const LoginIDsPort::Installation installed{*this};
  std::string CID() const override { return "C"; }
  std::string PID() const override { return pid; }

  PersistClient& Client() { return PersistClient::Get(); }
  void Restart(const std::string& a_pid, Args a_args = {.enableRemoteStorage = false, .allowTransfer = true}) {
    pid = a_pid;
    Client().Initialize(nullptr, [this](const auto&, const auto&) { ++conflicts; }, a_args);
  }
  // Loads all records and returns the ids of those that were not in memory yet.
  std::vector<std::string> LoadAll() {
    std::vector<std::string> ids;
    Client().LoadObject(
        [&](const PersistClient::Loaded& a_loaded) {
          for (const auto& record : a_loaded.objects) ids.push_back(record->ObjectID.value_or("?"));
        },
        std::nullopt, "", true);
    return ids;
  }
  static std::vector<std::string> Records() {
    std::vector<std::string> names = Files::List(OS::GetStableFilesDirectory());
    std::erase_if(names, [](const std::string& a_name) { return !a_name.ends_with("-LocalData.json"); });
    return names;
  }

  TestClock clock;
  std::string pid;
  int conflicts = 0;
};

}  // namespace

TEST_F(PersistClientTest, TransfersRecordsToTheNextPlayer) {
  Restart("");
  const auto data = New<LocalData>("0f8fad5b-d9cb-469f-a165-70867728950e");
  data->LaunchGameCount = 3;
  data->Save();
  EXPECT_THAT(Records(), ElementsAre("0-LocalData-LocalData.json"));
  for (const char* player : {"77", "88"}) {
    Restart(player);
    EXPECT_THAT(Records(), ElementsAre(player + std::string("-LocalData-LocalData.json")));
    EXPECT_THAT(LoadAll(), ElementsAre("LocalData"));
    EXPECT_THAT(LoadAll(), IsEmpty());
  }
  const Value stored = Client().GetObject("LocalData", std::string("LocalData"));
  ASSERT_TRUE(stored.GetObject<LocalData>());
  EXPECT_EQ(stored.GetObject<LocalData>()->LaunchGameCount, 3);
}

TEST_F(PersistClientTest, KeepsTheNewerOfTwoRecordsWithTheSameID) {
  Restart("77");
  Client().SaveObject(Value(1), "A", std::string("a-b"), true);
  Restart("", {.enableRemoteStorage = false});
  clock.Pass(5);
  Client().SaveObject(Value(2), "A", std::string("a-b"), true);
  Restart("77");
  EXPECT_THAT(LoadAll(), ElementsAre("A"));
  EXPECT_EQ(Client().GetObject("A", std::string("a_b")).ToText(), "2");
}

TEST_F(PersistClientTest, SavesListOfRecordsAgainAfterFailure) {
  Restart("77");
  const std::string list = PersistSerializer::GetFullPath(PersistClient::SAVED_OBJECT_LIST_FILE);
  Files::MakeFolders(list + "/folder");  // prevents saving the file
  Client().SaveObject(Value(1), "A", std::nullopt, true);
  std::filesystem::remove_all(list);
  Client().SaveObject(Value(2), "A", std::nullopt, true);
  Restart("77");
  EXPECT_THAT(LoadAll(), ElementsAre("A"));
}

// A power failure may damage a file that was just saved.
TEST_F(PersistClientTest, ReadsCopyOfDamagedRecord) {
  for (const bool encrypts : {false, true}) {
    const Args args{.compressStorage = encrypts, .enableCrypto = encrypts, .enableRemoteStorage = false};
    Restart("77", args);
    Client().SaveObject(Value(1), "A", std::nullopt, true);
    FileWithCopy::WaitForDisk();
    Files::Replace(PersistSerializer::GetFullPath("77-0-A"), "");
    Restart("77", args);
    EXPECT_THAT(LoadAll(), ElementsAre("A"));
  }
}

TEST_F(PersistClientTest, DeletesRecordsOfAnotherPlayerWithForceInit) {
  Restart("77");
  Client().SaveObject(Value(1), "A", std::nullopt, true);
  Restart("88", {.enableRemoteStorage = false, .forceInit = true});
  EXPECT_THAT(LoadAll(), IsEmpty());
  EXPECT_TRUE(Client().IsDataForPID("88"));
}

TEST_F(PersistClientTest, RejectsIDsThatContainAPath) {
  Restart("77");
  Client().SaveObject(Value(1), "../A", std::nullopt, true);
  EXPECT_FALSE(Files::Exists(OS::GetStableFilesDirectory() + "/../A.json"));
  EXPECT_THROW(PersistSerializer::GetFullPath("a/b"), FileError);
  Restart("88", {.enableRemoteStorage = false, .forceInit = true});
  EXPECT_TRUE(Client().IsDataForPID("88"));
}

TEST_F(PersistClientTest, LocalDataIsSavedWhenItChanges) {
  Restart("77", {.compressStorage = false, .enableCrypto = false, .enableRemoteStorage = false});
  const auto data = New<LocalData>();
  const auto event = New<QorvEventInstance>();
  event->GMTActiveEndTime = QorvTime(clock.Utc() + TimeSpan::FromDays(9));
  data->OnSyncEventData({event});
  LocalData::Identifiers unseen;
  data->GetNewEventIdentifiers(unseen);
  ASSERT_EQ(unseen.size(), 1u);
  data->SetNewEventNotificationSeen(*event->Identifier());
  const std::string path = OS::GetStableFilesDirectory() + "/77-LocalData-LocalData.json";
  const Json stored = Json::Parse(Files::Read(path));
  const Json& object = stored["Object"];
  EXPECT_TRUE(object["$type"].AsText()->starts_with("QorvSim.Common.LocalData"));
  EXPECT_EQ(
      object["m_qorvEventNotificationContainer"]["QorvEventNotificationStates"][0]["NewNotificationShown"].AsBool(),
      true);
  EXPECT_TRUE(object.Find("m_lastActiveBattle"));
}

TEST(PersistSerializer, DeserializeDetectsCompressionAndEncryption) {
  for (const bool compresses : {false, true}) {
    for (const bool enciphers : {false, true}) {
      const std::string bytes = *PersistSerializer(compresses, enciphers).Serialize(Value(std::string("abc")));
      EXPECT_EQ(PersistSerializer::Deserialize<std::string>(bytes), "abc");
    }
  }
  const std::string packed = *PersistSerializer(true, false).Serialize(Value(12345));
  EXPECT_EQ(packed.substr(0, 8), std::string("COMP\x05\0\0\0", 8));
  std::string damaged = packed;
  damaged[4] = 99;
  EXPECT_EQ(PersistSerializer::Deserialize<int32_t>(damaged), 0);
  EXPECT_EQ(PersistSerializer::DeserializeFile<int32_t>("missing"), 0);
}

struct RemoteStorageTest : PersistClientTest {
  RemoteStorageTest() {
    QVWWW::Instance();
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  }
  TestGameServer server;
  const LoginIDsPort::Installation inFront{*this};  // overrides the port of TestGameServer
};

TEST_F(RemoteStorageTest, KeepsTheNewerOfLocalAndRemoteRecord) {
  server.Reply("load", R"({"status":0,"result":[
      {"contextId":"77-0","objectId":"Old","data":{"Obj":"remote"},"updateTime":"5","version":1},
      {"contextId":"77-0","objectId":"New","data":{"Obj":"remote"},"updateTime":"99999999999999","version":1},
      {"contextId":"77-0","objectId":"../Bad","data":{"Obj":"remote"},"updateTime":"5","version":1}]})");
  server.Reply("bulkSave", R"({"status":0,"result":[{"contextId":"77-0","objectId":"Old","updateTime":"6"}]})");
  Restart("77", {.enableRemoteStorage = true, .remoteSaveTimer = 60});
  for (const char* id : {"Old", "New"}) Client().SaveObject(Value(std::string("local")), id, std::nullopt, false);
  bool isLoaded = false;
  Client().LoadObject([&](const auto&) { isLoaded = true; }, std::nullopt, "", false);
  server.Frames([&] { return !isLoaded; });
  EXPECT_EQ(Client().GetObject("Old", std::nullopt).ToText(), "local");
  EXPECT_EQ(Client().GetObject("New", std::nullopt).ToText(), "remote");
  EXPECT_TRUE(Client().HasDirtyData());
  bool isSaved = false;
  Client().FlushWeb([&] { isSaved = true; });
  server.Frames([&] { return !isSaved; });
  EXPECT_FALSE(Client().HasDirtyData());
}

TEST_F(RemoteStorageTest, ParseErrorsAreLoggedWithoutTokens) {
  const LogLines log;
  server.Reply("load", R"({"status":0,"result":[]})");
  server.Reply("bulkSave", R"({"status":0,"token":"secret)");
  Restart("77", {.enableRemoteStorage = true, .remoteSaveTimer = 60});
  Client().SaveObject(Value(std::string("local")), "Old", std::nullopt, false);
  bool isSaved = false;
  Client().FlushWeb([&] { isSaved = true; });
  server.Frames([&] { return !isSaved; });
  EXPECT_EQ(log.Count("failed to parse response"), 1u);
  EXPECT_EQ(log.Count("secret"), 0u);
}

}  // namespace qorv
