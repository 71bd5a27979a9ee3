#include "net/ServerActionManager.h"

#include <gmock/gmock.h>

#include <fmt/format.h>

#include <atomic>
#include <numeric>

#include "driver/TestClock.h"
#include "driver/servers/TestGameServer.h"
#include "engine/device/Network.h"
#include "engine/net/Url.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/QVWWW.h"
#include "net/ports/MessageBoxPort.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/ClientPort.h"

namespace qorv {
namespace {

using testing::ElementsAre;

struct ServerActionManagerTest : testing::Test, ClientPort, MessageBoxPort, AnalyticsPort {
  ServerActionManagerTest() {
    server.Reply("ResetBatchCounter", R"({"status":0,"statusMessage":""})");
    QVWWW::Instance();
    server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  }

  GameInstance* Game() const override { return game.Get(); }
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
  // Returns "batch number: number of actions" for each received batch, and the names of all other requests.
  std::vector<std::string> Wire() {
    std::vector<std::string> calls;
    for (const auto& request : server.Asked()) {
      const std::string name = request.Name();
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
  ServerActionManager& Manager() { return ServerActionManager::Get(); }

  TestClock clock;
  TestGameServer server;
  Ref<GameInstance> game;
  bool isReconnecting = false;
  int reloads = 0;
  std::vector<Box> boxes;
  std::vector<std::pair<int32_t, std::string>> resyncs;
  const ClientPort::Installation clientPort{*this};
  const MessageBoxPort::Installation messageBoxPort{*this};
  const AnalyticsPort::Installation analyticsPort{*this};
};

}  // namespace

TEST_F(ServerActionManagerTest, SendsManyActionsImmediatelyAndFewAfterTheInterval) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[null,null,null]"})");
  std::vector<int> results;
  Send(20, &results);
  server.Pass(1);
  EXPECT_TRUE(server.Asked().empty());
  Send(1);
  Send(5);
  server.Frames([&] { return Manager().IsWaitingOnBatch(); });
  EXPECT_THAT(Wire(), ElementsAre("0: 21"));
  EXPECT_THAT(results, ElementsAre(0, 1, 2));
  server.Pass(25);
  EXPECT_EQ(server.Asked().size(), 1u);
  server.Frames([&] { return server.Asked().size() < 2; });
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 5"));
}

TEST_F(ServerActionManagerTest, ReloadsThePlayerAfterASyncError) {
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
  server.Pass(31);
  EXPECT_EQ(server.Asked().size(), 2u);
  boxes[0].onOK();
  EXPECT_EQ(reloads, 1);
  Send(21);
  server.Frames([&] { return server.Asked().size() < 4; });
  // Actions from before the reload have been dropped.
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 21", "ResetBatchCounter", "0: 21"));
}

TEST_F(ServerActionManagerTest, ExplainsNewPriceBeforeReload) {
  server.Reply("ProcessBatch",
               R"({"status":1,"statusMessage":"NewPrice: The price is 9.","result":"ActionBatchFail"})");
  Send(21);
  server.Frames([&] { return boxes.empty(); });
  EXPECT_EQ(boxes.at(0).text->SectionKey(), "Server_NewPrice");
  boxes[0].onOK();
  EXPECT_EQ(reloads, 1);
}

TEST_F(ServerActionManagerTest, SendsWaitingActionsBeforeAReloadWithoutDisconnection) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  server.Reply("Load", R"({"status":0,"statusMessage":""})");
  Send(5);
  ServerActionManager::ForceRestart();
  EXPECT_EQ(reloads, 1);
  bool isLoaded = false;
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { isLoaded = true; });
  server.Frames([&] { return !isLoaded; });
  EXPECT_THAT(Wire(), ElementsAre("ResetBatchCounter", "0: 5", "Load"));
}

