// Measures the screen of 50 live events, four of which have a market with 40 items.
#include <benchmark/benchmark.h>

#include "driver/screens/ScreenEvents.h"
#include "driver/screens/ScreenGame.h"
#include "engine/frame/FrameLoop.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "simulation/world/events/QorvEventManager.h"
#include "simulation/world/events/QorvEventMarketComponentTemplate.h"

namespace qorv {
namespace {

constexpr float c_eventsFrame = 1 / 60.0f;

// Prepares the markets first and then starts the events, so that the events begin with markets of
// full size.
class Events {
 public:
  Events() {
    for (const Ref<QorvEventMarketComponentTemplate>& market :
         QorvEventManager::Get().Manifest->m_marketComponentTemplates.m_componentTemplates) {
      // A copy of the original items, because the list itself grows below. With three originals,
      // the fourth item copies the first and the fifth the second. Each market needs at least one
      // item to copy, as the index is taken modulo their number.
      const std::vector<Ref<QorvEventMarketItemTemplate>> items = market->Items;
      while (market->Items.size() < 40) {
        const auto item = New<QorvEventMarketItemTemplate>(*items[market->Items.size() % items.size()]);
        // The size is read before the item is added, so the fourth item gets the ID 4.
        item->m_itemTemplateID = static_cast<int32_t>(market->Items.size()) + 1;
        market->Items.push_back(item);
      }
    }
    constexpr int32_t c_harvest = 1, c_purse = 2, c_meltdown = 5;
    for (int i = 0; i < 50; ++i) {
      // Numbers 0 and 25 are harvests, 1 and 26 meltdowns, and the other 46 purses.
      const int32_t kind = i % 25 == 0 ? c_harvest : i % 25 == 1 ? c_meltdown : c_purse;
      // As 7 and 50 share no factor, the 50 events get each value from 10 to 59 once, in mixed
      // order: 10, 17, 24 and so on.
      ScreenEvents::Start(m_game.Player(), kind, static_cast<float>(10 + i * 7 % 50));
    }
    ScreenEvents::FillBars(m_game.Player(), 0.5f);
  }

  SeenScreen Open() {
    const SeenScreen screen = m_game.Open("ActiveEventsUI");
    FrameLoop::Step(c_eventsFrame);  // creates the list of events
    return screen;
  }

 private:
  ScreenGame m_game{"content", "Trained"};
};

void OpenScreenOf50Events(benchmark::State& a_state) {
  Events events;
  for (auto _ : a_state) {
    const SeenScreen screen = events.Open();
    // Only the opening and its first frame are timed. The screen is destroyed so that the next
    // pass builds a new one.
    a_state.PauseTiming();
    DestroyNow(screen.Top());
    a_state.ResumeTiming();
  }
}
BENCHMARK(OpenScreenOf50Events)->Unit(benchmark::kMillisecond);

void FrameWithScreenOf50Events(benchmark::State& a_state) {
  Events events;
  const SeenScreen screen = events.Open();
  // Lets the opening finish first, so that the loop measures frames of a screen at rest.
  ScreenGame::Settle();
  for (auto _ : a_state) FrameLoop::Step(c_eventsFrame);
  DestroyNow(screen.Top());
}
BENCHMARK(FrameWithScreenOf50Events)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
