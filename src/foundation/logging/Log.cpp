#include "foundation/logging/Log.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <functional>
#include <unordered_map>

#include "foundation/logging/TextFileReactor.h"
#include "foundation/text/Numbers.h"
#include "foundation/text/String_Extension.h"
#include "foundation/threads/SyncQueue.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LogLevel) {
  type.Namespace("Platform.Logging");
  QORV_MEMBERS(LogLevel, All, Trace, DebugHigh, DebugMed, DebugLow, Status, Warning, Error, Critical, Abort, None);
}

std::atomic<bool> log::DisableAll{false};
std::atomic<LogLevel> log::MinimumTriggerLevel{LogLevel::All};

// The registry of sinks and channels. Created at first use and never destroyed, since lines are logged until the
// process exits. Lock order: reactors, a sink's m_filterLock, subsystems.
class log::Manager {
 public:
  static Manager& Get() {
    static Manager& manager = *new Manager;
    return manager;
  }

  int32_t GetNextID() { return ++m_lastIssuedID; }

  int32_t GetSubsysID(std::string_view a_name, bool a_createIfNotFound) {
    std::lock_guard guard(subsystems);
    auto found = m_subsysIDsByName.find(a_name);
    if (found != m_subsysIDsByName.end()) return found->second;
    return a_createIfNotFound ? m_subsysIDsByName[std::string(a_name)] = GetNextID() : 0;
  }

  Ref<Record> CheckoutRecord() {
    Ref<Record> record = m_records.LockDequeue();
    return record ? record : New<Record>();
  }
  // Clears the line, also for all other copies of it. The last copy returns the record to the pool.
  void ReturnRecord(Ref<Record> a_record) {
    a_record->Builder().clear();
    if (a_record->RefCount() == 1) m_records.LockEnqueue(std::move(a_record));
  }

  const LevelSetting* Setting(LogLevel a_level) const {
    const size_t place = static_cast<size_t>(a_level) / 20;  // the values of LogLevel are 20 apart
    return place < std::size(levels) && levels[place].Level == a_level ? &levels[place] : nullptr;
  }

  std::recursive_mutex reactors;
  std::map<int32_t, Ref<Reactor>> reactorsById;  // ids only rise, so this is the order of registration
  std::recursive_mutex subsystems;
  std::map<int32_t, LogSubSystem*> subsysByID;

  LevelSetting levels[10] = {{LogLevel::All, "ALL "},      {LogLevel::Trace, "TRAC"},    {LogLevel::DebugHigh, "DBGH"},
                             {LogLevel::DebugMed, "DBGM"}, {LogLevel::DebugLow, "DBGL"}, {LogLevel::Status, "STAT"},
                             {LogLevel::Warning, "WARN"},  {LogLevel::Error, "ERRO"},    {LogLevel::Critical, "CRIT"},
                             {LogLevel::Abort, "ABOR"}};

  std::mutex defaults;
  Ref<Reactor> debugReactor;
  Ref<Reactor> textFileReactor;

 private:
  std::map<std::string, int32_t, std::less<>> m_subsysIDsByName;  // includes names that so far only occur in filters
  std::atomic<int32_t> m_lastIssuedID{0};
  SyncQueue<Ref<Record>> m_records;
};

static constinit std::atomic<log::ReactorMaker> s_makeDebugReactor{nullptr};

// Creates the debug sink and the text file sink when the log is first used.
static void MakeDefaultReactors() {
  static std::once_flag once;
  static thread_local bool making = false;  // activating a sink may log, which would end up here again
  if (making) return;
  std::call_once(once, [] {
    making = true;
    if (const auto make = s_makeDebugReactor.load()) {
      const Ref<log::Reactor> debug = make();
      log::SetDebugReactor(debug);
      debug->Activate();
    }
    Ref<log::Reactor> file = New<TextFileReactor>(LogLevel::All);
    log::SetTextFileReactor(file);
    file->Activate();
    making = false;
  });
}

log::log(LogLevel a_severity, const SubSys* a_subsystem) : log(a_severity, a_subsystem, false) {}

log::log(LogLevel a_severity, const SubSys* a_subsystem, bool a_assert)
    : m_severity(Manager::Get().Setting(a_severity)), m_subsystem(a_subsystem ? a_subsystem->m_channel : nullptr) {
  MakeDefaultReactors();
  m_writeable = !a_assert && TestIfWriteable();
}

