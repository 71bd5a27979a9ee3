/*
 * Measures frames, routines, events and changes of the object tree with components that do next to
 * nothing, so that the times show the cost of the engine and not of game code. The benchmarks put
 * their objects under the root of a local Tree, whose destructor removes them before the next
 * benchmark starts. Idle has no frame method and Busy has an empty one, so comparing their frames
 * gives the price of the call alone.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Scenes.h"
#include "foundation/events/Event.h"
#include "foundation/types/Describe.h"

namespace qorv {

class Idle : public Component {
  QORV_TYPE(Idle, Component)
 public:
  void Hear(int a_value) { heard += a_value; }
  int heard = 0;
};
class Busy : public Component {
  QORV_TYPE(Busy, Component)
 public:
  void OnFrame() override {}
};
QORV_DESCRIBE(Idle) {}
QORV_DESCRIBE(Busy) {}

namespace {

// A tree of scene objects that is destroyed at the end of the benchmark.
struct Tree {
  SceneObject* root = SceneObject::New("root");
  ~Tree() {
    DestroyNow(root);
    // Runs a frame after the destruction without letting time pass, still within the benchmark
    // that made the objects.
    FrameLoop::Step(0);
  }
  template <class T>
  T* Fill(int a_count) {
    // Stays null for a count of 0. Callers that use the result must ask for at least one object.
    T* last = nullptr;
    for (int i = 0; i < a_count; ++i) last = SceneObject::New("child", root)->Add<T>();
    return last;
  }
};

// A frame with the given number of components. The result for 0 is the cost of the frame itself.
template <class T>
void Frame(benchmark::State& a_state) {
  Tree tree;
  tree.Fill<T>(static_cast<int>(a_state.range(0)));
  for (auto _ : a_state) FrameLoop::Step(0.03f);
}
BENCHMARK(Frame<Idle>)->Arg(0)->Arg(1000);
BENCHMARK(Frame<Busy>)->Arg(1000);

Routine Ends(int* a_count) {
  // The counter belongs to the caller and must outlive the routine. There is no wait in the body,
  // so the routine ends as soon as it has run.
  ++*a_count;
  co_return;
}
void RunEmptyRoutine(benchmark::State& a_state) {
  Tree tree;
  Idle* host = tree.Fill<Idle>(1);
  int count = 0;
  for (auto _ : a_state) host->Start(Ends(&count));
}
BENCHMARK(RunEmptyRoutine);

Routine Sleeps(float a_seconds) {
  co_await Seconds(a_seconds);
}
void FrameWithWaitingRoutines(benchmark::State& a_state) {
  Tree tree;
  Idle* host = tree.Fill<Idle>(1);
  // The waits last from 1,000,000 to 1,009,999 seconds, and the steps below advance time by 0, so
  // none of them ends during the measurement. A float holds these whole numbers exactly, so all
  // the wait times differ.
  for (int i = 0; i < a_state.range(0); ++i) host->Start(Sleeps(1e6f + static_cast<float>(i)));
  for (auto _ : a_state) FrameLoop::Step(0);
}
BENCHMARK(FrameWithWaitingRoutines)->Arg(0)->Arg(10000);

Routine Turns() {
  // Never returns, so each host keeps its routines for every frame of the measurement.
  for (;;) co_await NextFrame();
}
void FrameWithRunningRoutines(benchmark::State& a_state) {
  Tree tree;
  Idle* host = tree.Fill<Idle>(1);
  for (int i = 0; i < a_state.range(0); ++i) host->Start(Turns());
  for (auto _ : a_state) FrameLoop::Step(0);
}
BENCHMARK(FrameWithRunningRoutines)->Arg(1000);

void RaiseEventToTenListeners(benchmark::State& a_state) {
  Tree tree;
  Event<int> event;
  // Each call of Fill makes a new object, which gives ten separate listeners. The event is
  // declared after the tree and is therefore destroyed before its listeners.
  for (int i = 0; i < 10; ++i) event.Add(tree.Fill<Idle>(1), &Idle::Hear);
  for (auto _ : a_state) event.Raise(1);
}
BENCHMARK(RaiseEventToTenListeners);

void ShowAndHide100Objects(benchmark::State& a_state) {
  Tree tree;
  tree.Fill<Busy>(100);
  for (auto _ : a_state) {
    tree.root->SetActive(false);
    tree.root->SetActive(true);
  }
}
BENCHMARK(ShowAndHide100Objects);

void MoveParentAndReadChild(benchmark::State& a_state) {
  Tree tree;
  Idle* child = tree.Fill<Idle>(static_cast<int>(a_state.range(0)));
  float x = 0;
  for (auto _ : a_state) {
    // The new x in each pass makes the child's position out of date, so a position kept from the
    // last pass cannot answer the read. The child is the last one created.
    tree.root->SetPosition({++x, 0, 0});
    benchmark::DoNotOptimize(child->Owner().Position());
  }
}
BENCHMARK(MoveParentAndReadChild)->Arg(1)->Arg(1000);

void CreateAndDestroy100Objects(benchmark::State& a_state) {
  for (auto _ : a_state) {
    // The tree lives inside the loop, so the time includes its destructor and the frame that this
    // runs.
    Tree tree;
    tree.Fill<Busy>(100);
  }
}
BENCHMARK(CreateAndDestroy100Objects);

void FindObjectAmong10000(benchmark::State& a_state) {
  Tree tree;
  // The object searched for is created halfway, after n0 to n4999.
  for (int i = 0; i < 10000; ++i) SceneObject::New("n" + std::to_string(i), tree.root);
  for (auto _ : a_state) benchmark::DoNotOptimize(Scenes::Find("n5000"));
}
BENCHMARK(FindObjectAmong10000);

}  // namespace
}  // namespace qorv
