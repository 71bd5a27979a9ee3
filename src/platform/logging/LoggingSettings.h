// A component that limits the device's log to a level or to some channels, or switches it off. The changes remain when
// the scene is unloaded.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/logging/Log.h"

namespace qorv {

class LoggingSettings final : public Component {
  QORV_TYPE(LoggingSettings, Component)
 public:
  void OnCreated() override;
  void OnStarted() override;

 private:
  LogLevel m_debugLogLevel = LogLevel::Status;
  std::string m_debugFilter;  // channel names separated by ",", ";", "|" or spaces; empty: all channels
  bool m_uninstallEditorDebugReactor = false;
};

}  // namespace qorv
