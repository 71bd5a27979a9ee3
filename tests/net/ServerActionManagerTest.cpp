#include "net/ServerActionManager.h"

#include <gmock/gmock.h>

#include <fmt/format.h>

#include "engine/net/Url.h"
#include "net/QVWWW.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"
#include "support/TestClock.h"
#include "support/TestGameServer.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct ServerActionManagerTest : testing::Test, ClientPort, MessageBoxPort, AnalyticsPort {
  ServerActionManagerTest() {
    ClientPort::Install(this);
    MessageBoxPort::Install(this);
    AnalyticsPort::Install(this);
    server.Reply("ResetBatchCounter", R"({"status":0,"statusMessage":""})");
    QVWWW::Instance();
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  }
  ~ServerActionManagerTest() override {
    ClientPort::Install(nullptr);
    MessageBoxPort::Install(nullptr);
    AnalyticsPort::Install(nullptr);
  }

  GameInstance* Game() const override { return nullptr; }
  bool ReconnectingPlayer() const override { return isReconnecting; }
  void SetReconnectingPlayer() override { isReconnecting = true; }
  void ReloadPlayerData() override { ++reloads, isReconnecting = false; }
  void QorvOK(Box a_box) override { boxes.push_back(std::move(a_box)); }
  void ClientResync(int32_t a_reason, const std::string& a_message) override {
    resyncs.emplace_back(a_reason, a_message);
  }

  static void Send(int a_count, std::vector<int>* a_results = nullptr) {
    for (int i = 0; i < a_count; ++i) {
      const auto action = New<DemolishBuildingAction>();
      action->m_buildingID = i;
      if (a_results) {
        action->OnActionProcessed = [a_results, i](ServerAction&, const Value&) { a_results->push_back(i); };
      }
      ServerActionManager::SendAction(action);
    }
  }
  // Number and count of the actions of each batch, and the names of other calls.
  std::vector<std::string> Wire() {
    std::vector<std::string> calls;
    for (const auto& request : server.Asked()) {
      const std::string name = TestGameServer::Name(request);
      if (name != "ProcessBatch") {
        calls.push_back(name);
        continue;
      }
      const size_t start = request.body.find("Batch=") + 6;
      const Json batch = Json::Parse(UnescapeUrl(request.body.substr(start, request.body.find('&') - start)))["Obj"];
      calls.push_back(fmt::format("{}: {}", batch["m_batchNumber"].AsInt().value(), batch["m_actions"].Items().size()));
    }
    return calls;
  }
  ServerActionManager& Manager() { return *ServerActionManager::Instance(); }
  // While the server keeps up.
  static void Pass(float a_seconds) {
    for (float i = 0; i < a_seconds; i += 0.25f) {
      ::usleep(1000);
      FrameLoop::Step(0.25f);
    }
  }

  TestClock clock;
  TestGameServer server;
  bool isReconnecting = false;
  int reloads = 0;
  std::vector<Box> boxes;
  std::vector<std::pair<int32_t, std::string>> resyncs;
};

}  // namespace

TEST_F(ServerActionManagerTest, ManyActionsLeaveAtOnceTheOthersAfterAWhile) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[null,null,null]"})");
  std::vector<int> results;
  Send(20, &results);
  Pass(1);
  EXPECT_TRUE(server.Asked().empty());
  Send(1);
  Send(5);
  server.Frames([&] { return Manager().IsWaitingOnBatch(); });
  EXPECT_THAT(Wire(), ElementsAre("0: 21"));
  EXPECT_THAT(results, ElementsAre(0, 1, 2));
  Pass(25);
  EXPECT_EQ(server.Asked().size(), 1u);
  server.Frames([&] { return server.Asked().size() < 2; });
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 5"));
}

TEST_F(ServerActionManagerTest, ADifferentCopyOfThePlayerIsLoadedAnew) {
  server.Reply("ProcessBatch", R"({"status":1,"statusMessage":"m","result":"3"})");
  server.Reply("ProcessBatch", R"({"status":1,"statusMessage":"m","result":"ActionBatchFail"})");
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  Send(21);
  server.Frames([&] { return Manager().IsWaitingOnBatch(); });
  EXPECT_TRUE(boxes.empty());
  Send(21);
  server.Frames([&] { return boxes.empty(); });
  ASSERT_EQ(boxes.size(), 1u);
  EXPECT_THAT(resyncs, ElementsAre(std::pair(1, std::string("m"))));
  Send(21);
  Pass(31);
  EXPECT_EQ(server.Asked().size(), 2u);
  boxes[0].onOK();
  EXPECT_EQ(reloads, 1);
  server.Frames([&] { return server.Asked().size() < 4; });
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 21", "ResetBatchCounter", "0: 21"));
}

