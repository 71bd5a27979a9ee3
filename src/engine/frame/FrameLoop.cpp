#include "engine/frame/FrameLoop.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <list>
#include <thread>
#include <utility>

#include "engine/frame/MainThread.h"
#include "engine/routines/Routines.h"
#include "engine/scene/SceneTree.h"
#include "engine/scene/Scenes.h"
#include "engine/storage/Preferences.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"

namespace qorv {

namespace {

constexpr float c_longestStep = 1.0f / 3;
constexpr float c_stepAfterPause = 1.0f / 30;
constexpr double c_awakeWhilePaused = 5;  // seconds in which the last requests can be sent
constexpr int c_rateWithoutDisplay = 60;
constexpr int c_longestLeave = 90;  // frames to wait for the game to save

struct Joined {
  int order;
  std::function<void()> function;
};

struct State {
  std::array<std::list<Joined>, FrameLoop::c_parts> parts;  // a list, since functions may join while others run
  std::atomic<bool> quitting = false;                       // read by any thread
  bool paused = false;
  bool resumed = false;
  double pausedAt = 0;
  bool hasFocus = true;  // the last value sent to components
  bool windowHasFocus = true;
  int targetRate = -1;
  std::function<bool()> isSaving;
};

std::atomic<bool> s_quitAsked = false;  // may be set by a signal handler at any time

State& The() {
  static State& state = *new State;
  return state;
}

void RunPart(FrameLoop::Part a_part) {
  for (const Joined& joined : The().parts[static_cast<size_t>(a_part)]) {
    Guarded(nullptr, "a function of the frame loop", joined.function);
  }
}

void SweepAndLayOut() {
  SceneTree::Sweep();
  RunPart(FrameLoop::Part::Layout);
}

}  // namespace

void FrameLoop::Join(Part a_part, std::function<void()> a_function, int a_order) {
  MainThread::Guard();
  std::list<Joined>& functions = The().parts[static_cast<size_t>(a_part)];
  auto place = std::ranges::upper_bound(functions, a_order, {}, &Joined::order);
  functions.insert(place, {a_order, std::move(a_function)});
}

void FrameLoop::Step(float a_seconds) {
  State& state = The();
  Clock::Source().Pass(a_seconds);
  Clock::BeginFrame();  // before Part::Inbox, whose functions belong to the new frame

  RunPart(Part::Inbox);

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

static bool Sleeps() {
  const State& state = The();
  return state.paused && !state.parts[static_cast<size_t>(FrameLoop::Part::Asleep)].empty() &&
         Clock::Real() - state.pausedAt > c_awakeWhilePaused;
}

void FrameLoop::Run(int a_frames) {
  using Time = std::chrono::steady_clock;
  double last = Clock::Real();
  Time::time_point next = Time::now();
  const auto runFrame = [&] {
    const double now = Clock::Real();
    Step(std::min(static_cast<float>(now - last), c_longestStep));
    last = now;
    // Without a target rate, the display limits the frame rate. A late frame does not shorten the following ones.
    const bool hasDisplay = !The().parts[static_cast<size_t>(Part::Asleep)].empty();
    const int rate = The().targetRate > 0 ? The().targetRate : hasDisplay ? 0 : c_rateWithoutDisplay;
    if (rate == 0) return;
    next = std::max(next + Time::duration(std::chrono::seconds(1)) / rate, Time::now());
    std::this_thread::sleep_until(next);
  };
  for (int frame = 0; frame != a_frames && !s_quitAsked; ++frame) {
    while (Sleeps() && !s_quitAsked) RunPart(Part::Asleep);
    runFrame();
  }
  if (s_quitAsked && The().isSaving) {
    SetPaused(true);
    for (int i = 0; i < c_longestLeave && The().isSaving(); ++i) runFrame();
  }
  Finish();
}

void FrameLoop::Quit() {
  s_quitAsked = true;
}
void FrameLoop::WaitWhileSaving(std::function<bool()> a_isSaving) {
  The().isSaving = std::move(a_isSaving);
}
bool FrameLoop::Quitting() {
  return The().quitting;
}

void FrameLoop::Finish() {
  if (The().quitting.exchange(true)) return;
  SceneTree::TellQuit();
  MainThread::RunPosted();
  Routines::Close();
  SceneTree::Sweep();
  SceneTree::EndEverything();
  Preferences::Save();
  RunPart(Part::Closing);
  SceneTree::FreeEnded();
  MainThread::DropPosted();
}

static void TellFocus() {
  State& state = The();
  const bool hasFocus = state.windowHasFocus && !state.paused;
  if (std::exchange(state.hasFocus, hasFocus) != hasFocus) SceneTree::TellFocus(hasFocus);
}

void FrameLoop::SetPaused(bool a_paused) {
  State& state = The();
  if (state.paused == a_paused) return;
  state.paused = a_paused;
  state.resumed = !a_paused;
  state.pausedAt = Clock::Real();
  if (a_paused) TellFocus();
  SceneTree::TellPaused(a_paused);
  if (a_paused) Preferences::Save();
  if (!a_paused) TellFocus();
}
void FrameLoop::SetFocus(bool a_focused) {
  The().windowHasFocus = a_focused;
  TellFocus();
}
bool FrameLoop::Paused() {
  return The().paused;
}

int FrameLoop::TargetRate() {
  return The().targetRate;
}
void FrameLoop::SetTargetRate(int a_framesPerSecond) {
  The().targetRate = a_framesPerSecond;
}

void FrameLoop::DrawDebugPanels() {
  SceneTree::TellDebugPanels();
}

}  // namespace qorv
