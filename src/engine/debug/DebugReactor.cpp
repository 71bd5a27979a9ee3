/*
 * Installs a log reactor during static initialization. On activation it fetches the logger class
 * through NativeBridge, and Write then passes it the text of each record.
 */
#include "engine/debug/DebugReactor.h"

namespace qorv {

static const bool s_isInstalled =
    log::InstallDebugReactor([]() -> Ref<log::Reactor> { return New<DebugReactor>(LogLevel::All); });

// Critical and Abort share one method. A level without a case is written as debug output.
const char* DebugReactor::MethodFor(LogLevel a_level) {
  switch (a_level) {
    case LogLevel::Trace:
      return "LogVerbose";
    case LogLevel::Status:
      return "LogInfo";
    case LogLevel::Warning:
      return "LogWarning";
    case LogLevel::Error:
      return "LogError";
    case LogLevel::Critical:
    case LogLevel::Abort:
      return "LogCritical";
    default:
      return "LogDebug";
  }
}

bool DebugReactor::OnActivate() {
  // Write calls this object, so it must be set first.
  m_androidLogger = NativeBridge::Class("com.Felderwyn.player.AndroidLogger");
  return true;
}

void DebugReactor::Write(const log::LevelSetting& a_level, const LogSubSystem&, const log::Record& a_record) {
  static const std::string tag = "Qorv";
  m_androidLogger.Call(MethodFor(a_level.Level), tag, a_record.GetString());
}

}  // namespace qorv
