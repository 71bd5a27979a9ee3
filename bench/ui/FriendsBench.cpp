#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/frame/FrameLoop.h"
#include "screens/ScreenGame.h"
#include "services/friends/LocalPlayerHandle.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "support/TestGameServer.h"
#include "ui/friends/FriendEntry.h"

namespace qorv {
namespace {

// All rows are made anew whenever a friendship begins or ends, a few in each frame.
void MakeTheRowsOf300Friends(benchmark::State& a_state) {
  std::string friends;
  for (int32_t i = 0; i < 300; ++i) {
    const std::string number = std::to_string(i);
    friends += (i == 0 ? "" : ",") + (R"({"playerId":"p)" + number) + R"(","playerHandle":"Player )" + number + "\"}";
  }
  ScreenGame game("content", "Trained");
  TestGameServer server;
  LoginIDs::Install();
  server.Reply("ping", R"({"status":0})");
  server.Reply("getAvatarImageList", R"({"status":0})");
  server.Reply("loginV2", R"({"status":0,"cid":"c1","profileId":"p1","playerId":"me","playerHandle":"Fox"})");
  server.Reply("load", "{}");
  server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":[]})");
  server.Reply("getRelationships", R"({"status":0,"maxFriendCount":500,"friends":{"qvfriends":[)" + friends + "]}}");
  LoginClient& client = *LoginClient::Instance();
  client.Login(true, false);
  TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
  TestGameServer::Pass(2);

  double longest = 0;
  for (auto _ : a_state) {
    const SeenScreen screen = game.Open("FriendsUI");
    const auto rows = [&] { return screen.Top()->GetAllInChildren<FriendEntry>().size(); };
    for (int32_t frame = 0; frame < 1000 && rows() < 300; ++frame) {
      const auto begin = std::chrono::steady_clock::now();
      FrameLoop::Step(0.03f);
      const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - begin;
      longest = std::max(longest, taken.count());
    }
    if (rows() != 300) a_state.SkipWithError("There are rows missing.");
    a_state.PauseTiming();
    DestroyNow(screen.Top());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
  a_state.counters["longest frame, ms"] = longest;
}
BENCHMARK(MakeTheRowsOf300Friends)->Iterations(20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