// Otherwise, a duel would count as lost.
TEST_F(ServerActionManagerTest, ReportsSyncErrorAfterBattle) {
  server.Reply("ProcessBatch", R"({"status":1,"statusMessage":"m","result":"ActionBatchFail"})");
  server.Reply("Register", R"({"status":0,"statusMessage":"","result":""})");
  game = New<GameInstance>();
  game->Combat = New<CombatManager>();
  game->Combat->CurrentStage = CombatManager::Stage::CombatUnderWay;
  Send(21);
  server.Pass(1);
  Send(1);
  ServerActionManager::SendVTSRequest("AttackLedger/Register", {}, nullptr);
  server.Pass(1);
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "1: 1", "Register"));
  game->Combat->CurrentStage = CombatManager::Stage::PostCombat;
  server.Pass(1);
  EXPECT_TRUE(boxes.empty());
  game->Combat->CurrentStage = CombatManager::Stage::OutOfCombat;
  server.Pass(1);
  EXPECT_EQ(boxes.size(), 1u);
}

TEST_F(ServerActionManagerTest, AwaitedActionsAreNotifiedWhenDropped) {
  server.Reply("ProcessBatch", R"({"status":1,"statusMessage":"m","result":"ActionBatchFail"})");
  std::vector<std::string> lost;
  const auto await = [&](const std::string& a_name) {
    const auto action = New<DemolishBuildingAction>();
    action->IsAwaited = true;
    action->OnActionProcessed = [&lost, a_name](ServerAction&, const Value& a_result) {
      if (!a_result) lost.push_back(a_name);
    };
    ServerActionManager::SendAction(action);
  };
  await("in a refused batch");
  ServerActionManager::PushActionsToVTSImmediately();
  server.Frames([&] { return boxes.empty(); });
  await("behind it");
  boxes.at(0).onOK();
  ServerActionManager::AuthenticationPending = true;
  await("of another account");
  server.Pass(1);
  EXPECT_THAT(lost, ElementsAre("in a refused batch", "behind it", "of another account"));
}

TEST_F(ServerActionManagerTest, AsksThePlayerToRetryAfterFourAttempts) {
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

TEST_F(ServerActionManagerTest, ChecksTheConnectionImmediatelyOnRetry) {
  std::atomic<bool> isThere = false;
  server.Reply("qvncsi.txt", [&](const Listener::Request&) {
    return Listener::Reply{.body = isThere ? Reachability::c_marker : "gone"};
  });
  server.Pass(700);
  ASSERT_FALSE(IsFullConnection(Reachability::CurrentStatus()));
  server.Reply("Load", R"({"status":0,"statusMessage":"","result":"5"})");
  int result = 0;
  ServerActionManager::SendVTSRequest("Store/Load", {},
                                      [&](const auto* a_response) { result = a_response->template Get<int32_t>(); });
  server.Frames([&] { return boxes.empty(); });
  ASSERT_EQ(boxes.size(), 1u);
  isThere = true;
  boxes[0].onOK();
  server.Pass(2);
  EXPECT_EQ(result, 5);
}

TEST_F(ServerActionManagerTest, RetriesAtOnceIfTheDeviceIsConnectedAgain) {
  Network::SetKind(NetworkKind::None);
  server.Frames([] { return Reachability::CurrentStatus() != ReachabilityStatus::No_Connection; });
  Network::SetKind(NetworkKind::Local);
  server.Reply("Load", R"({"status":0,"statusMessage":"","result":"5"})");
  int result = 0;
  ServerActionManager::SendVTSRequest("Store/Load", {},
                                      [&](const auto* a_response) { result = a_response->template Get<int32_t>(); });
  server.Pass(2);
  EXPECT_EQ(result, 5);
  EXPECT_TRUE(boxes.empty());
}

TEST_F(ServerActionManagerTest, SendsWaitingActionsBeforeARequest) {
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

TEST_F(ServerActionManagerTest, ContinuesAfterAFailedCallbackOrAMissingResponse) {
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
  // A refused request without a handler ends the connection.
  ServerActionManager::SendVTSRequest("Store/Refused", {}, nullptr);
  server.Frames([&] { return boxes.empty(); });
  EXPECT_THAT(resyncs, ElementsAre(std::pair(2, std::string())));
}

TEST_F(ServerActionManagerTest, DroppedRequestsFailInTheNextFrame) {
  server.Reply("Refused", R"({"status":4,"statusMessage":""})");
  std::vector<std::string> heard;
  const auto ask = [&](const std::string& a_name) {
    ServerActionManager::SendVTSRequest("Store/Next", {}, nullptr, {.onFail = [&heard, a_name] {
                                          heard.push_back(a_name);
                                          if (heard.size() == 1) throw std::runtime_error("no screen");
                                        }});
  };
  ServerActionManager::SendVTSRequest("Store/Refused", {}, nullptr);
  ask("behind it");
  ServerActionManager::SendVTSRequest("Store/Next", {},
                                      [&](const auto* a_response) { heard.push_back(a_response ? "answer" : "none"); },
                                      {.callNormalCallbackOnFailure = true});
  server.Frames([&] { return heard.size() < 2; });
  ServerActionManager::AuthenticationPending = true;
  ask("another account");
  EXPECT_EQ(heard.size(), 2u);  // not called synchronously
  server.Pass(1);
  EXPECT_THAT(heard, ElementsAre("behind it", "none", "another account"));
  EXPECT_TRUE(server.Asked("Next").empty());
}

TEST_F(ServerActionManagerTest, BatchNumbersRestartAtZeroAfterReset) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  server.Reply("Load", R"({"status":0,"statusMessage":""})");
  Manager().ResetBatchCounter();
  Manager().ResetBatchCounter();
  Send(1);
  bool isLoaded = false;
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { isLoaded = true; });
  server.Frames([&] { return !isLoaded; });
  Send(21);
  server.Pass(1);
  EXPECT_THAT(Wire(), ElementsAre("ResetBatchCounter", "ResetBatchCounter", "0: 1", "Load", "1: 21"));
}

