// Put on a scene object to narrow the device's log to a level or to some channels, or to switch it off. What it sets
// stays when the scene goes.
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
  std::string m_debugFilter;  // channel names separated by ",", ";", "|" or blanks; empty: all channels
  bool m_uninstallEditorDebugReactor = false;
};

}  // namespace qorv
