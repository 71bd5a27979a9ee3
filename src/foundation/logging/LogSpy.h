// Interfaces to a console spy and a remote logging tool. Neither exists for this client, so the functions that log do
// nothing.
#pragma once

#include <functional>
#include <limits>
#include <string>
#include <string_view>

namespace qorv {

enum class LogType;

class LogSpy {
 public:
  using HandleLogHandler = std::function<void(const std::string& a_log, const std::string& a_trace, LogType a_type)>;

  template <class... Arguments>
  static void Write(Arguments&&...) {}
  template <class... Arguments>
  static void Log(Arguments&&...) {}
  template <class... Arguments>
  static void LogWarning(Arguments&&...) {}
  template <class... Arguments>
  static void LogError(Arguments&&...) {}
  template <class... Arguments>
  static void LogException(Arguments&&...) {}
  static void HandleLog(const std::string& /*logString*/, const std::string& /*trace*/, LogType /*type*/) {}
  static void WriteStack(const std::string& /*text*/, LogType /*type*/) {}
  template <class... Arguments>
  static void HcWriteLine(Arguments&&...) {}

  // Records the time of the last listing of timers. Does nothing if that was less than a_sinceLast seconds ago.
  static void WritePerfTimerEntries(float a_sinceLast);

  // Returns each line as "--> line", followed by a null character.
  static std::string FormatStack(std::string_view a_stack);

 private:
  static inline double sm_lastEntryListingTime = std::numeric_limits<double>::quiet_NaN();
};

class RemoteToolLog {
 public:
  template <class... Arguments>
  static void Write(Arguments&&...) {}
  template <class... Arguments>
  static void WriteIfBuild(Arguments&&...) {}
  template <class... Arguments>
  static void WriteIfEditor(Arguments&&...) {}
  static bool ApproveOncePerDay(std::string_view /*a_key*/) { return false; }
};

}  // namespace qorv
