// Runs routines for code that is not a component. Routines have a name, by which they can be counted, stopped and
// cancelled. Web requests use it to find out which routine created them. Also raises events for frames, pause and
// resume.
//
// A routine does not keep the object alive whose member function it is. If the object could be deleted earlier, pass a
// reference to the routine:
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
  static Event<bool> OnPause;  // true: paused, false: resumed
  static Event<> OnUpdate;

  // Runs the first step immediately. Returns an empty handle if the routine has ended by then, or if the program is
  // shutting down.
  static RoutineHandle Run(Routine a_coroutine, std::string a_name = "");
  // The routines of that name run one more step and then end.
  static void Stop(const std::string& a_name);
  // The routines of that name end without running another step.
  static void Cancel(const std::string& a_name);
  // Returns the number of routines of that name, except those that were stopped or cancelled.
  static int32_t TrackedCount(const std::string& a_name);
  // Returns the names of the routines that are being executed, the innermost last, or null if there are none. The list
  // changes during execution, so copy it.
  static const std::vector<std::string>* GetExecutingRunnables();

  // Raises OnUpdate and runs one step of every routine, in addition to the normal steps of the frame.
  void PulseRunnables();

  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnFrame() override { OnUpdate.Raise(); }
  void OnPaused(bool a_paused) override { OnPause.Raise(a_paused); }

 private:
  class RunnableRoutine;
  friend class RunnableRoutine;

  static Routine Drive(Ref<RunnableRoutine> a_routine);
  static void Mark(const std::string& a_name, bool RunnableRoutine::* a_mark);
  void StopRunnableRoutine(const RunnableRoutine* a_routine);

  std::map<std::string, std::vector<Ref<RunnableRoutine>>> m_coroutineMapping;
  std::vector<std::string> m_executingNames;
};

}  // namespace qorv
