// Collects the log of the program while a test runs.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/logging/Logger.h"

namespace qorv {

class LogLines {
 public:
  explicit LogLines(LogLevel a_level = LogLevel::Warning) : m_sink(New<Sink>(a_level)) {
    Logger::InstallReactor(m_sink);
  }
  ~LogLines() { m_sink->Uninstall(); }
  LogLines(const LogLines&) = delete;
  LogLines& operator=(const LogLines&) = delete;

  // Returns the number of lines that contain the text.
  size_t Count(std::string_view a_text) const {
    return static_cast<size_t>(std::ranges::count_if(
        m_sink->lines, [&](const std::string& a_line) { return a_line.find(a_text) != a_line.npos; }));
  }
  // Returns all lines, each with its level and channel and ended by "\n".
  std::string Text() const {
    std::string text;
    for (const std::string& line : m_sink->lines) text += line + "\n";
    return text;
  }

 private:
  struct Sink final : log::Reactor {
    explicit Sink(LogLevel a_level) : Reactor("LogLines", a_level) {}
    std::vector<std::string> lines;

   protected:
    void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) override {
      lines.push_back(a_record.GetString());
    }
    bool OnActivate() override { return true; }
    bool OnDeactivate() override { return true; }
    bool IsSupported() const override { return true; }
  };
  Ref<Sink> m_sink;
};

}  // namespace qorv