TEST_F(ServerActionManagerTest, ASilentServerIsAskedFourTimesThenThePlayerDecides) {
  for (int i = 0; i < 7; ++i) server.Reply("Load", "nonsense");
  server.Reply("Load", R"({"status":0,"statusMessage":"","result":"5"})");
  int result = 0;
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto* a_response) {
    result = a_response ? a_response->template Get<int32_t>() : -1;
  });
  server.Frames([&] { return boxes.empty(); });
  ASSERT_EQ(boxes.size(), 1u);
  EXPECT_EQ(server.Asked("Load").size(), 4u);
  EXPECT_FALSE(boxes[0].hasCloseButton);
  boxes[0].onOK();
  server.Frames([&] { return result == 0; });
  EXPECT_EQ(result, 5);
  EXPECT_EQ(server.Asked("Load").size(), 8u);
}

TEST_F(ServerActionManagerTest, ARequestLetsAllActionsGoFirst) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  server.Reply("Load", R"({"status":0,"statusMessage":""})");
  server.Reply("Next", R"({"status":4,"statusMessage":""})");
  Send(21);
  Send(2);
  std::vector<std::string> heard;
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { heard.push_back("load"); });
  const auto skipped = ServerActionManager::SendVTSRequest("Store/Skipped", {}, nullptr);
  skipped->Canceled = true;
  ServerActionManager::SendVTSRequest("Store/Next", {}, nullptr, {.onFail = [&] { heard.push_back("failed"); }});
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { heard.push_back("last"); });
  server.Frames([&] { return heard.size() < 3; });
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 2", "Load", "Next", "Load"));
  EXPECT_THAT(heard, ElementsAre("load", "failed", "last"));
  EXPECT_TRUE(boxes.empty());

  Send(3);
  bool isFlushed = false;
  Manager().FlushImmediate([&] { isFlushed = true; });
  server.Frames([&] { return !isFlushed; });
  EXPECT_EQ(Wire().back(), "2: 3");
}

TEST_F(ServerActionManagerTest, AFailedCallbackOrASilentServerStopsNobodyElse) {
  server.Reply("Refused", R"({"status":4,"statusMessage":""})");
  server.Reply("Silent", "nonsense");
  server.Reply("Load", R"({"status":0,"statusMessage":""})");
  const auto fail = [] { throw std::runtime_error("no screen"); };
  ServerActionManager::SendVTSRequest("Store/Refused", {}, nullptr, {.onFail = fail});
  ServerActionManager::SendVTSRequest("Store/Silent", {}, nullptr, {.autoRetry = false});
  bool isLoaded = false;
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { isLoaded = true; });
  server.Frames([&] { return !isLoaded; });
  EXPECT_TRUE(isLoaded);
  EXPECT_TRUE(boxes.empty());
  // An answer that nobody takes care of is another matter.
  ServerActionManager::SendVTSRequest("Store/Refused", {}, nullptr);
  server.Frames([&] { return boxes.empty(); });
  EXPECT_THAT(resyncs, ElementsAre(std::pair(2, std::string())));
}

TEST_F(ServerActionManagerTest, ANewerRequestTakesThePlaceOfTheOneBefore) {
  server.Reply("Find", R"({"status":0,"statusMessage":"","result":"1"})");
  std::vector<std::string> heard;
  const auto search = New<ServerActionManager::PendingVTSRequestContainer>("Guild/Find", nullptr, nullptr);
  search->Send({{"a", 1}}, [&](const auto*) { heard.push_back("first"); });
  search->Send({{"a", 2}}, [&](const auto*) { heard.push_back("second"); });
  server.Frames([&] { return heard.empty(); });
  Pass(1);
  EXPECT_THAT(heard, ElementsAre("second"));
  search->Cleanup();
  search->Send({}, nullptr);
  EXPECT_TRUE(Manager().WaitingRequests().empty());
}

}  // namespace qorv
