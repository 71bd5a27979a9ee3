// Installs and removes the sinks of the log, and formats stack traces.
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/logging/Log.h"

namespace qorv {

struct StackFrame {
  std::string nameSpace;
  std::string declaringClass;  // frames without one are skipped
  std::string method;
  std::vector<std::string> parameterTypes;
  std::string file;
  int line = 0;
};

class Logger {
 public:
  // Activates the sink. Returns false for null, and if OnActivate failed; the sink is active in that case, too.
  static bool InstallReactor(const Ref<log::Reactor>& a_reactor);
  // Deactivates the sink and removes it from the registry. Returns false if there is no sink of that name.
  static bool UninstallReactor(std::string_view a_name);
  static void UninstallAllReactors() { log::Reactor::UninstallAll(); }
  static Ref<log::Reactor> FindReactor(std::string_view a_name) { return log::Reactor::Find(a_name); }
  static void AddFilterAll(std::string_view a_subsystem, LogLevel a_triggerLevel) {
    log::Reactor::AddFilterAll(a_subsystem, a_triggerLevel);
  }
  static void RemoveFilterAll(std::string_view a_subsystem) { log::Reactor::RemoveFilterAll(a_subsystem); }

  static std::string GetStackTrace(std::span<const StackFrame> a_stackTrace, bool a_oneLine, bool a_verbose);
  static void AppendStackTrace(std::string& a_text, std::span<const StackFrame> a_stackTrace, bool a_oneLine,
                               bool a_verbose);
  // Folders::Data() with backslashes. Stack traces omit this prefix.
  static const std::string& ProjectFolder();
};

}  // namespace qorv
