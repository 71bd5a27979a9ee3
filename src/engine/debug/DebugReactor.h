// Writes all log lines to the device's system log.
#pragma once

#include "engine/device/NativeBridge.h"
#include "foundation/logging/Log.h"

namespace qorv {

class DebugReactor final : public log::Reactor {
 public:
  static constexpr const char* SUBSYS = "LogDebug";

  explicit DebugReactor(LogLevel a_level) : Reactor(SUBSYS, a_level) {}

  // The name of the system log's method for the level.
  static const char* MethodFor(LogLevel a_level);

 protected:
  void Write(const log::LevelSetting& a_level, const LogSubSystem& a_subsys, const log::Record& a_record) override;
  bool OnActivate() override;
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return true; }

 private:
  NativeObject m_androidLogger;
};

}  // namespace qorv
