/*
 * Applies a scene's log settings to the debug reactor, if there is one: OnCreated() sets its level
 * or channel filters, and OnStarted() can then deactivate it.
 */
#include "platform/logging/LoggingSettings.h"

#include "engine/debug/DebugReactor.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(LoggingSettings) {
  type.Namespace("Utilities");
  QORV_FIELDS(m_debugLogLevel, m_debugFilter, m_uninstallEditorDebugReactor);
}

void LoggingSettings::OnCreated() {
  Ref<log::Reactor> reactor = log::Reactor::Find(DebugReactor::SUBSYS);
  if (!reactor) return;
  if (m_debugFilter.empty()) {
    reactor->SetDefaultTriggerLevel(m_debugLogLevel);
  } else {
    // The default is closed so that only the listed channels get through.
    reactor->SetDefaultTriggerLevel(LogLevel::None);
    reactor->AddFilterList(m_debugFilter, m_debugLogLevel);
  }
}

void LoggingSettings::OnStarted() {
  if (!m_uninstallEditorDebugReactor) return;
  if (Ref<log::Reactor> reactor = log::Reactor::Find(DebugReactor::SUBSYS)) reactor->Deactivate();
}

}  // namespace qorv
