// Runs the routines of log sinks under the name of the sink.
#include "foundation/logging/Log.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

RoutineHandle log::Reactor::StartCoroutine(Routine a_routine) const {
  if (!Runnable::HasInstance()) return {};
  m_stopRoutines = [](const std::string& a_name) { Runnable::Stop(a_name); };
  return Runnable::Run(std::move(a_routine), m_name);
}

}  // namespace qorv