TEST_F(ServerActionManagerTest, RetriesAFailedResetAfterTheBoxIsClosed) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[]"})");
  std::atomic<int> calls = 0;
  server.Reply("ResetBatchCounter", [&](const Listener::Request&) {
    const std::string status = ++calls == 1 ? "4" : "0";
    return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                           .body = R"({"status":)" + status + R"(,"statusMessage":""})"};
  });
  Manager().ResetBatchCounter();
  Manager().AskToRetry([] {});
  server.Pass(5);
  ASSERT_EQ(boxes.size(), 1u);
  boxes[0].onOK();
  Send(21);
  server.Pass(31);
  EXPECT_THAT(Wire(), ElementsAre("ResetBatchCounter", "ResetBatchCounter", "0: 21"));
  EXPECT_EQ(boxes.size(), 1u);
}

TEST_F(ServerActionManagerTest, AsksOnceToRetrySeveralRequests) {
  int retries = 0;
  for (int i = 0; i < 2; ++i) Manager().AskToRetry([&] { ++retries; });
  ServerActionManager::ForceRestart();  // after an absence
  Manager().AskToRetry([&] { ++retries; });
  ASSERT_EQ(boxes.size(), 1u);
  boxes[0].onOK();
  EXPECT_EQ(retries, 3);
  Manager().AskToRetry([] {});
  EXPECT_EQ(boxes.size(), 2u);
}

TEST_F(ServerActionManagerTest, DoesNotResendUnansweredRequestsForAnotherAccount) {
  server.cid = "C";
  server.Reply("ProcessBatch", "nonsense");
  server.Reply("Load", "nonsense");
  Send(21);
  server.Pass(1);
  bool isFlushed = false;
  Manager().FlushImmediate([&] { isFlushed = true; });
  server.cid = "D";
  server.Pass(10);
  EXPECT_TRUE(isFlushed);
  bool hasFailed = false;
  ServerActionManager::SendVTSRequest("Store/Load", {}, nullptr, {.onFail = [&] { hasFailed = true; }});
  server.Pass(1);
  server.cid = "E";
  server.Pass(10);
  EXPECT_TRUE(hasFailed);
  EXPECT_THAT(Wire(), ElementsAre("0: 21", "Load"));
  EXPECT_TRUE(boxes.empty());
}

TEST_F(ServerActionManagerTest, IgnoresSyncErrorsOfThePreviousAccount) {
  server.cid = "C";
  server.Reply("ProcessBatch", R"({"status":1,"statusMessage":"m","result":"ActionBatchFail"})");
  Send(21);
  server.FramesWithoutWaiting([&] { return server.Asked("ProcessBatch").empty(); });
  server.cid = "D";
  server.Pass(5);
  EXPECT_FALSE(Manager().IsWaitingOnBatch());
  EXPECT_TRUE(boxes.empty());
}

