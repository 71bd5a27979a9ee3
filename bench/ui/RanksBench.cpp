// Measures scrolling the long list of rank rewards and reading a page of a leaderboard.
#include <benchmark/benchmark.h>

#include <fmt/format.h>

#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "foundation/json/Json.h"
#include "simulation/ports/LeaderboardPort.h"
#include "ui/ranks/RankRewardsDetailsUI.h"
#include "ui/ranks/RankRewardsRankEntry.h"
#include "ui/widgets/RowList.h"

namespace qorv {
namespace {

// Scrolls from end to end and back, by one rank per frame.
void ScrollRewardsOf100Ranks(benchmark::State& a_state) {
  constexpr int c_keys = 100;
  ScreenGame game("content", "Trained");
  const SeenScreen screen = game.Open("RankRewardsDetailsUI");
  game.Settle();
  auto* rewards = screen.Get<RankRewardsDetailsUI>();
  auto* list = screen.Get<RowList>();
  // Counts anew at each call, because the number of existing rows may change while the list
  // scrolls.
  const auto rows = [&] { return screen.Top()->GetAllInChildren<RankRewardsRankEntry>(true).size(); };
  list->Fill(c_keys, [rewards](SceneObject& a_row, int a_index) {
    // Maps the 100 keys to the bands 1 to MAX_BAND and starts again at 1 after the last: key 0
    // gives band 1, key MAX_BAND - 1 gives MAX_BAND, key MAX_BAND gives 1 again.
    a_row.Get<RankRewardsRankEntry>()->RefreshView(a_index % RankRewardsDetailsUI::MAX_BAND + 1, rewards, true);
  });
  const auto scrollTo = [list](int a_key) {
    list->ScrollTo(a_key);
    FrameLoop::Step(1 / 30.0f);
  };
  // Key 50 has neighbours on both sides, so the rows counted here fill the visible area. At an end
  // of the list the count could be lower and the check below too strict.
  scrollTo(c_keys / 2);
  const size_t fitting = rows();
  for (auto _ : a_state) {
    // One iteration runs 200 frames, 100 in each direction. The keys at the two ends are scrolled
    // to twice in a row.
    for (int key = 0; key < c_keys; ++key) scrollTo(key);
    for (int key = c_keys - 1; key >= 0; --key) scrollTo(key);
  }
  a_state.counters["rows"] = static_cast<double>(rows());
  // While scrolling, one additional row may be partly visible.
  if (rows() > fitting + 1) a_state.SkipWithError("Invisible rows were created.");
  DestroyNow(screen.Top());
}
BENCHMARK(ScrollRewardsOf100Ranks)->Unit(benchmark::kMillisecond);

void ReadPageOf1000Scores(benchmark::State& a_state) {
  std::string page;
  for (int rank = 1; rank <= 1000; ++rank) {
    // Doubled braces are fmt's way of writing a single one. The first placeholder puts a comma
    // before each entry except the first. Rank 1 becomes player1 with a score of 4999, rank 1000
    // gets 4000, so the scores fall as the ranks rise.
    page += fmt::format(R"({}{{"playerId":"player{}","playerHandle":"Town {}","cid":"{}","score":{},"rank":{},)"
                        R"("total":1000,"timestamp":"1500"}})",
                        rank == 1 ? "" : ",", rank, rank, rank, 5000 - rank, rank);
  }
  const std::string reply = R"({"status":0,"result":{"Board":{"Eternal":{"page":[)" + page + "]}}}}";
  for (auto _ : a_state) {
    // The text is prepared before the loop, but parsing it is part of the measurement.
    const Json scores = Json::Parse(reply)["result"]["Board"]["Eternal"]["page"];
    // Keeps the compiler from dropping work whose result is not used.
    benchmark::DoNotOptimize(LeaderboardPort::Get().CreateLeaderboard("Board", scores));
  }
}
BENCHMARK(ReadPageOf1000Scores)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace qorv
