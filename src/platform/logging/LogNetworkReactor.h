// The sink that posts severe lines to the logging service, at most one in a frame. The service can change its levels
// for one account by mail, for all channels or one, and until a given time; such changes are kept for the account.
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
    std::string SubSystem;  // empty: the level of all channels without a filter
  };

  LogNetworkReactor(std::string a_serverAddress, std::string a_appID, std::string a_appVersion, std::string a_name,
                    LogLevel a_defaultTriggerLevel);

  // One level change as it came by mail; false when it has expired or names no level.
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
