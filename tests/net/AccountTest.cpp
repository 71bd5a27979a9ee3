#include "net/Account.h"

#include <gtest/gtest.h>

#include "driver/servers/TestGameServer.h"
#include "net/QVWWW.h"
#include "net/Reachability.h"
#include "net/ServerActionManager.h"
#include "simulation/ports/LoginPort.h"

namespace qorv {
namespace {

struct AccountTest : testing::Test, LoginPort {
  const LoginPort::Installation installed{*this};
  std::string HandleID() const override { return player; }
  std::string StoredHandleID() const override { return owner; }

  TestGameServer server;
  std::string player;
  std::string owner;
};

}  // namespace

TEST_F(AccountTest, NumberChangesOnlyForAnotherAccount) {
  struct Step {
    const char* event;
    const char* account;
    const char* player;
    bool isAnother;
  };
  constexpr Step c_steps[] = {{"the first one", "C", "", false},    {"his handle follows", "C", "anna", false},
                              {"he signs in anew", "C", "", false}, {"and is there again", "C", "anna", false},
                              {"another one", "D", "", true},       {"his handle follows", "D", "ben", true},
                              {"the first again", "C", "ben", true}};
  int32_t before = Account::Number();
  EXPECT_EQ(before, 0);
  for (const Step& step : c_steps) {
    server.cid = step.account;
    player = step.player;
    EXPECT_EQ(Account::HasChangedSince(before), step.isAnother) << step.event;
    before = Account::Number();
  }
}

TEST_F(AccountTest, ReportsWhoseTownIsShown) {
  EXPECT_EQ(Account::ShownTown(), Account::Town::Own);  // no town is stored yet
  owner = "anna";
  EXPECT_EQ(Account::ShownTown(), Account::Town::OfNobody);
  EXPECT_FALSE(Account::ShowsTownOfAnother());
  player = "ben";
  EXPECT_EQ(Account::ShownTown(), Account::Town::OfAnother);
  Account::IsToBeChosen = true;
  player = "anna";  // returning to the previous account
  EXPECT_TRUE(Account::ShowsTownOfAnother());
  Account::IsToBeChosen = false;
  EXPECT_TRUE(Account::IsSettled());
  ServerActionManager::AuthenticationPending = true;
  EXPECT_FALSE(Account::IsSettled());
}

TEST_F(AccountTest, ResponsesAreNotPassedToAnotherAccount) {
  using Answer = std::function<void(const QVServiceClient::ServiceResponse*)>;
  const std::pair<const char*, void (*)(Answer)> ways[] = {
      {"in its turn",
       [](Answer a_onDone) {
         ServerActionManager::SendVTSRequest("Store/Load", {}, std::move(a_onDone),
                                             {.callNormalCallbackOnFailure = true});
       }},
      {"past the queue", [](Answer a_onDone) { QVServiceClient::Request("Store/Load", {}, std::move(a_onDone)); }}};
  QVWWW::Instance();
  server.Frames([] { return !IsFullConnection(Reachability::CurrentStatus()); });
  server.Reply("Load", R"({"status":0,"statusMessage":"","result":"5"})");
  for (const auto& [way, ask] : ways) {
    for (const std::string next : {"C", "D"}) {
      server.cid = "C";
      std::optional<int32_t> answer;
      const size_t before = server.Asked("Load").size();
      ask([&](const auto* a_response) { answer = a_response ? a_response->template Get<int32_t>() : -1; });
      server.FramesWithoutWaiting([&] { return server.Asked("Load").size() == before; });
      server.cid = next;
      server.Frames([&] { return !answer; });
      EXPECT_EQ(answer, next == "C" ? 5 : -1) << way;
      EXPECT_EQ(server.Asked("Load").size(), before + 1) << way;
    }
  }
}

}  // namespace qorv
