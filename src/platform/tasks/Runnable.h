// Runs routines of code that is no component of its own, under a name by which they can be counted, stopped and
// cancelled; web requests learn from it which named routine made them. Also passes on each frame, pause and resume.
//
// A routine does not keep the object whose member it is. Where that may go earlier, the routine takes it along:
//
//   static Routine ExecuteCR(Ref<Transaction> a_self);
//   Runnable::Run(ExecuteCR(this), "StoreTransaction");
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class LogSubSystem;

class Runnable final : public MonoSingleton<Runnable> {
  QORV_TYPE(Runnable, MonoSingleton<Runnable>)
 public:
  static constexpr int c_frameOrder = -100;

  static LogSubSystem& SubSys;
  static Event<bool> OnPause;  // paused?
  static Event<> OnUpdate;

  // Runs the first step inside the call. Empty when the routine ended there, and once the program shuts down.
  static RoutineHandle Run(Routine a_coroutine, std::string a_name = "");
  // The routines of that name take one more step, then end.
  static void Stop(const std::string& a_name);
  // They take no further step.
  static void Cancel(const std::string& a_name);
  // How many run under the name, without those that were stopped or cancelled.
  static int32_t TrackedCount(const std::string& a_name);
  // The names of the routines whose step runs at this moment, the innermost last: the live list, to be copied. None
  // when there are none.
  static const std::vector<std::string>* GetExecutingRunnables();

  // Raises OnUpdate and steps every routine once, beside what the frame does.
  void PulseRunnables();

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override { OnUpdate.Raise(); }
  void OnPaused(bool a_paused) override { OnPause.Raise(a_paused); }

 private:
  class RunnableRoutine;
  friend class RunnableRoutine;

  static Routine Drive(Ref<RunnableRoutine> a_routine);
  static void Mark(const std::string& a_name, bool RunnableRoutine::*a_mark);
  void StopRunnableRoutine(const RunnableRoutine* a_routine);

  std::map<std::string, std::vector<Ref<RunnableRoutine>>> m_coroutineMapping;
  std::vector<std::string> m_executingNames;
};

}  // namespace qorv
