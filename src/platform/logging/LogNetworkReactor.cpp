/*
 * Sends log lines to a server as web forms. Write() only queues a line and sees to it that
 * ProcessQueue() runs on the main thread; that routine takes one line per frame, and
 * ProcessRecord() turns it into a request. Level changes arrive as JSON, are applied to this sink
 * and are stored under the contact ID. The constructor applies the stored ones again and drops
 * those that have expired or cannot be read.
 */
#include "platform/logging/LogNetworkReactor.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/device/Network.h"
#include "engine/frame/MainThread.h"
#include "engine/net/WebForm.h"
#include "engine/routines/Routine.h"
#include "foundation/text/Numbers.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "serialization/json/JsonCache.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(LogNetworkReactor::PersistedLogLevel) {
  QORV_FIELDS(ExpireTime, LogLevel, SubSystem);
}

using PersistedLevels = JsonCache<std::vector<LogNetworkReactor::PersistedLogLevel>>;
static const std::string c_cachePrefix = "PersistedLogLevel";

static std::string ContactID() {
  return TransactionPort::Get().ContactID();
}

// Works on a copy without spaces, which is why the format has none between day and hour. A text
// that cannot be parsed, including an empty one, counts as not expired.
static bool HasExpired(std::string a_time) {
  std::erase(a_time, ' ');
  DateTime time;
  return DateTime::TryParse(a_time, "yyyy-MM-ddHH:mm", time) && Clock::Utc() > time;
}

// Tries the text as the name of a level first, then as a number that fits into 8 bits.
static std::optional<LogLevel> ReadLevel(const std::string& a_text) {
  if (const EnumMember* member = TypeOf<LogLevel>().FindMember(a_text)) return static_cast<LogLevel>(member->value);
  uint8_t number;
  if (TryParse(a_text, number)) return static_cast<LogLevel>(number);
  return std::nullopt;
}

LogNetworkReactor::LogNetworkReactor(std::string a_serverAddress, std::string a_appID, std::string a_appVersion,
                                     std::string a_name, LogLevel a_defaultTriggerLevel)
    : Reactor(a_name, a_defaultTriggerLevel),
      m_serverAddress(std::move(a_serverAddress)),
      m_appID(std::move(a_appID)),
      m_appVersion(std::move(a_appVersion)),
      SubSys(LogSubSystem::Create(a_name, LogLevel::All, LogLevel::All)) {
  const PersistedLevels::Record stored = PersistedLevels::GetFromCID(c_cachePrefix, ContactID());
  if (!stored) return;
  m_persistedLogLevels = *stored;
  // Applies and prunes in one pass. a_bAdd must be false here, because adding would change the
  // vector that erase_if is walking through. Storage is only written again if an entry was
  // dropped.
  if (!std::erase_if(m_persistedLogLevels,
                     [this](const auto& level) { return !ApplyPersistedLogLevel(level, false); })) {
    return;
  }
  PersistedLevels::SaveToStorage(std::make_shared<std::vector<PersistedLogLevel>>(m_persistedLogLevels), c_cachePrefix,
                                 ContactID());
}

// Checks everything before it changes anything, so a rejected entry leaves the filters and the
// storage as they were.
bool LogNetworkReactor::ApplyPersistedLogLevel(const PersistedLogLevel& a_Level, bool a_bAdd) {
  const std::optional<qorv::LogLevel> level = ReadLevel(a_Level.LogLevel);
  if (!level || HasExpired(a_Level.ExpireTime)) return false;
  if (a_Level.SubSystem.empty()) {
    SetDefaultTriggerLevel(*level);
  } else {
    AddFilter(a_Level.SubSystem, *level);
  }
  if (a_bAdd) {
    m_persistedLogLevels.push_back(a_Level);
    // The cache gets its own copy of the list, so later additions to the member do not alter it.
    PersistedLevels::SaveToStorage(std::make_shared<std::vector<PersistedLogLevel>>(m_persistedLogLevels),
                                   c_cachePrefix, ContactID());
  }
  return true;
}

