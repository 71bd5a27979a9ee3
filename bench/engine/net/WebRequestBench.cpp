/*
 * Fetches 100 replies of 20,000 bytes from a server in the same process and reports how long the
 * main thread was held up at worst, not how long the transfers took. The work on the main thread
 * goes through one helper that keeps the longest duration, which is then handed over as manual
 * time.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <vector>

#include "engine/net/WebRequest.h"
#include "server/Listener.h"

namespace qorv {
namespace {

// Target: no frame longer than 1 ms. Reports the longest step on the main thread: starting all requests or one
// delivery.
void HundredRequestsAtOnce(benchmark::State& a_state) {
  Listener server([](const Listener::Request&) { return Listener::Reply{.body = std::string(20000, 'x')}; });
  std::string address = server.Address("/");
  for (auto _ : a_state) {
    std::chrono::duration<double> longest{};
    auto measure = [&](auto a_step) {
      auto start = std::chrono::steady_clock::now();
      a_step();
      longest = std::max<std::chrono::duration<double>>(longest, std::chrono::steady_clock::now() - start);
    };
    std::vector<Ref<WebRequest>> requests;
    measure([&] {
      for (int i = 0; i < 100; ++i) requests.push_back(WebRequest::Get(address));
    });
    // The pause of 1 ms gives the transfers time and stays outside the measured steps.
    while (!std::all_of(requests.begin(), requests.end(), [](const auto& a_request) { return a_request->Done(); })) {
      measure([] { WebRequest::UpdateAll(); });
      ::usleep(1000);
    }
    // Releasing the requests counts as a step too.
    measure([&] { requests.clear(); });
    // Steps of 0.2, 0.9 and 0.4 ms would report 0.9 ms. UseManualTime below is needed for this
    // value to be used.
    a_state.SetIterationTime(longest.count());
  }
}
BENCHMARK(HundredRequestsAtOnce)->UseManualTime()->Iterations(30)->Unit(benchmark::kMicrosecond);

// Target: no measurable cost.
void IdleDelivery(benchmark::State& a_state) {
  for (auto _ : a_state) WebRequest::UpdateAll();
}
BENCHMARK(IdleDelivery);

}  // namespace
}  // namespace qorv
