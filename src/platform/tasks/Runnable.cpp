#include "platform/tasks/Runnable.h"

#include <algorithm>

#include "foundation/Busy.h"
#include "foundation/logging/Log.h"

namespace qorv {

QORV_DESCRIBE(Runnable) {
  type.Namespace("Platform.Utility");
}

LogSubSystem& Runnable::SubSys = LogSubSystem::Create("Runnable", LogLevel::All, LogLevel::Status);
Event<bool> Runnable::OnPause;
Event<> Runnable::OnUpdate;

// A routine that was started by Run.
class Runnable::RunnableRoutine final : public Object {
 public:
  RunnableRoutine(Routine a_routine, std::string a_name) : Name(std::move(a_name)), m_stepper(std::move(a_routine)) {}

  // Returns false if the routine ends.
  bool Step() {
    if (Cancel) return false;
    Runnable* runnable = Instance();
    struct Executing {
      std::vector<std::string>* names;
      ~Executing() {
        if (names) names->pop_back();
      }
    } executing{runnable && !Name.empty() ? &runnable->m_executingNames : nullptr};
    if (executing.names) executing.names->push_back(Name);
    const Busy stepping(m_isStepping);
    return m_stepper.Step() && !Stop;
  }
  auto Wait() const { return m_stepper.Wait(); }
  bool IsStepping() const { return m_isStepping; }

  bool Cancel = false;
  bool Stop = false;
  const std::string Name;
  RoutineHandle Coroutine;

 private:
  Stepper m_stepper;
  bool m_isStepping = false;
};

Routine Runnable::Drive(Ref<RunnableRoutine> a_routine) {
  // Removes the routine from the list however it ends, including by an exception or at program end.
  struct Record {
    const RunnableRoutine* routine;
    ~Record() {
      if (HasInstance()) Instance()->StopRunnableRoutine(routine);
    }
  } record{a_routine.Get()};
  while (a_routine->Step()) co_await a_routine->Wait();
}

RoutineHandle Runnable::Run(Routine a_coroutine, std::string a_name) {
  if (ShuttingDown()) return {};
  Runnable* runnable = Instance();
  if (!runnable) return {};
  Ref<RunnableRoutine> routine = New<RunnableRoutine>(std::move(a_coroutine), std::move(a_name));
  routine->Coroutine = runnable->Start(Drive(routine));
  if (routine->Coroutine) runnable->m_coroutineMapping[routine->Name].push_back(routine);
  return routine->Coroutine;
}

void Runnable::StopRunnableRoutine(const RunnableRoutine* a_routine) {
  auto list = m_coroutineMapping.find(a_routine->Name);
  if (list == m_coroutineMapping.end()) return;
  std::erase_if(list->second, [&](const Ref<RunnableRoutine>& known) { return known.Get() == a_routine; });
}

void Runnable::Mark(const std::string& a_name, bool RunnableRoutine::* a_mark) {
  if (!HasInstance()) return;
  auto list = Instance()->m_coroutineMapping.find(a_name);
  if (list == Instance()->m_coroutineMapping.end()) return;
  for (const Ref<RunnableRoutine>& routine : list->second) routine.Get()->*a_mark = true;
}

void Runnable::Stop(const std::string& a_name) {
  Mark(a_name, &RunnableRoutine::Stop);
}
void Runnable::Cancel(const std::string& a_name) {
  Mark(a_name, &RunnableRoutine::Cancel);
}

int32_t Runnable::TrackedCount(const std::string& a_name) {
  if (!HasInstance()) return 0;
  auto list = Instance()->m_coroutineMapping.find(a_name);
  if (list == Instance()->m_coroutineMapping.end()) return 0;
  return static_cast<int32_t>(std::ranges::count_if(
      list->second, [](const Ref<RunnableRoutine>& routine) { return !routine->Stop && !routine->Cancel; }));
}

const std::vector<std::string>* Runnable::GetExecutingRunnables() {
  return HasInstance() && !Instance()->m_executingNames.empty() ? &Instance()->m_executingNames : nullptr;
}

void Runnable::PulseRunnables() {
  OnUpdate.Raise();
  std::vector<Ref<RunnableRoutine>> snapshot;
  for (const auto& [name, routines] : m_coroutineMapping) {
    snapshot.insert(snapshot.end(), routines.begin(), routines.end());
  }
  for (const Ref<RunnableRoutine>& routine : snapshot) {
    if (!routine->IsStepping() && routine->Coroutine.Running() && !routine->Step()) routine->Coroutine.Stop();
  }
}

}  // namespace qorv