bool log::TestIfWriteable() const {
  if (!m_subsystem || !m_severity) return false;
  const LogLevel level = m_severity->Level;
  if (level < MinimumTriggerLevel || level < m_subsystem->Level || level < m_subsystem->ReactorLevel || DisableAll) {
    return false;
  }
  std::shared_ptr<const Reactors> reactors = m_severity->ActiveReactors();
  return reactors && std::ranges::any_of(*reactors, [&](const Ref<Reactor>& reactor) {
           return reactor->CheckIfEligible(level, m_subsystem);
         });
}

std::string& log::GetBuilder() {
  if (!m_record) {
    m_record = Manager::Get().CheckoutRecord();
    m_record->Builder().append("[").append(m_severity->Name).append("] ").append(m_subsystem->Name).append(": ");
  }
  return m_record->Builder();
}

void log::Final(log a_line) {
  if (!a_line.m_record) return;
  std::shared_ptr<const Reactors> reactors = a_line.m_severity->ActiveReactors();
  if (reactors && a_line.m_record->Length() > 0) {
    for (const Ref<Reactor>& reactor : *reactors) {
      if (reactor->CheckIfEligible(a_line.m_severity->Level, a_line.m_subsystem)) {
        reactor->Write(*a_line.m_severity, *a_line.m_subsystem, *a_line.m_record);
      }
    }
  }
  a_line.Dispose();
}

void log::Dispose() {
  if (m_record) Manager::Get().ReturnRecord(std::exchange(m_record, nullptr));
}

void log::Append(int64_t a_number) {
  GetBuilder() += ToText(a_number);
}
void log::Append(uint64_t a_number) {
  GetBuilder() += ToText(a_number);
}
void log::Append(float a_number) {
  GetBuilder() += ToText(a_number);
}
void log::Append(double a_number) {
  GetBuilder() += ToText(a_number);
}

void log::AppendMember(const TypeInfo& a_enumeration, int64_t a_value) {
  const EnumMember* member = a_enumeration.FindMember(a_value);
  GetBuilder() += member ? member->name : ToText(a_value);
}

void log::AppendException(const std::exception& a_exception) {
  GetBuilder().append(a_exception.what()).append("\n");
  if (const auto* traced = dynamic_cast<const Traced*>(&a_exception)) GetBuilder() += traced->calls.ToText();
  try {
    std::rethrow_if_nested(a_exception);
  } catch (const std::exception& inner) {
    GetBuilder() += "---- Inner exception ----";
    AppendException(inner);
  } catch (...) {
  }
}

bool log::InstallDebugReactor(ReactorMaker a_make) {
  s_makeDebugReactor = a_make;
  return true;
}
Ref<log::Reactor> log::DebugReactor() {
  MakeDefaultReactors();
  std::lock_guard guard(Manager::Get().defaults);
  return Manager::Get().debugReactor;
}
void log::SetDebugReactor(Ref<Reactor> a_reactor) {
  std::lock_guard guard(Manager::Get().defaults);
  Manager::Get().debugReactor = std::move(a_reactor);
}
Ref<log::Reactor> log::TextFileReactor() {
  MakeDefaultReactors();
  std::lock_guard guard(Manager::Get().defaults);
  return Manager::Get().textFileReactor;
}
void log::SetTextFileReactor(Ref<Reactor> a_reactor) {
  std::lock_guard guard(Manager::Get().defaults);
  Manager::Get().textFileReactor = std::move(a_reactor);
}

std::string log::SubSys::ToString() const {
  return fmt::format("{} [{} @ {} & {}]", Name, Id, Value(Level.load()).ToText(), Value(ReactorLevel.load()).ToText());
}

// As a floor, LogLevel::All means that none is set yet.
static LogLevel LowerFloor(LogLevel a_floor, LogLevel a_level) {
  return a_floor == LogLevel::All ? a_level : std::min(a_floor, a_level);
}

void log::SubSys::UpdateReactorLevel(LogLevel a_level) {
  ReactorLevel = LowerFloor(ReactorLevel, a_level);
}

