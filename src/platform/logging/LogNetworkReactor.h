// A sink that sends severe log lines to the logging service, at most one per frame, and all remaining ones when it is
// deactivated. The service can change the log level for an account through an in-game mail, for one channel or all, and
// optionally until a given time. These changes are stored per account.
#pragma once

#include <string>
#include <vector>

#include "foundation/logging/Log.h"
#include "foundation/logging/LogRecord.h"
#include "foundation/threads/SyncQueue.h"
#include "platform/ports/TransactionPort.h"

namespace qorv {

class Json;
class Routine;

class LogNetworkReactor final : public log::Reactor {
 public:
  struct PersistedLogLevel {
    QORV_STRUCT(PersistedLogLevel)
    std::string ExpireTime;  // "yyyy-MM-dd HH:mm" in UTC; empty: never
    std::string LogLevel = "Critical";
    std::string SubSystem;  // empty: all channels without a filter of their own
  };

  LogNetworkReactor(std::string a_serverAddress, std::string a_appID, std::string a_appVersion, std::string a_name,
                    LogLevel a_defaultTriggerLevel);

  // Applies a level change from a mail. Returns false if it has expired or its level is invalid.
  bool AddPersistedLogLevel(const Json& a_Object);
  bool ApplyPersistedLogLevel(const PersistedLogLevel& a_Level, bool a_bAdd);

 protected:
  void Write(const log::LevelSetting& a_level, const LogSubSystem& a_subsys, const log::Record& a_record) override;
  bool OnActivate() override;
  bool OnDeactivate() override;
  bool IsSupported() const override { return true; }

 private:
  void StartProcessingQueue();
  static Routine ProcessQueue(Ref<LogNetworkReactor> a_self);
  static Routine ProcessResponse(Ref<TransactionPort::Request> a_www);
  Ref<TransactionPort::Request> ProcessRecord(const LogRecord& a_record) const;

  const std::string m_serverAddress;
  const std::string m_appID;
  const std::string m_appVersion;
  LogSubSystem& SubSys;
  bool m_started = false;  // main thread only
  std::vector<PersistedLogLevel> m_persistedLogLevels;
  SyncQueue<std::optional<LogRecord>> m_queue;
};

}  // namespace qorv
