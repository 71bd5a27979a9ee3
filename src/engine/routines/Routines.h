// Schedules the started routines. Used only within the engine. Other code starts and stops routines with Component and
// RoutineHandle.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class Routines {
 public:
  static bool CanStart(const Component& a_component);
  static RoutineHandle Start(Component& a_component, Routine a_routine);
  static void StopAll(Component& a_component);
  // Stops the routines like StopAll, but does not resume the routines that wait for them until WakeWaiting is called.
  static void EndAll(Component& a_component);
  static void WakeWaiting();
  // While a Hold exists, routines that wait for an ended routine are not resumed. Call WakeWaiting afterwards.
  struct Hold {
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
  };

  static void RunDue();
  static void RunEndOfFrame();
  // After this call, no more routines can be started.
  static void Close();

 private:
  friend class RoutineHandle;
  static void End(RoutineTask& a_task);
  static bool Step(RoutineTask& a_task);
  static void Stop(RoutineHandle a_handle);
  static void Queue(RoutineTask& a_task);
};

}  // namespace qorv