TEST_F(ServerActionManagerTest, DropsActionsUntilTheLastBlockerEnds) {
  {
    const ServerActionManager::SendingBlocker whole;
    {
      const ServerActionManager::SendingBlocker part;
    }
    Send(1);
  }
  EXPECT_TRUE(Manager().WaitingActions().empty());
  Send(1);
  EXPECT_EQ(Manager().WaitingActions().size(), 1u);
}

// The first response requires a token, and a second attempt would send that of the other account.
TEST_F(ServerActionManagerTest, DoesNotSendATokenOfAnotherAccount) {
  server.cid = "C";
  server.Reply("Load", R"({"status":)" + std::to_string(QVServiceClient::TOKEN_REQUIRED) + R"(,"statusMessage":""})");
  bool hasFailed = false;
  ServerActionManager::SendVTSRequest("Store/Load", {}, nullptr, {.onFail = [&] { hasFailed = true; }});
  while (server.Asked("Load").empty()) FrameLoop::Step(0);
  server.cid = "D";
  server.Pass(10);
  EXPECT_TRUE(hasFailed);
  EXPECT_EQ(server.Asked("Load").size(), 1u);
}

// This happens if the player is reloaded before the response arrives.
TEST_F(ServerActionManagerTest, IgnoresLateResponsesToDroppedRequests) {
  server.Reply("Load", R"({"status":1,"statusMessage":""})");
  ServerActionManager::SendVTSRequest("Store/Load", {}, nullptr);
  while (server.Asked("Load").empty()) FrameLoop::Step(0);
  Manager().WaitingRequests().front()->Drop();
  server.Pass(5);
  EXPECT_TRUE(Manager().WaitingRequests().empty());
  EXPECT_TRUE(boxes.empty());
  EXPECT_FALSE(isReconnecting);
}

TEST_F(ServerActionManagerTest, TimeoutWithTokenStaysBoundedAfterRetries) {
  server.cid = "C";
  server.Reply("Load", [](const Listener::Request& a_request) -> Listener::Reply {
    if (a_request.body.find("token=") != std::string::npos) return {.status = TestGameServer::c_late};
    return {.headers = "Content-Type: application/json\r\n", .body = R"({"status":25,"statusMessage":""})"};
  });
  ServerActionManager::SendVTSRequest("Store/Load", {}, nullptr);
  std::vector<double> waited;
  while (waited.size() < 3) {
    const double start = Clock::Real();
    const size_t before = boxes.size();
    server.Frames([&] { return boxes.size() == before; });
    ASSERT_GT(boxes.size(), before);
    waited.push_back(Clock::Real() - start);
    boxes.back().onOK();
  }
  EXPECT_LT(waited[2], 360);
}

// Can contain any object, also itself.
struct HoldingAction : ServerAction {
  QORV_TYPE(HoldingAction, ServerAction)
 public:
  Ref<Object> m_held;
};
QORV_DESCRIBE(HoldingAction) {
  QORV_FIELDS(m_held);
}

