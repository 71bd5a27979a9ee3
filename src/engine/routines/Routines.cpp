#include "engine/routines/Routines.h"

#include <algorithm>
#include <deque>
#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/frame/MainThread.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Clock.h"

namespace qorv {

// A started routine. Tasks are reused, so a RoutineHandle compares the number to find out whether it still refers to
// the same routine.
struct RoutineTask {
  uint64_t number = 0;  // increases with every start; 0 if the task is free
  Stepper stepper;
  Component* component = nullptr;
  RoutineTask* newer = nullptr;  // linked list of the routines of the component
  RoutineTask* older = nullptr;
  std::vector<RoutineHandle> awaitedBy;
  bool isStepping = false;
  bool isStopped = false;  // stopped during its own step, to be ended after it
};

namespace {

struct Waiting {
  RoutineTask* task;
  uint64_t number;
  uint64_t frame;  // the frame in which it began to wait
  bool IsCurrent() const { return task->number == number; }
};

struct Timed {
  double due;
  Waiting waiting;
  // Reversed, so that the earliest is on top of the heap.
  bool operator<(const Timed& a_other) const { return due > a_other.due; }
};

// Routines that wait for a point in time, earliest first.
class Timetable {
 public:
  void Add(double a_due, const Waiting& a_waiting) {
    if (m_entries.size() >= m_full) DropStopped();
    m_entries.push_back({a_due, a_waiting});
    std::push_heap(m_entries.begin(), m_entries.end());
  }
  void TakeDue(double a_now, std::vector<Waiting>& a_due) {
    while (!m_entries.empty() && m_entries.front().due <= a_now) {
      a_due.push_back(m_entries.front().waiting);
      std::pop_heap(m_entries.begin(), m_entries.end());
      m_entries.pop_back();
    }
  }

 private:
  // Stopped routines would otherwise remain here until their time is reached.
  void DropStopped() {
    std::erase_if(m_entries, [](const Timed& a) { return !a.waiting.IsCurrent(); });
    std::make_heap(m_entries.begin(), m_entries.end());
    m_full = std::max<size_t>(64, 2 * m_entries.size());
  }

