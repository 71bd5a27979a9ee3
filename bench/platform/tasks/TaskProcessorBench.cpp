#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "platform/tasks/TaskProcessor.h"

namespace qorv {
namespace {

class EmptyTask final : public BackgroundTask {
  void Process() override {}
  Routine Complete() override { co_return; }
};

// Sends tasks from the main thread to the worker and waits until all are complete.
void RunTasksOnWorker(benchmark::State& a_state) {
  const auto processor = New<TaskProcessor>();
  processor->Start();
  const int64_t count = a_state.range(0);
  for (auto _ : a_state) {
    Ref<BackgroundTask> last;
    for (int64_t i = 0; i < count; ++i) processor->AddTask(last = New<EmptyTask>());
    while (!last->IsComplete()) FrameLoop::Step(0.033f);
  }
  a_state.SetItemsProcessed(a_state.iterations() * count);
  processor->Stop();
}
BENCHMARK(RunTasksOnWorker)->Arg(1)->Arg(1000)->UseRealTime();

}  // namespace
}  // namespace qorv