TEST_F(ServerActionManagerTest, SkipsActionsAndResultsThatCannotBeSerialized) {
  server.Reply("ProcessBatch", R"({"status":0,"statusMessage":"","result":"[1,{\"$type\":\"Newer, S\"},3]"})");
  server.Reply("Load", R"({"status":0,"statusMessage":""})");
  const auto knot = New<HoldingAction>();
  knot->m_held = knot;
  knot->IsAwaited = true;
  bool isAnswered = false;
  knot->OnActionProcessed = [&](ServerAction&, const Value&) { isAnswered = true; };
  ServerActionManager::SendAction(knot);
  std::vector<std::string> results;
  for (int i = 0; i < 3; ++i) {
    const auto action = New<DemolishBuildingAction>();
    action->OnActionProcessed = [&](ServerAction&, const Value& a_result) {
      results.push_back(a_result.IsNone() ? "none" : a_result.ToText());
    };
    ServerActionManager::SendAction(action);
  }
  std::string heard;
  ServerActionManager::SendVTSRequest("Store/Load", {{"a_knot", Value(Ref<Object>(knot))}}, nullptr,
                                      {.onFail = [&] { heard += "failed "; }});
  ServerActionManager::SendVTSRequest("Store/Load", {}, [&](const auto*) { heard += "loaded"; });
  server.Frames([&] { return heard.size() < 13; });
  EXPECT_THAT(Wire(), ElementsAre("0: 3", "Load"));
  EXPECT_THAT(results, ElementsAre("1", "none", "3"));
  EXPECT_EQ(heard, "failed loaded");
  EXPECT_TRUE(isAnswered);
  knot->m_held = nullptr;
}

TEST_F(ServerActionManagerTest, AppliesActionsOnceAndInOrderDespiteLostResponses) {
  std::vector<int32_t> applied, answered;
  int32_t nextBatch = 0, calls = 0;
  server.Reply("ProcessBatch", [&](const Listener::Request& a_request) {
    const size_t start = a_request.body.find("Batch=") + 6;
    const Json batch = Json::Parse(UnescapeUrl(a_request.body.substr(start, a_request.body.find('&') - start)))["Obj"];
    // Otherwise the client repeats a batch whose response was lost.
    const bool isNew = batch["m_batchNumber"].AsInt() == nextBatch;
    nextBatch += isNew;
    std::string results;
    for (const Json& action : batch["m_actions"].Items()) {
      const int32_t id = action["m_buildingID"].AsInt().value();
      if (isNew) applied.push_back(id);
      results += (results.empty() ? "" : ",") + std::to_string(id);
    }
    Listener::Reply reply{.headers = "Content-Type: application/json\r\n",
                          .body = R"({"status":0,"statusMessage":"","result":"[)" + results + "]\"}"};
    switch (++calls % 7) {
      case 1:
        reply.breakAfter = reply.body.size() / 2;
        break;
      case 2:
        reply.status = TestGameServer::c_late;
        break;
      case 4:
        reply.breakAfter = 0;
        break;
      case 5:
        reply.body += reply.body;
        break;
      default:
        break;
    }
    return reply;
  });
  for (int32_t i = 0; i < 1000; ++i) {
    const auto action = New<DemolishBuildingAction>();
    action->m_buildingID = i;
    action->OnActionProcessed = [&](ServerAction&, const Value& a_result) {
      answered.push_back(std::stoi(a_result.ToText()));
    };
    ServerActionManager::SendAction(action);
    if (i % 10 == 0) server.Pass(0.25f);
  }
  for (int i = 0; i < 20000 && answered.size() < 1000; ++i) {
    server.Pass(0.25f);
    for (Box& box : std::exchange(boxes, {})) box.onOK();
  }
  std::vector<int32_t> all(1000);
  std::iota(all.begin(), all.end(), 0);
  EXPECT_EQ(applied, all);
  EXPECT_EQ(answered, all);
}

TEST_F(ServerActionManagerTest, ReloadsThePlayerIfARequestIsOutOfStep) {
  server.Reply("Upgrade", R"({"status":1,"statusMessage":"m","result":"ActionBatchFail"})");
  ServerActionManager::SendVTSRequest("CrystalAPI/Upgrade", {}, nullptr);
  server.Frames([&] { return boxes.empty(); });
  server.Pass(1);
  ASSERT_EQ(boxes.size(), 1u);
  EXPECT_THAT(resyncs, ElementsAre(std::pair(1, std::string("m"))));
  boxes[0].onOK();
  EXPECT_EQ(reloads, 1);

  Manager().Disconnected(ServerActionManager::ConnectionProblem::SyncError, "Test");
  EXPECT_EQ(resyncs.back(), std::pair(1, std::string())) << "without the message of the earlier refusal";
}

TEST_F(ServerActionManagerTest, NewRequestReplacesThePendingOne) {
  server.Reply("Find", R"({"status":0,"statusMessage":"","result":"1"})");
  std::vector<std::string> heard;
  const auto search = New<ServerActionManager::PendingVTSRequestContainer>("Guild/Find", nullptr, nullptr);
  search->Send({{"a", 1}}, [&](const auto*) { heard.push_back("first"); });
  search->Send({{"a", 2}}, [&](const auto*) { heard.push_back("second"); });
  server.Frames([&] { return heard.empty(); });
  server.Pass(1);
  EXPECT_THAT(heard, ElementsAre("second"));
  search->Cleanup();
  search->Send({}, nullptr);
  EXPECT_TRUE(Manager().WaitingRequests().empty());
}

}  // namespace qorv