  std::vector<Timed> m_entries;
  size_t m_full = 64;
};

struct State {
  std::deque<RoutineTask> tasks;
  std::vector<RoutineTask*> free;
  uint64_t lastNumber = 0;
  std::vector<Waiting> frames;  // due in the next frame, or waiting for a condition
  std::vector<Waiting> ends;    // due at the end of the frame
  std::vector<Waiting> due;     // reused buffer of RunDue
  Timetable gameTimes;
  Timetable realTimes;
  std::vector<RoutineHandle> woken;
  int holds = 0;  // number of Hold objects, which postpone WakeWaiting
  bool closed = false;
};

State& The() {
  MainThread::AssertCurrent();
  static State& state = *new State;
  return state;
}

void SortByStart(std::vector<Waiting>& a_waiting) {
  auto isEarlier = [](const Waiting& a, const Waiting& b) { return a.number < b.number; };
  if (!std::ranges::is_sorted(a_waiting, isEarlier)) std::ranges::sort(a_waiting, isEarlier);
}

}  // namespace

bool RoutineHandle::Running() const noexcept {
  return m_task && m_task->number == m_number;
}
void RoutineHandle::Stop() {
  if (!Running()) return;
  Routines::Stop(*this);
}

bool Routines::CanStart(const Component& a_component) {
  return !The().closed && !a_component.m_ended && a_component.m_owner && a_component.m_owner->Shown();
}

RoutineHandle Routines::Start(Component& a_component, Routine a_routine) {
  State& state = The();
  if (!a_routine || !CanStart(a_component)) return {};
  if (state.free.empty()) state.free.push_back(&state.tasks.emplace_back());
  RoutineTask& task = *state.free.back();
  state.free.pop_back();
  task.number = ++state.lastNumber;
  task.stepper.Begin(std::move(a_routine), a_component);
  task.component = &a_component;
  task.older = std::exchange(a_component.m_routines, &task);
  if (task.older) task.older->newer = &task;
  const RoutineHandle handle(&task, task.number);
  return Step(task) ? handle : RoutineHandle();
}

// Resumes the routine, unless it waits for a condition that still holds. Returns false if it has ended.
bool Routines::Step(RoutineTask& a_task) {
  a_task.isStepping = true;
  bool isRunning = false;
  Guarded(a_task.component, "a routine", [&] {
    const Wait& wait = a_task.stepper.WaitsFor();
    const bool isWaiting = wait.GetKind() == Wait::Kind::Condition && wait.Condition()->Waits();
    isRunning = isWaiting || a_task.stepper.Step();
  });
  a_task.isStepping = false;
  if (isRunning && !a_task.isStopped) {
    Queue(a_task);
    return true;
  }
  End(a_task);
  WakeWaiting();
  return false;
}

// Removes stopped routines before the list would have to grow.
static void AddWaiting(std::vector<RoutineHandle>& a_list, RoutineHandle a_routine) {
  if (a_list.size() == a_list.capacity()) std::erase_if(a_list, [](RoutineHandle a) { return !a.Running(); });
  a_list.push_back(a_routine);
}

void Routines::Queue(RoutineTask& a_task) {
  State& state = The();
  const Wait& wait = a_task.stepper.WaitsFor();
  const Waiting waiting{&a_task, a_task.number, Clock::Frame()};
  const bool isLater = wait.Duration() > 0;  // false for NaN
  switch (wait.GetKind()) {
    case Wait::Kind::EndOfFrame:
      state.ends.push_back(waiting);
      return;
    case Wait::Kind::Seconds:
      if (!isLater) break;
      state.gameTimes.Add(Clock::Game() + wait.Duration(), waiting);
      return;
    case Wait::Kind::RealSeconds:
      if (!isLater) break;
      state.realTimes.Add(Clock::Real() + wait.Duration(), waiting);
      return;
    case Wait::Kind::Routine:
      if (!wait.Awaited().Running()) break;
      AddWaiting(wait.Awaited().m_task->awaitedBy, {&a_task, a_task.number});
      return;
    default:
      break;
  }
  state.frames.push_back(waiting);
}

// Frees the task first: destroying the local variables may start and stop other routines.
void Routines::End(RoutineTask& a_task) {
  State& state = The();
  Stepper ended;
  if (!a_task.stepper.IsEmpty()) ended = std::move(a_task.stepper);
  (a_task.newer ? a_task.newer->older : a_task.component->m_routines) = a_task.older;
  if (a_task.older) a_task.older->newer = a_task.newer;
  state.woken.insert(state.woken.end(), a_task.awaitedBy.begin(), a_task.awaitedBy.end());
  a_task.awaitedBy.clear();
  a_task.number = 0;
  a_task.newer = a_task.older = nullptr;
  a_task.isStopped = false;
  state.free.push_back(&a_task);
}

void Routines::Stop(RoutineHandle a_handle) {
  if (a_handle.m_task->isStepping) {
    a_handle.m_task->isStopped = true;
  } else {
    End(*a_handle.m_task);
    WakeWaiting();
  }
}

void Routines::StopAll(Component& a_component) {
  EndAll(a_component);
  WakeWaiting();
}

void Routines::EndAll(Component& a_component) {
  if (!a_component.m_routines) return;
  std::vector<RoutineHandle> routines;
  for (RoutineTask* task = a_component.m_routines; task; task = task->older) routines.push_back({task, task->number});
  const Hold hold;
  for (RoutineHandle handle : routines) handle.Stop();
}

Routines::Hold::Hold() {
  ++The().holds;
}
Routines::Hold::~Hold() {
  --The().holds;
}

// Resumes the routines that wait for ended ones. Does nothing when the program quits, because those routines were
// stopped before their work was done.
void Routines::WakeWaiting() {
  State& state = The();
  while (!state.woken.empty() && state.holds == 0 && !FrameLoop::Quitting()) {
    std::vector<RoutineHandle> woken = std::exchange(state.woken, {});
    std::ranges::sort(woken, {}, &RoutineHandle::m_number);
    for (RoutineHandle handle : woken) {
      if (handle.Running()) Step(*handle.m_task);
    }
  }
}

void Routines::RunDue() {
  State& state = The();
  const uint64_t frame = Clock::Frame();
  auto firstNew = std::ranges::find_if(state.frames, [&](const Waiting& a) { return a.frame >= frame; });
  std::vector<Waiting> due = std::exchange(state.due, {});  // reuses the memory in each frame
  due.assign(state.frames.begin(), firstNew);
  state.frames.erase(state.frames.begin(), firstNew);
  state.gameTimes.TakeDue(Clock::Game(), due);
  state.realTimes.TakeDue(Clock::Real(), due);
  SortByStart(due);
  for (const Waiting& waiting : due) {
    if (!waiting.IsCurrent()) continue;
    if (waiting.frame == frame) {
      state.frames.push_back(waiting);  // a short wait that began in the inbox step of this frame
    } else {
      Step(*waiting.task);
    }
  }
  state.due = std::move(due);
}

void Routines::RunEndOfFrame() {
  std::vector<Waiting> due = std::exchange(The().ends, {});
  SortByStart(due);
  for (const Waiting& waiting : due) {
    if (waiting.IsCurrent()) Step(*waiting.task);
  }
}

void Routines::Close() {
  The().closed = true;
}

}  // namespace qorv
