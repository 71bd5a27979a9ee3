#include "foundation/logging/DebugReactor.h"

#include <cstdio>

namespace qorv {

const char* DebugReactor::MethodFor(LogLevel a_level) {
  switch (a_level) {
    case LogLevel::Trace: return "LogVerbose";
    case LogLevel::Status: return "LogInfo";
    case LogLevel::Warning: return "LogWarning";
    case LogLevel::Error: return "LogError";
    case LogLevel::Critical:
    case LogLevel::Abort: return "LogCritical";
    default: return "LogDebug";
  }
}

void DebugReactor::Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) {
  std::fprintf(stderr, "%s\n", a_record.GetBuffer());
}

}  // namespace qorv
