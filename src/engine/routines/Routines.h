// Keeps the started routines and lets them go on when they are due. Used by components and the frame loop; others
// start and stop routines through Component and RoutineHandle.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class Routines {
 public:
  static bool MayStart(const Component& a_component);
  static RoutineHandle Start(Component& a_component, Routine a_routine);
  static void StopAll(Component& a_component);
  // The same without letting those go on yet that wait for one of them; WakeWaiting does that.
  static void EndAll(Component& a_component);
  static void WakeWaiting();
  // While it lives, nobody goes on who waits for a routine that ended. Call WakeWaiting afterwards.
  struct Hold {
    Hold();
    ~Hold();
    Hold(const Hold&) = delete;
    Hold& operator=(const Hold&) = delete;
  };

  static void RunDue();
  static void RunEndOfFrame();
  // From here on nothing starts any more.
  static void Close();

 private:
  friend class RoutineHandle;
  static void End(RoutineTask& a_task);
  static bool Step(RoutineTask& a_task);
  static void Stop(RoutineHandle a_handle);
  static void Queue(RoutineTask& a_task);
};

}  // namespace qorv
