// A frame in which the player drags the view over a town with 300 markers that face the camera. The view itself
// allocates nothing: the two allocations counted are names of background routines.
#include <benchmark/benchmark.h>

#include <cmath>

#include "bench/Allocations.h"
#include "client/camera/CameraUpdateManager.h"
#include "client/input/InputManager.h"
#include "client/start/ClientConstants.h"
#include "client/start/QorvSimClient.h"
#include "engine/content/Content.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/view/RayBox.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "tests/simulation/town/TestTown.h"

namespace qorv {
namespace {

struct View {
  TestTown town{36, 36};

  View() {
    Content::SetFolder("content");
    Display::SetSize(1600, 900);
    town.Load();
    const Ref<SceneObject> root = SceneObject::NewTemplate("Client");
    root->Add<QorvSimClient>()->GameInitialized = true;
    root->Enter();
    Current::Game()->CurrentTown = Current::Game()->PlayerTown = town.town;
    SceneObject::Clone(*Content::Load<SceneObject>("Game/GameCamera"));
    SceneObject::Clone(*Content::Load<SceneObject>("Game/Input"));
    SceneObject* ground = SceneObject::New("Ground");
    ground->SetTag(std::string(ClientConstants::TAG_TOWN));
    ground->SetLayer(ClientConstants::LAYERMASK_TOWN);
    ground->SetPosition({0, -1, 0});
    ground->Add<RayBox>()->SetSize({2000, 2, 2000});
    for (int i = 0; i < 300; ++i) SceneObject::New("Marker")->Add<CameraUpdateBehaviour>();
    FrameLoop::Step(1 / 30.0f);
  }
};

void DragView(benchmark::State& a_state) {
  static const View view;
  float turn = 0;
  const auto frame = [&] {
    turn += 0.1f;
    Input::FingerMove(1, {800 + 300 * std::cos(turn), 450 + 300 * std::sin(turn)});
    FrameLoop::Step(1 / 30.0f);
  };
  Input::FingerDown(1, {800, 450});
  for (int i = 0; i < 10; ++i) frame();
  const size_t before = Allocations();
  for (auto _ : a_state) frame();
  a_state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
  Input::FingerUp(1, {800, 450});
  FrameLoop::Step(1 / 30.0f);
}
BENCHMARK(DragView);

}  // namespace
}  // namespace qorv
