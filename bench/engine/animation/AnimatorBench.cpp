/*
 * Times Animator::RunAll alone, without the rest of a frame. Both benchmarks read a graph from
 * text, give it to all animators below one parent and run one full frame before the timed loop, so
 * that the first frame is not measured. Afterwards they destroy the parent and step the loop once
 * more.
 */
#include <benchmark/benchmark.h>

#include "engine/animation/Animator.h"
#include "engine/frame/FrameLoop.h"

namespace qorv {
namespace {

// A frame of animators that stay in one state and test the conditions of several transitions.
void WaitingAnimators(benchmark::State& a_state) {
  // Nothing here sets bMoving or Attack, so the conditions have the same outcome in every frame.
  const Ref<AnimatorGraph> graph = AnimatorGraph::FromText(
      R"({"states": [{"name": "Idle", "clip": {"length": 1}, "loop": true}, {"name": "Run"}, {"name": "Hit"}],
          "transitions": [{"to": "Run", "when": "bMoving"}, {"to": "Idle", "when": "!bMoving"}, {"to": "Hit", "when": "Attack"}]})");
  SceneObject* parent = SceneObject::New("Units");
  for (int i = 0; i < a_state.range(0); ++i) SceneObject::New("Unit", parent)->Add<Animator>()->SetGraph(graph);
  FrameLoop::Step(0.01f);
  for (auto _ : a_state) Animator::RunAll();
  DestroyNow(parent);
  FrameLoop::Step(0);
}
BENCHMARK(WaitingAnimators)->Arg(1000)->Unit(benchmark::kMicrosecond);

// A frame of animators whose clip animates 20 values.
void MovingAnimators(benchmark::State& a_state) {
  std::string curves;
  for (const char* node : {"#", "#A", "#B", "#C", "#D"}) {
    for (const char* field : {"at.x", "at.y", "turn.z", "scale.x"}) {
      // Five nodes with four fields each give the 20 curves. The comma goes before every entry but
      // the first, since JSON allows none at the end. The second entry begins with "#.at.y".
      curves += std::string(curves.empty() ? "" : ",") + "\"" + node + "." + field + "\": [[0, 1], [0.5, 2], [1, 1]]";
    }
  }
  const Ref<AnimatorGraph> graph =
      AnimatorGraph::FromText(R"({"states": [{"name": "Idle", "loop": true, "clip": {"curves": {)" + curves + "}}}]}");
  SceneObject* parent = SceneObject::New("Units");
  for (int i = 0; i < a_state.range(0); ++i) {
    SceneObject* unit = SceneObject::New("Unit", parent);
    // These names must match the ones after the # in the curves. The children exist before the
    // animator gets its graph.
    for (const char* node : {"A", "B", "C", "D"}) SceneObject::New(node, unit);
    unit->Add<Animator>()->SetGraph(graph);
  }
  FrameLoop::Step(0.01f);
  for (auto _ : a_state) Animator::RunAll();
  DestroyNow(parent);
  FrameLoop::Step(0);
}
BENCHMARK(MovingAnimators)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace qorv