LogSubSystem& LogSubSystem::Create(std::string_view a_name, LogLevel a_initialLevel) {
  if (a_name.empty()) a_name = UNKNOWN_SUBSYS;
  log::Manager& manager = log::Manager::Get();
  LogSubSystem* channel = nullptr;
  {
    std::lock_guard guard(manager.subsystems);
    if (LogSubSystem* known = Find(a_name)) return *known;
    channel = new LogSubSystem(manager.GetSubsysID(a_name, true), std::string(a_name), a_initialLevel);
    manager.subsysByID[channel->Id] = channel;
  }
  log::Reactor::UpdateSubsysAndLevelFilters();
  return *channel;
}

LogSubSystem* LogSubSystem::Find(int32_t a_id) {
  log::Manager& manager = log::Manager::Get();
  std::lock_guard guard(manager.subsystems);
  auto found = manager.subsysByID.find(a_id);
  return found == manager.subsysByID.end() ? nullptr : found->second;
}
LogSubSystem* LogSubSystem::Find(std::string_view a_name) {
  return Find(FindID(a_name));
}
int32_t LogSubSystem::FindID(std::string_view a_name) {
  return log::Manager::Get().GetSubsysID(a_name, false);
}
log LogSubSystem::New(std::string_view a_subsystem, LogLevel a_severity) {
  return Create(a_subsystem, LogLevel::Critical).Log(a_severity);
}

log::Reactor::Reactor(std::string a_name, LogLevel a_defaultTriggerLevel)
    : m_defaultTriggerLevel(a_defaultTriggerLevel), m_name(std::move(a_name)), m_id(Manager::Get().GetNextID()) {
  {
    std::lock_guard guard(Manager::Get().reactors);
    Manager::Get().reactorsById[m_id] = this;
  }
  AddFilter(m_name, LogLevel::None);  // the sink does not receive lines about itself
}

// If the constructor of a derived class threw, the sink is still registered.
log::Reactor::~Reactor() {
  Manager& manager = Manager::Get();
  std::lock_guard guard(manager.reactors);
  if (manager.reactorsById.erase(m_id) > 0) UpdateSubsysAndLevelFilters();
}

void log::Reactor::SetDefaultTriggerLevel(LogLevel a_level) {
  m_defaultTriggerLevel = a_level;
  UpdateSubsysAndLevelFilters();
}

bool log::Reactor::Activate() {
  m_active = true;
  UpdateSubsysAndLevelFilters();
  return OnActivate();
}

bool log::Reactor::Deactivate() {
  if (const auto stop = m_stopRoutines.load()) stop(m_name);
  m_active = false;
  UpdateSubsysAndLevelFilters();
  return OnDeactivate();
}

void log::Reactor::Uninstall() {
  Ref<Reactor> self(this);  // keeps the sink alive: the registry may hold the last reference
  Deactivate();
  std::lock_guard guard(Manager::Get().reactors);
  Manager::Get().reactorsById.erase(m_id);
}

void log::Reactor::SetFilter(int32_t a_id, LogLevel a_level) {
  std::lock_guard guard(m_filterLock);
  m_filterBySubsysID[a_id] = a_level;
}