// A missing member, or one without a text value, gets the given default: no expiry, all channels,
// and level "Status" rather than the "Critical" of the struct.
bool LogNetworkReactor::AddPersistedLogLevel(const Json& a_Object) {
  auto member = [&](std::string_view a_name, const char* a_missing) {
    const Json* value = a_Object.Find(a_name);
    return value ? value->AsText().value_or(a_missing) : a_missing;
  };
  PersistedLogLevel level;
  level.ExpireTime = member("ExpireTime", "");
  level.SubSystem = member("SubSystem", "");
  level.LogLevel = member("LogLevel", "Status");
  return ApplyPersistedLogLevel(level, true);
}

void LogNetworkReactor::Write(const log::LevelSetting& a_level, const LogSubSystem& a_subsys,
                              const log::Record& a_record) {
  // Started before the line is added: the first step runs immediately and must find an empty queue, so that the line is
  // sent in the next frame.
  if (MainThread::IsCurrent()) {
    StartProcessingQueue();
  } else {
    // The reference keeps the sink alive until the posted function has run.
    MainThread::Post([self = Ref<LogNetworkReactor>(this)] { self->StartProcessingQueue(); });
  }
  m_queue.LockEnqueue(LogRecord(a_subsys.Name, a_level.Level, a_record.GetString()));
}

void LogNetworkReactor::StartProcessingQueue() {
  // Without a Runnable instance the handle is empty and m_started stays false, so the next Write()
  // tries again. Until then the lines wait in the queue.
  if (!m_started) m_started = static_cast<bool>(StartCoroutine(ProcessQueue(this)));
}

// Holds a reference to the sink, because the routine goes on after the call that started it.
Routine LogNetworkReactor::ProcessQueue(Ref<LogNetworkReactor> a_self) {
  for (;;) {
    if (const std::optional<LogRecord> record = a_self->m_queue.LockDequeue()) {
      // The answer is awaited in a routine of its own, so a slow server does not hold up the next
      // line.
      a_self->StartCoroutine(ProcessResponse(a_self->ProcessRecord(*record)));
    }
    // Waits after each line as well as on an empty queue: ten queued lines take ten frames.
    co_await NextFrame();
  }
}

// Holds the request until it is done.
Routine LogNetworkReactor::ProcessResponse(Ref<TransactionPort::Request> a_www) {
  co_await a_www;
}

Ref<TransactionPort::Request> LogNetworkReactor::ProcessRecord(const LogRecord& a_record) const {
  const std::string contactId = ContactID();
  std::string line = a_record.Message();
  // Keeps each record on a single line.
  std::ranges::replace(line, '\n', ' ');
  WebForm form;
  form.Add("cid", contactId);
  form.Add("appId", m_appID);
  form.Add("appVersion", m_appVersion);
  form.Add("message", fmt::format("[{}] [{} {}] [{}] [{}] [{}] {}", a_record.LogLevelToString(), m_appID, m_appVersion,
                                  a_record.TimeStampToString(true), contactId, a_record.Subsystem(), line));
  // Nothing is put between the two parts, so the server address must end with its own separator.
  return TransactionPort::Get().RequestContentsWithTransaction(m_serverAddress + "logOpsEvent", contactId, form);
}

// Refuses to activate without a network or without any of the values that each request needs.
bool LogNetworkReactor::OnActivate() {
  if (Network::Kind(m_serverAddress) == NetworkKind::None || m_serverAddress.empty() || ContactID().empty() ||
      m_appID.empty() || m_appVersion.empty()) {
    return false;
  }
  StartProcessingQueue();
  return true;
}

// Makes the remaining requests within this call, without a frame between them and without waiting
// for the answers.
bool LogNetworkReactor::OnDeactivate() {
  while (const std::optional<LogRecord> record = m_queue.LockDequeue()) ProcessRecord(*record);
  return true;
}

}  // namespace qorv
