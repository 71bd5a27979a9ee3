/*
 * Keeps the newest messages in a limited queue and passes each one on by an event. Log messages
 * come through Write and others directly through AddLine, possibly on several threads, so a lock
 * guards the queue.
 */
#include "console/CSRLogReactor.h"

#include "console/CSR.h"

namespace qorv {

CSRLogReactor::CSRLogReactor(int32_t a_csrLogLimit, std::string a_name, LogLevel a_defaultTriggerLevel)
    : Reactor(std::move(a_name), a_defaultTriggerLevel), m_csrLogLimit(a_csrLogLimit) {
  AddFilter(CSR::SUBSYSTEM, LogLevel::All);
}

std::vector<std::string> CSRLogReactor::Logs() const {
  std::lock_guard lock(m_lock);
  // Returns a copy, which the caller can read without the lock.
  return {m_csrLogs.begin(), m_csrLogs.end()};
}

void CSRLogReactor::Write(const log::LevelSetting& /*a_level*/, const LogSubSystem& /*a_subsys*/,
                          const log::Record& a_record) {
  AddLine(a_record.GetString());
}
void CSRLogReactor::AddLine(const std::string& a_line) {
  {
    std::lock_guard lock(m_lock);
    m_csrLogs.push_back(a_line);
    // With a limit of 250, message 251 removes the first one.
    if (m_csrLogs.size() > m_csrLogLimit) m_csrLogs.pop_front();
  }
  // Raised after the lock is released, so a handler can call Logs without a deadlock.
  m_onLogMessage.Raise(a_line);
}

}  // namespace qorv
