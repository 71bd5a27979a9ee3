// A copy of a finished log line with its time, for sinks that send or show lines later.
#pragma once

#include <string>

#include "foundation/logging/Log.h"
#include "foundation/time/DateTime.h"

namespace qorv {

class LogRecord {
 public:
  LogRecord(std::string a_subsystem, LogLevel a_level, std::string a_message);

  DateTime TimeStamp() const { return m_timeStamp; }  // in UTC
  LogLevel Severity() const { return m_level; }
  const std::string& Message() const { return m_message; }
  const std::string& Subsystem() const { return m_subsystem; }

  const char* LogLevelToString() const;
  std::string TimeStampToString(bool a_utc) const;
  std::string ToString() const;

 private:
  DateTime m_timeStamp;
  LogLevel m_level;
  std::string m_message;
  std::string m_subsystem;
};

}  // namespace qorv
