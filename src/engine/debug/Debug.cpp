/*
 * Passes lines on to DebugLines and takes its answers from Device, so values overridden there
 * apply here too.
 */
#include "engine/debug/Debug.h"

#include <csignal>

#include "engine/debug/DebugLines.h"
#include "engine/device/Device.h"
#include "foundation/logging/Log.h"

namespace qorv {

LogSubSystem& Debug::sm_subsys = LogSubSystem::Create(DEBUG_SUBSYS, LogLevel::All);

bool Debug::isDebugBuild() {
  return Device::Facts().debugBuild;
}

void Debug::DebugBreak() {
  // Without a debugger, SIGTRAP would by default end the program.
  if (Device::DebuggerAttached()) std::raise(SIGTRAP);
}

void Debug::DrawLine(Vector3 a_start, Vector3 a_end, Color a_color, float a_duration, bool /*a_depthTest*/) {
  DebugLines::Line(a_start, a_end, a_color, a_duration);
}

}  // namespace qorv
