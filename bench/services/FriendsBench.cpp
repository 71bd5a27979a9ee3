#include <benchmark/benchmark.h>

#include <atomic>

#include "driver/servers/TestGameServer.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LocalClientUser.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"

namespace qorv {
namespace {

// The client polls every 30 seconds, mostly without changes. The transfer of the response is the smaller part of the
// time.
void PollWith500FriendsUnchanged(benchmark::State& a_state) {
  std::string friends;
  for (int32_t i = 0; i < 500; ++i) {
    const std::string number = std::to_string(i);
    friends += (i == 0 ? "" : ",") + (R"({"playerId":"p)" + number) + R"(","playerHandle":"Player )" + number + "\"}";
  }
  TestGameServer server;
  LoginIDs::Install();
  server.Reply("ping", R"({"status":0})");
  server.Reply("getAvatarImageList", R"({"status":0})");
  server.Reply("loginV2", R"({"status":0,"cid":"c1","profileId":"p1","playerId":"me","playerHandle":"Fox"})");
  std::atomic<int32_t> polls = 0;
  server.Reply("getRelationships", [&](const Listener::Request&) {
    ++polls;
    return Listener::Reply{.headers = "Content-Type: application/json\r\n",
                           .body = R"({"status":0,"maxFriendCount":500,"friends":{"qvfriends":[)" + friends + "]}}"};
  });
  LoginClient& client = LoginClient::Get();
  client.Login(true, false);
  TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
  TestGameServer::Pass(2);
  LocalPlayerHandle& player = *client.LocalUser().playerHandle();
  if (player.CurrentFriendCount() != 500) a_state.SkipWithError("The friends were not loaded.");
  for (auto _ : a_state) {
    const int32_t before = polls;
    player.PollNow();
    TestGameServer::Frames([&] { return polls == before; });
    TestGameServer::Step(0.02f);
    if (polls == before) a_state.SkipWithError("The client did not poll.");
  }
}
BENCHMARK(PollWith500FriendsUnchanged)->Iterations(200)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
