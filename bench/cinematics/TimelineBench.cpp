// Measures many timelines at once, as when every actor of a crowd plays its own animations.
#include <benchmark/benchmark.h>

#include "assets/AssetFactory.h"
#include "assets/AssetManifest.h"
#include "cinematics/timelines/ActionTimelineBehavior.h"
#include "engine/content/Content.h"
#include "engine/content/ContentReader.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "foundation/json/Json.h"

namespace qorv {

// Frames in which the given number of timelines wait for the next key frame of an action.
static void RunTimelines(benchmark::State& a_state) {
  constexpr int32_t c_set = 9700;
  const auto set = New<ActionTimelineSet>();
  ContentReader().ReadFields(
      Json::Parse(R"({"m_actionList": [{"m_sName": "A", "m_keyFrames": [{"m_fTime": 0}, {"m_fTime": 1000000}]}]})"),
      *set);
  Content::Add("Bench/Timelines", c_set, set);
  AssetFactory::Get().VerifyLoaded();
  AssetFactory::Get().Assets->Add(c_set, AssetPath("Bench/Timelines"));
  std::vector<Ref<SceneObject>> actors;
  for (int64_t i = 0; i < a_state.range(0); ++i) {
    actors.emplace_back(SceneObject::New("Actor"));
    auto* timelines = actors.back()->Add<ActionTimelineBehavior>();
    timelines->ResetDefaultSet(c_set);
    timelines->StartAction({.m_actionName = "A"});
  }
  FrameLoop::Step(1.0f / 30);
  for (auto _ : a_state) ActionTimelineBehavior::Scheduler->OnFrame();
  for (const Ref<SceneObject>& actor : actors) DestroyNow(actor);
}
BENCHMARK(RunTimelines)->Arg(40)->Arg(400)->Unit(benchmark::kMicrosecond);

}  // namespace qorv
