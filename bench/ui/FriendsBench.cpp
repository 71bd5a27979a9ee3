/*
 * Times the friends screen of a player who signs in to a test server with prepared replies:
 * creating the rows of 300 friends, showing the section of close friends, and scrolling a longer
 * list. ManyFriends completes the login in its constructor, and each benchmark then opens
 * FriendsUI through its game. The rows appear over several frames, so the first two benchmarks
 * step frames until they count 300 rows.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "bench/LongLists.h"
#include "driver/screens/ScreenGame.h"
#include "driver/servers/TestGameServer.h"
#include "engine/frame/FrameLoop.h"
#include "services/friends/CloseFriendsDisplayData.h"
#include "services/login/LoginClient.h"
#include "services/login/LoginIDs.h"
#include "simulation/world/events/RewardProgressBarInstance.h"
#include "ui/friends/CloseFriendSlotView.h"
#include "ui/friends/CloseFriendsUI.h"
#include "ui/friends/FriendEntry.h"

namespace qorv {
namespace {

// A signed-in player.
struct ManyFriends {
  // The replies are set before Login, because the login already asks for them. The constructor
  // returns only after the login has ended and a little more time has passed, so benchmarks start
  // with the friends received.
  explicit ManyFriends(int32_t a_count = 300) {
    std::string friends;
    for (int32_t i = 0; i < a_count; ++i) {
      const std::string number = std::to_string(i);
      // Builds entries such as p0 with the handle Player 0, joined by commas.
      // ShowFourCloseFriendsAmong300 relies on this form of the ids.
      friends += (i == 0 ? "" : ",") + (R"({"playerId":"p)" + number) + R"(","playerHandle":"Player )" + number + "\"}";
    }
    LoginIDs::Install();
    server.Reply("ping", R"({"status":0})");
    server.Reply("getAvatarImageList", R"({"status":0})");
    server.Reply("loginV2", R"({"status":0,"cid":"c1","profileId":"p1","playerId":"me","playerHandle":"Fox"})");
    server.Reply("load", "{}");
    server.Reply("getRecommendedEveryoneV2", R"({"status":0,"recommendedStrangers":[]})");
    server.Reply("getRelationships", R"({"status":0,"maxFriendCount":500,"friends":{"qvfriends":[)" + friends + "]}}");
    LoginClient& client = LoginClient::Get();
    client.Login(true, false);
    TestGameServer::Frames([&client] { return client.IsLoggingIn(); });
    TestGameServer::Pass(2);
  }
  static size_t Rows(const SeenScreen& a_screen) { return a_screen.Top()->GetAllInChildren<FriendEntry>().size(); }

  // The game is declared before the server, so it is constructed first and destroyed last.
  ScreenGame game{"content", "Trained"};
  TestGameServer server;
};

// Returns the real time that a step takes. The 0.03 seconds are only the game time that the step
// simulates.
double MillisecondsOfAFrame() {
  const auto begin = std::chrono::steady_clock::now();
  FrameLoop::Step(0.03f);
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

// FriendsUI rebuilds all rows when a friendship begins or ends, a few in each frame.
void CreateRowsOf300Friends(benchmark::State& a_state) {
  ManyFriends player;
  double longest = 0;
  for (auto _ : a_state) {
    const SeenScreen screen = player.game.Open("FriendsUI");
    // The limit of 1000 frames ends the wait if rows fail to appear, and the check below then
    // reports it. That check also catches surplus rows.
    for (int32_t frame = 0; frame < 1000 && ManyFriends::Rows(screen) < 300; ++frame) {
      longest = std::max(longest, MillisecondsOfAFrame());
    }
    if (ManyFriends::Rows(screen) != 300) a_state.SkipWithError("Some friends have no row.");
    // Removing the old screen, with a frame for its cleanup, is not timed, but it has to happen
    // before the next pass opens the screen again.
    a_state.PauseTiming();
    DestroyNow(screen.Top());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
  // The longest single frame of all passes, which the mean time of a pass would hide.
  a_state.counters["longest frame, ms"] = longest;
}
BENCHMARK(CreateRowsOf300Friends)->Iterations(20)->Unit(benchmark::kMillisecond);

// Receives the record of four close friends and shows their section above the other rows.
void ShowFourCloseFriendsAmong300(benchmark::State& a_state) {
  ManyFriends player;
  const auto record = New<CloseFriendsDisplayData>();
  record->m_globalProgressBar = New<RewardProgressBarInstance>(902, 5, RewardProgressBarInstance::States());
  for (int32_t i = 0; i < CloseFriendsDisplayData::MAX_ACTIVE_SLOTS; ++i) {
    const auto slot = New<SlotDisplayData>();
    slot->m_slotIndex = i;
    slot->m_state = Enums::CloseFriendSlotState::Filled;
    // The four slots get p0, p70, p140 and p210, which all belong to the 300 friends of the
    // player, so the close friends are spread over the list.
    slot->m_handleID = "p" + std::to_string(70 * i);
    slot->m_townName = "Town";
    slot->m_rewardProgressBar = New<RewardProgressBarInstance>(901, 5, RewardProgressBarInstance::States());
    record->m_slots.push_back(slot);
  }
  for (auto _ : a_state) {
    // Opening the screen and waiting for its 300 rows are not timed. The measurement begins when
    // the section is activated and ends after the frame that follows Init.
    a_state.PauseTiming();
    const SeenScreen screen = player.game.Open("FriendsUI");
    for (int32_t frame = 0; frame < 1000 && ManyFriends::Rows(screen) < 300; ++frame) FrameLoop::Step(0.03f);
    auto* section = screen.Get<CloseFriendsUI>();
    a_state.ResumeTiming();
    section->ContentGO()->SetActive(true);
    section->Init(record, true);
    FrameLoop::Step(0.03f);
    a_state.PauseTiming();
    if (section->Owner().GetAllInChildren<CloseFriendSlotView>().size() != 4)
      a_state.SkipWithError("Some close friends are missing.");
    DestroyNow(screen.Top());
    FrameLoop::Step(0.03f);
    a_state.ResumeTiming();
  }
}
BENCHMARK(ShowFourCloseFriendsAmong300)->Iterations(20)->Unit(benchmark::kMillisecond);

void ScrollListOf500Friends(benchmark::State& a_state) {
  ManyFriends player(c_heavyFriends);
  // MeasureList gets a function that opens the screen and returns its top object. The player is
  // created outside it, so the login is not repeated.
  MeasureList(a_state, [&] { return player.game.Open("FriendsUI").Top(); });
}
BENCHMARK(ScrollListOf500Friends)->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
