#include "foundation/logging/LogRecord.h"

#include <fmt/format.h>

#include "foundation/time/Clock.h"

namespace qorv {

LogRecord::LogRecord(std::string a_subsystem, LogLevel a_level, std::string a_message)
    : m_timeStamp(Clock::Utc()),
      m_level(a_level),
      m_message(std::move(a_message)),
      m_subsystem(std::move(a_subsystem)) {}

const char* LogRecord::LogLevelToString() const {
  switch (m_level) {
    case LogLevel::Trace:
      return "TRAC";
    case LogLevel::DebugHigh:
      return "DBGH";
    case LogLevel::DebugMed:
      return "DBGM";
    case LogLevel::DebugLow:
      return "DBGL";
    case LogLevel::Status:
      return "STAT";
    case LogLevel::Warning:
      return "WARN";
    case LogLevel::Error:
      return "ERRO";
    case LogLevel::Critical:
      return "CRIT";
    case LogLevel::Abort:
      return "ABOR";
    default:
      return "????";
  }
}

std::string LogRecord::TimeStampToString(bool a_utc) const {
  return (a_utc ? m_timeStamp : m_timeStamp.ToLocal()).ToText("MM/dd/yy HH:mm:ss");
}

std::string LogRecord::ToString() const {
  return fmt::format("{:<18}[{}] {:<15.15} {}", TimeStampToString(false), LogLevelToString(), m_subsystem, m_message);
}

}  // namespace qorv
