// Objects that append themselves to a log line, and CheckpointLogger, which does nothing in this client.
#pragma once

#include <string>
#include <string_view>
#include <tuple>

#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"

namespace qorv {

// SubSys.Status() + LogFormat("{0} of {1:x}", name, id): formatted only if a sink accepts the line.
template <class... Arguments>
class LogFormat final : public log::ILogExtension {
 public:
  explicit LogFormat(std::string_view a_format, const Arguments&... a_arguments)
      : Format(a_format), Args(a_arguments...) {}
  void AppendTo(std::string& a_text) const override {
    a_text += std::apply([this](const Arguments&... arguments) { return Fill(Format, arguments...); }, Args);
  }

  const std::string_view Format;
  const std::tuple<const Arguments&...> Args;
};

// A placeholder for a stack trace. Adds nothing to the line.
struct CallStack final : log::ILogExtension {
  explicit CallStack(bool a_oneLine = false, bool a_verbose = false) : OneLine(a_oneLine), Verbose(a_verbose) {}
  void AppendTo(std::string&) const override {}

  bool OneLine;
  bool Verbose;
};

class CheckpointLogger {
 public:
  template <class... Arguments>
  explicit CheckpointLogger(Arguments&&...) {}
  template <class Log>
  void Checkpoint(std::string_view /*a_message*/, const Log&) {}
  void Dispose() {}
};

}  // namespace qorv
