// Keeps what the program logs, for tests that ask for it.
#pragma once

#include <string>

#include "foundation/logging/Log.h"
#include "foundation/logging/LogRecord.h"
#include "foundation/logging/Logger.h"

namespace qorv {

class LoggedLines {
 public:
  explicit LoggedLines(LogLevel a_level = LogLevel::Warning) : m_sink(New<Sink>(a_level)) {
    Logger::InstallReactor(m_sink);
  }
  ~LoggedLines() { m_sink->Uninstall(); }

  // One after the other, each with its level and channel and ended by "\n".
  const std::string& Text() const { return m_sink->text; }

 private:
  struct Sink final : log::Reactor {
    explicit Sink(LogLevel a_level) : Reactor("LoggedLines", a_level) {}
    std::string text;

   protected:
    void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) override {
      text += a_record.GetString() + "\n";
    }
    bool OnActivate() override { return true; }
    bool OnDeactivate() override { return true; }
    bool IsSupported() const override { return true; }
  };
  Ref<Sink> m_sink;
};

}  // namespace qorv