void log::Reactor::AddFilter(std::string_view a_subsystem, LogLevel a_triggerLevel) {
  SetFilter(Manager::Get().GetSubsysID(a_subsystem, true), a_triggerLevel);
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::AddFilter(LogLevel a_triggerLevel, std::initializer_list<const SubSys*> a_subsys) {
  if (a_triggerLevel == LogLevel::All) return RemoveFilter(a_subsys);
  for (const SubSys* subsys : a_subsys) {
    if (subsys) SetFilter(subsys->Id, a_triggerLevel);
  }
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::AddFilterList(std::string_view a_subsystems, LogLevel a_triggerLevel) {
  for (const std::string& name : ParseFilterList(a_subsystems)) {
    SetFilter(Manager::Get().GetSubsysID(name, true), a_triggerLevel);
  }
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::RemoveFilter(std::initializer_list<const SubSys*> a_subsys) {
  {
    std::lock_guard guard(m_filterLock);
    for (const SubSys* subsys : a_subsys) {
      if (subsys) m_filterBySubsysID.erase(subsys->Id);
    }
  }
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::RemoveFilter(std::string_view a_subsystem) {
  EraseFilter(a_subsystem);
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::RemoveFilterList(std::string_view a_subsystems) {
  for (const std::string& name : ParseFilterList(a_subsystems)) EraseFilter(name);
  UpdateSubsysAndLevelFilters();
}

void log::Reactor::EraseFilter(std::string_view a_subsystem) {
  const int32_t id = Manager::Get().GetSubsysID(a_subsystem, false);
  std::lock_guard guard(m_filterLock);
  m_filterBySubsysID.erase(id);
}

void log::Reactor::RemoveAllFilters() {
  {
    std::lock_guard guard(m_filterLock);
    m_filterBySubsysID.clear();
  }
  UpdateSubsysAndLevelFilters();
}

bool log::Reactor::CheckIfEligible(LogLevel a_severity, const SubSys* a_subsystem) const {
  if (!a_subsystem) return false;
  std::lock_guard guard(m_filterLock);
  auto filter = m_filterBySubsysID.find(a_subsystem->Id);
  return a_severity >= (filter == m_filterBySubsysID.end() ? m_defaultTriggerLevel.load() : filter->second);
}

Ref<log::Reactor> log::Reactor::Find(std::string_view a_name) {
  std::lock_guard guard(Manager::Get().reactors);
  for (const auto& [id, reactor] : Manager::Get().reactorsById) {
    if (reactor->Name() == a_name) return reactor;
  }
  return nullptr;
}

void log::Reactor::UninstallAll() {
  std::lock_guard guard(Manager::Get().reactors);
  const std::map<int32_t, Ref<Reactor>> copy = Manager::Get().reactorsById;
  for (const auto& [id, reactor] : copy) reactor->Uninstall();
}

void log::Reactor::AddFilterAll(std::string_view a_subsystem, LogLevel a_triggerLevel) {
  std::lock_guard guard(Manager::Get().reactors);
  for (const auto& [id, reactor] : Manager::Get().reactorsById) reactor->AddFilter(a_subsystem, a_triggerLevel);
}

void log::Reactor::RemoveFilterAll(std::string_view a_subsystem) {
  std::lock_guard guard(Manager::Get().reactors);
  for (const auto& [id, reactor] : Manager::Get().reactorsById) reactor->RemoveFilter(a_subsystem);
}

void log::Reactor::UpdateSubsysAndLevelFilters() {
  Manager& manager = Manager::Get();
  std::lock_guard guard(manager.reactors);
  // The floors are computed first and then set at once, so that no line passes a half-computed filter.
  std::map<int32_t, LogLevel> floors;
  std::array<std::shared_ptr<Reactors>, 10> lists;
  for (const auto& [id, reactor] : manager.reactorsById) {
    LogLevel lowest = reactor->m_defaultTriggerLevel;
    {
      std::lock_guard filters(reactor->m_filterLock);
      for (const auto& [channel, level] : reactor->m_filterBySubsysID) {
        if (!LogSubSystem::Find(channel)) continue;
        lowest = std::min(lowest, level);
        LogLevel& floor = floors.emplace(channel, LogLevel::All).first->second;
        floor = LowerFloor(floor, level);
      }
    }
    // m_active first: an inactive sink may still be under construction, and IsSupported is virtual.
    if (!reactor->m_active || !reactor->IsSupported()) continue;
    for (size_t i = 0; i < lists.size(); ++i) {
      if (manager.levels[i].Level < lowest) continue;
      if (!lists[i]) lists[i] = std::make_shared<Reactors>();
      lists[i]->push_back(reactor);
    }
  }
  {
    std::lock_guard channels(manager.subsystems);
    for (const auto& [id, channel] : manager.subsysByID) {
      auto floor = floors.find(id);
      channel->ReactorLevel = floor == floors.end() ? LogLevel::All : floor->second;
    }
  }
  for (size_t i = 0; i < lists.size(); ++i) {
    const bool any = lists[i] != nullptr;
    manager.levels[i].m_reactors.store(std::move(lists[i]));
    manager.levels[i].m_any.store(any, std::memory_order_release);
  }
}

std::vector<std::string> log::Reactor::ParseFilterList(std::string_view a_subsystems) {
  const auto names = String_Extension::Split(a_subsystems, {",", ";", "|", " "}, SplitOptions::DropEmpty);
  return {names.begin(), names.end()};
}

}  // namespace qorv
