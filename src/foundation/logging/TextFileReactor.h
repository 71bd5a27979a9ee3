// A sink for log files. It is not supported on this device, so it receives no lines, and HardCopyLog writes nothing.
#pragma once

#include "foundation/logging/Log.h"
#include "foundation/math/Vectors.h"

namespace qorv {

enum class LogType { Error, Assert, Warning, Log, Exception };

class HardCopyLog {
 public:
  explicit HardCopyLog(const std::string& /*a_filename*/) {}

  template <class... Arguments>
  void WriteLine(Arguments&&...) {}
  void Close() {}

  static Color GetColor(LogType a_type);
  static Color GetColor(LogLevel a_level);
};

class TextFileReactor final : public log::Reactor {
 public:
  static constexpr const char* SUBSYS = "TextFile";
  static constexpr const char* DEFAULT_HC_LOG = "Client.log";

  explicit TextFileReactor(LogLevel a_level) : TextFileReactor(DEFAULT_HC_LOG, a_level) {}
  TextFileReactor(const std::string& a_filename, LogLevel a_level) : Reactor(SUBSYS, a_level), m_file(a_filename) {}

 protected:
  void Write(const log::LevelSetting& a_level, const LogSubSystem&, const log::Record& a_record) override {
    m_file.WriteLine(a_level.Level, a_record.GetString());
  }
  bool OnActivate() override { return true; }
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return false; }

 private:
  HardCopyLog m_file;
};

}  // namespace qorv
