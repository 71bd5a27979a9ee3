// Stores the latest messages of the log channel "CSR", also while the console is closed.
#pragma once

#include <deque>
#include <mutex>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/logging/Log.h"

namespace qorv {

class CSRLogReactor final : public log::Reactor {
 public:
  CSRLogReactor(int32_t a_csrLogLimit, std::string a_name, LogLevel a_defaultTriggerLevel);

  Event<const std::string&> m_onLogMessage;  // raised on the thread that has written the message
  std::vector<std::string> Logs() const;     // the newest one last
  void AddLine(const std::string& a_line);   // adds a message that is not written to any other log

 protected:
  void Write(const log::LevelSetting& a_level, const LogSubSystem& a_subsys, const log::Record& a_record) override;
  bool OnActivate() override { return true; }
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return true; }

 private:
  mutable std::mutex m_lock;
  std::deque<std::string> m_csrLogs;
  const size_t m_csrLogLimit;
};

}  // namespace qorv
