#include "engine/frame/FrameLoop.h"

#include <algorithm>
#include <array>
#include <thread>
#include <vector>

#include "engine/frame/Clock.h"
#include "engine/frame/Guarded.h"
#include "engine/frame/MainThread.h"
#include "engine/routines/Routines.h"
#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"

namespace qorv {

namespace {

constexpr float c_longestStep = 1.0f / 3;
constexpr float c_stepAfterPause = 1.0f / 30;

struct Joined {
  int order;
  std::function<void()> function;
};

struct State {
  std::array<std::vector<Joined>, FrameLoop::c_parts> parts;
  bool quitAsked = false;
  bool quitting = false;
  bool paused = false;
  bool resumed = false;
  int targetRate = -1;
};

State& The() {
  static State& state = *new State;
  return state;
}

void RunPart(FrameLoop::Part a_part) {
  const std::vector<Joined>& functions = The().parts[static_cast<size_t>(a_part)];
  for (size_t i = 0; i < functions.size(); ++i) Guarded(nullptr, "a step of the frame", functions[i].function);
}

void SweepAndLayOut() {
  SceneTree::Sweep();
  RunPart(FrameLoop::Part::Layout);
}

}  // namespace

void FrameLoop::Join(Part a_part, std::function<void()> a_function, int a_order) {
  std::vector<Joined>& functions = The().parts[static_cast<size_t>(a_part)];
  auto place = std::ranges::upper_bound(functions, a_order, {}, &Joined::order);
  functions.insert(place, {a_order, std::move(a_function)});
}

void FrameLoop::Step(float a_seconds) {
  State& state = The();
  Clock::Source().Pass(a_seconds);

  RunPart(Part::Inbox);
  MainThread::RunPosted();

  const float step = state.paused ? 0 : state.resumed ? c_stepAfterPause : a_seconds;
  if (!state.paused) state.resumed = false;
  Clock::Advance(step);
  Scenes::Change();

  SceneTree::RunStarted();
  SceneTree::MarkDueForFrame();
  RunPart(Part::Pointers);
  SceneTree::RunFrame();
  Routines::RunDue();
  RunPart(Part::Animators);
  SceneTree::RunStarted();
  SceneTree::RunLateFrame();
  SweepAndLayOut();
  Routines::RunEndOfFrame();
  SweepAndLayOut();
  RunPart(Part::Drawing);
  SceneTree::FreeEnded();
}

void FrameLoop::Run(int a_frames) {
  double last = Clock::Real();
  for (int frame = 0; frame != a_frames && !The().quitAsked; ++frame) {
    const double now = Clock::Real();
    Step(std::min(static_cast<float>(now - last), c_longestStep));
    last = now;
    if (const int rate = The().targetRate; rate > 0) {
      std::this_thread::sleep_for(std::chrono::duration<double>(now + 1.0 / rate - Clock::Real()));
    }
  }
  Finish();
}

void FrameLoop::Quit() { The().quitAsked = true; }
bool FrameLoop::Quitting() { return The().quitting; }

void FrameLoop::Finish() {
  if (std::exchange(The().quitting, true)) return;
  SceneTree::TellQuit();
  Routines::Close();
  SceneTree::Sweep();
  SceneTree::EndEverything();
  Preferences::Save();
  RunPart(Part::Closing);
  SceneTree::FreeEnded();
}

void FrameLoop::SetPaused(bool a_paused) {
  State& state = The();
  if (state.paused == a_paused) return;
  state.paused = a_paused;
  state.resumed = !a_paused;
  SceneTree::TellPaused(a_paused);
  if (a_paused) Preferences::Save();
}
void FrameLoop::SetFocus(bool a_focused) { SceneTree::TellFocus(a_focused); }
bool FrameLoop::Paused() { return The().paused; }

int FrameLoop::TargetRate() { return The().targetRate; }
void FrameLoop::SetTargetRate(int a_framesPerSecond) { The().targetRate = a_framesPerSecond; }

void FrameLoop::DrawDebugPanels() { SceneTree::TellDebugPanels(); }

}  // namespace qorv
