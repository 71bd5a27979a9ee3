#include <benchmark/benchmark.h>

#include "driver/servers/TestGameServer.h"
#include "engine/frame/FrameLoop.h"
#include "net/QVWWW.h"

namespace qorv {
namespace {

// A frame while 100 requests wait for their responses.
void FrameWithPendingRequests(benchmark::State& a_state) {
  TestGameServer server;
  std::atomic<bool> isOver{false};
  Listener slow([&](const Listener::Request&) {
    while (!isOver) ::usleep(1000);
    return Listener::Reply{};
  });
  std::vector<Ref<QVWWW::Request>> requests;
  for (int i = 0; i < 100; ++i) requests.push_back(QVWWW::RequestContents(slow.Address("/")));
  server.Frames([&] { return requests.back()->Status() != QVWWW::Status::InProgress; });
  for (auto _ : a_state) FrameLoop::Step(0.0001f);
  isOver = true;
  requests.clear();
}
BENCHMARK(FrameWithPendingRequests)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
