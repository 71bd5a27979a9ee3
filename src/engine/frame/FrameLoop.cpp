#include "engine/frame/FrameLoop.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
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
// The longest time to wait for the game to save before it quits. On slow devices, the frames take longer.
constexpr int c_maxSavingFrames = 90;
constexpr double c_maxSavingSeconds = 3;

struct Callback {
  int order;
  std::function<void()> function;
};

struct State {
  std::array<std::list<Callback>, FrameLoop::c_phases> phases;  // lists: a function may register others
  std::atomic<bool> quitting = false;                           // read by any thread
  bool paused = false;
  bool resumed = false;
  double pausedAt = 0;
  bool hasFocus = true;  // the last value sent to components
  bool windowHasFocus = true;
  int targetRate = -1;
  std::function<bool()> isSaving;
};

std::atomic<bool> s_quitRequested = false;  // may be set by a signal handler at any time

State& The() {
  static State& state = *new State;
  return state;
}

void RunPhase(FrameLoop::Phase a_phase) {
  for (const Callback& callback : The().phases[static_cast<size_t>(a_phase)]) {
    Guarded(nullptr, "a function of the frame loop", callback.function);
  }
}

void DestroyAndLayOut() {
  SceneTree::DestroyPending();
  RunPhase(FrameLoop::Phase::Layout);
}

}  // namespace

bool FrameLoop::Register(Phase a_phase, std::function<void()> a_function, int a_order) {
  MainThread::AssertCurrent();
  std::list<Callback>& functions = The().phases[static_cast<size_t>(a_phase)];
  auto place = std::ranges::upper_bound(functions, a_order, {}, &Callback::order);
  functions.insert(place, {a_order, std::move(a_function)});
  return true;
}

void FrameLoop::Step(float a_seconds) {
  State& state = The();
  Clock::Source().Pass(a_seconds);
  Clock::BeginFrame();  // before Phase::Inbox, whose functions belong to the new frame

  RunPhase(Phase::Inbox);

  const float step = state.paused ? 0 : state.resumed ? c_stepAfterPause : a_seconds;
  if (!state.paused) state.resumed = false;
  Clock::Advance(step);
  Scenes::Change();

  SceneTree::RunStarted();
  SceneTree::MarkDueForFrame();
  RunPhase(Phase::Pointers);
  SceneTree::RunFrame();
  Routines::RunDue();
  RunPhase(Phase::Animators);
  SceneTree::RunStarted();
  SceneTree::RunLateFrame();
  DestroyAndLayOut();
  Routines::RunEndOfFrame();
  DestroyAndLayOut();
  RunPhase(Phase::Drawing);
  SceneTree::FreeDestroyed();
}

static bool IsSaving() {
  bool isSaving = false;
  Guarded(nullptr, "saving before the end", [&] { isSaving = The().isSaving(); });
  return isSaving;
}

static bool Sleeps() {
  const State& state = The();
  return state.paused && !state.phases[static_cast<size_t>(FrameLoop::Phase::Asleep)].empty() &&
         Clock::Real() - state.pausedAt > c_awakeWhilePaused;
}

void FrameLoop::Run(int a_frames) {
  using Time = std::chrono::steady_clock;
  double last = Clock::Real();
  Time::time_point next = Time::now();
  const auto runFrame = [&] {
    // The thread never wakes up exactly on time. Without equal steps, some frames of a fight would run no tick, and
    // others two. The difference counts towards the next frame.
    double step = Clock::Real() - last;
    const int target = The().targetRate;
    if (target > 0 && std::abs(step * target - 1) < 0.5) step = 1.0 / target;
    last += step;
    Step(std::min(static_cast<float>(step), c_longestStep));
    // Without a target rate, the display limits the frame rate. A late frame does not shorten the following ones.
    const bool hasDisplay = !The().phases[static_cast<size_t>(Phase::Asleep)].empty();
    const int rate = The().targetRate > 0 ? The().targetRate : hasDisplay ? 0 : c_rateWithoutDisplay;
    if (rate == 0) return;
    next = std::max(next + Time::duration(std::chrono::seconds(1)) / rate, Time::now());
    std::this_thread::sleep_until(next);
  };
  for (int frame = 0; frame != a_frames && !s_quitRequested; ++frame) {
    while (Sleeps() && !s_quitRequested) RunPhase(Phase::Asleep);
    runFrame();
  }
  if (s_quitRequested && The().isSaving) {
    SetPaused(true);
    const double end = Clock::Real() + c_maxSavingSeconds;
    for (int i = 0; i < c_maxSavingFrames && Clock::Real() < end && IsSaving(); ++i) runFrame();
  }
  Finish();
}

void FrameLoop::Quit() {
  s_quitRequested = true;
}
void FrameLoop::WaitWhileSaving(std::function<bool()> a_isSaving) {
  The().isSaving = std::move(a_isSaving);
}
bool FrameLoop::Quitting() {
  return The().quitting;
}

void FrameLoop::Finish() {
  if (The().quitting.exchange(true)) return;
  SceneTree::NotifyQuit();
  MainThread::RunPosted();
  Routines::Close();
  SceneTree::DestroyPending();
  SceneTree::DestroyEverything();
  Preferences::Save();
  RunPhase(Phase::Closing);
  SceneTree::FreeDestroyed();
  MainThread::DropPosted();
}

static void UpdateFocus() {
  State& state = The();
  const bool hasFocus = state.windowHasFocus && !state.paused;
  if (std::exchange(state.hasFocus, hasFocus) != hasFocus) SceneTree::NotifyFocus(hasFocus);
}

void FrameLoop::SetPaused(bool a_paused) {
  State& state = The();
  if (state.paused == a_paused) return;
  state.paused = a_paused;
  state.resumed = !a_paused;
  state.pausedAt = Clock::Real();
  if (a_paused) UpdateFocus();
  SceneTree::NotifyPaused(a_paused);
  if (a_paused) Preferences::Save();
  if (!a_paused) UpdateFocus();
}
void FrameLoop::SetFocus(bool a_focused) {
  The().windowHasFocus = a_focused;
  UpdateFocus();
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
  SceneTree::RunDebugPanels();
}

}  // namespace qorv
