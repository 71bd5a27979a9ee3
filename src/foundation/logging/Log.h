// The log. Every class that logs has a channel and writes
//
//   static LogSubSystem& SubSys = LogSubSystem::Create("Patching", LogLevel::All);
//   log::Final(SubSys.Error() + "no bundle " + name + " after " + seconds + " s");
//
// Whether any sink accepts the line is decided once, when it starts. If none does, each `+` only tests a flag. Sinks
// (log::Reactor) filter lines by channel and level. Thread-safe.
#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

enum class LogLevel : uint8_t {
  All = 0,
  Trace = 20,
  DebugHigh = 40,
  DebugMed = 60,
  DebugLow = 80,
  Status = 100,
  Warning = 120,
  Error = 140,
  Critical = 160,
  Abort = 180,
  None = 255,
};
QORV_ENUM(LogLevel)

class LogSubSystem;
class Routine;
class RoutineHandle;

// A line that is being built. Also the scope of the other classes of the log.
class log {
 public:
  class Reactor;
  class SubSys;
  class Manager;
  using Reactors = std::vector<Ref<Reactor>>;

  struct LevelSetting {
    LevelSetting(LogLevel a_level, const char* a_name) : Level(a_level), Name(a_name) {}
    const LogLevel Level;
    const char* const Name;  // the tag at the start of a line
    // The sinks that may accept lines of this level, in the order of their registration; null if there are none. A
    // change replaces the list, so iterations in progress continue on the old one.
    std::shared_ptr<const Reactors> ActiveReactors() const {
      return m_any.load(std::memory_order_acquire) ? m_reactors.load() : nullptr;
    }

   private:
    friend class log;
    std::atomic<bool> m_any{false};
    std::atomic<std::shared_ptr<const Reactors>> m_reactors{};
  };

  // The text of a line. Records are pooled, and shared by all copies of a line and by its sinks.
  class Record final : public Object {
   public:
    static constexpr size_t INITIAL_CAPACITY = 250;
    Record() { m_text.reserve(INITIAL_CAPACITY); }
    const std::string& GetString() const { return m_text; }
    const char* GetBuffer() const { return m_text.c_str(); }
    size_t Length() const { return m_text.size(); }
    std::string& Builder() { return m_text; }

   private:
    std::string m_text;
  };

  // The base of objects that append themselves to a line.
  struct ILogExtension {
    virtual ~ILogExtension() = default;
    virtual void AppendTo(std::string& a_text) const = 0;
  };

  log(LogLevel a_severity, const SubSys* a_subsystem);
  log(LogLevel a_severity, const SubSys* a_subsystem, bool a_assert);

  template <class T>
  friend log operator+(log a_line, const T& a_value) {
    if (a_line.m_writeable) a_line.AppendAny(a_value);
    return a_line;
  }

  // Sends the line to every sink that accepts it.
  static void Final(log a_line);
  static void Debug(log a_line) { Final(std::move(a_line)); }
  // Discards the line without sending it to any sink.
  void Dispose();

  // Sets the function that creates the debug sink, which is defined in the engine. Always returns true, so that it can
  // initialise a static variable.
  using ReactorMaker = Ref<Reactor> (*)();
  static bool InstallDebugReactor(ReactorMaker a_make);
  static Ref<Reactor> DebugReactor();
  static void SetDebugReactor(Ref<Reactor> a_reactor);
  static Ref<Reactor> TextFileReactor();
  static void SetTextFileReactor(Ref<Reactor> a_reactor);
  static std::atomic<bool> DisableAll;
  static std::atomic<LogLevel> MinimumTriggerLevel;

 private:
  bool TestIfWriteable() const;
  std::string& GetBuilder();

  template <class T>
  void AppendAny(const T& a_value) {
    if constexpr (std::derived_from<T, ILogExtension>) {
      a_value.AppendTo(GetBuilder());
    } else if constexpr (std::same_as<T, bool>) {
      Append(a_value ? "True" : "False");
    } else if constexpr (std::same_as<T, char>) {
      Append(std::string_view(&a_value, 1));
    } else if constexpr (std::is_enum_v<T>) {
      AppendMember(TypeOf<T>(), static_cast<int64_t>(a_value));
    } else if constexpr (std::signed_integral<T>) {
      Append(static_cast<int64_t>(a_value));
    } else if constexpr (std::unsigned_integral<T>) {
      Append(static_cast<uint64_t>(a_value));
    } else if constexpr (std::floating_point<T>) {
      Append(a_value);
    } else if constexpr (std::convertible_to<const T&, const char*>) {
      if (const char* text = a_value) Append(std::string_view(text));
    } else if constexpr (std::convertible_to<const T&, std::string_view>) {
      Append(std::string_view(a_value));
    } else if constexpr (std::derived_from<T, std::exception>) {
      AppendException(a_value);
    } else if constexpr (requires { a_value.ToString(); }) {
      Append(std::string_view(a_value.ToString()));
    } else if constexpr (requires { a_value.ToText(); }) {
      Append(std::string_view(a_value.ToText()));
    } else if constexpr (requires {
                           static_cast<bool>(a_value);
                           *a_value;
                         }) {
      if (a_value) AppendAny(*a_value);  // optional values, pointers and references; null adds nothing
    } else {
      a_value.ToString();  // fails to compile if the type has no text form
    }
  }
  void Append(std::string_view a_text) { GetBuilder() += a_text; }
  void Append(int64_t a_number);
  void Append(uint64_t a_number);
  void Append(float a_number);
  void Append(double a_number);
  void AppendMember(const TypeInfo& a_enumeration, int64_t a_value);  // by the member's name
  void AppendException(const std::exception& a_exception);

  const LevelSetting* m_severity = nullptr;
  const LogSubSystem* m_subsystem = nullptr;
  bool m_writeable = false;
  Ref<Record> m_record;
};

// The base class of LogSubSystem, a channel of the log. Channels are created with LogSubSystem::Create.
class log::SubSys {
 public:
  static constexpr const char* UNKNOWN_SUBSYS = "Unknown";

  virtual ~SubSys() = default;

  const int32_t Id;
  const std::string Name;
  std::atomic<LogLevel> Level;  // lines below it are never written
  // The lowest level that any sink's filter for this channel accepts. Lines below it reach no sink.
  std::atomic<LogLevel> ReactorLevel{LogLevel::All};

  // clang-format off
  log Trace() const { return Log(LogLevel::Trace); }
  log DebugHigh() const { return Log(LogLevel::DebugHigh); }
  log DebugMed() const { return Log(LogLevel::DebugMed); }
  log DebugLow() const { return Log(LogLevel::DebugLow); }
  log Status() const { return Log(LogLevel::Status); }
  log Warning() const { return Log(LogLevel::Warning); }
  log Error() const { return Log(LogLevel::Error); }
  log Critical() const { return Log(LogLevel::Critical); }
  log Abort() const { return Log(LogLevel::Abort); }
  // Like the functions above, but the line is only written if a_assert is false.
  log TraceAssert(bool a_assert) const { return {LogLevel::Trace, this, a_assert}; }
  log DebugHighAssert(bool a_assert) const { return {LogLevel::DebugHigh, this, a_assert}; }
  log DebugMedAssert(bool a_assert) const { return {LogLevel::DebugMed, this, a_assert}; }
  log DebugLowAssert(bool a_assert) const { return {LogLevel::DebugLow, this, a_assert}; }
  log StatusAssert(bool a_assert) const { return {LogLevel::Status, this, a_assert}; }
  log WarningAssert(bool a_assert) const { return {LogLevel::Warning, this, a_assert}; }
  log ErrorAssert(bool a_assert) const { return {LogLevel::Error, this, a_assert}; }
  log CriticalAssert(bool a_assert) const { return {LogLevel::Critical, this, a_assert}; }
  log AbortAssert(bool a_assert) const { return {LogLevel::Abort, this, a_assert}; }
  // clang-format on
  log Log(LogLevel a_level) const { return {a_level, this}; }
  log TempAdHoc(LogLevel a_level) const { return Log(a_level); }

  std::string ToString() const;
  void UpdateReactorLevel(LogLevel a_level);
  void ClearReactorLevel() { ReactorLevel = LogLevel::All; }

 protected:
  SubSys(int32_t a_id, std::string a_name, LogLevel a_level) : Id(a_id), Name(std::move(a_name)), Level(a_level) {}

 private:
  friend class log;
  friend class qorv::LogSubSystem;
  const LogSubSystem* m_channel = nullptr;  // this; set by LogSubSystem, the only derived class
};

class LogSubSystem final : public log::SubSys {
 public:
  // Returns the channel of that name, and creates it at the first call; later calls do not change its level. Never
  // destroyed.
  static LogSubSystem& Create(std::string_view a_name, LogLevel a_initialLevel = LogLevel::All);
  static LogSubSystem& Create(std::string_view a_name, LogLevel a_initialLevelInAnyBuild, LogLevel /*InEditor*/) {
    return Create(a_name, a_initialLevelInAnyBuild);
  }
  static LogSubSystem& Create(std::string_view a_name, LogLevel a_initialLevelInFinalBuild,
                              LogLevel /*InNonFinalBuild*/, LogLevel /*InEditor*/) {
    return Create(a_name, a_initialLevelInFinalBuild);
  }
  static LogSubSystem& Create(std::string_view a_name, LogLevel a_level, bool /*a_flag*/) {
    return Create(a_name, a_level);
  }
  static LogSubSystem* Find(int32_t a_id);
  static LogSubSystem* Find(std::string_view a_name);
  static int32_t FindID(std::string_view a_name);
  static log New(std::string_view a_subsystem, LogLevel a_severity);

 private:
  friend class log;
  LogSubSystem(int32_t a_id, std::string a_name, LogLevel a_level) : SubSys(a_id, std::move(a_name), a_level) {
    m_channel = this;
  }
};

// A sink. The constructor registers it. Pass it to Logger::InstallReactor, or call Activate, to receive lines.
class log::Reactor : public Object {
 public:
  using Filters = std::map<int32_t, LogLevel>;

  Reactor(std::string a_name, LogLevel a_defaultTriggerLevel);
  ~Reactor() override;

  const std::string& Name() const { return m_name; }
  int32_t Id() const { return m_id; }
  LogLevel DefaultTriggerLevel() const { return m_defaultTriggerLevel; }
  void SetDefaultTriggerLevel(LogLevel a_level);
  bool IsActive() const { return m_active; }

  bool Activate();
  // Also stops the sink's routines. The sink stays registered.
  bool Deactivate();
  // Deactivates the sink and removes it from the registry.
  void Uninstall();

  void AddFilter(std::string_view a_subsystem, LogLevel a_triggerLevel);
  // LogLevel::All removes the filter.
  void AddFilter(LogLevel a_triggerLevel, std::initializer_list<const SubSys*> a_subsys);
  void AddFilterList(std::string_view a_subsystems, LogLevel a_triggerLevel);
  void RemoveFilter(std::initializer_list<const SubSys*> a_subsys);
  void RemoveFilter(std::string_view a_subsystem);
  void RemoveFilterList(std::string_view a_subsystems);
  void RemoveAllFilters();
  bool CheckIfEligible(LogLevel a_severity, const SubSys* a_subsystem) const;
  // Runs the routine under the sink's name. Does nothing if there is no Runnable. Defined in
  // platform/logging/LogRoutines.cpp.
  RoutineHandle StartCoroutine(Routine a_routine) const;

  static Ref<Reactor> Find(std::string_view a_name);
  static void UninstallAll();
  static void AddFilterAll(std::string_view a_subsystem, LogLevel a_triggerLevel);
  static void RemoveFilterAll(std::string_view a_subsystem);
  static void UpdateSubsysAndLevelFilters();
  // Splits a list of names at ",", ";", "|" and spaces.
  static std::vector<std::string> ParseFilterList(std::string_view a_subsystems);

 protected:
  // Called for each accepted line, on the thread that calls log::Final.
  virtual void Write(const LevelSetting& a_level, const LogSubSystem& a_subsys, const Record& a_record) = 0;
  virtual bool OnActivate() = 0;
  virtual bool OnDeactivate() = 0;
  // If false, the sink never receives a line.
  virtual bool IsSupported() const = 0;

 private:
  friend class log;
  void SetFilter(int32_t a_id, LogLevel a_level);
  void EraseFilter(std::string_view a_subsystem);

  mutable std::recursive_mutex m_filterLock;
  Filters m_filterBySubsysID;
  std::atomic<LogLevel> m_defaultTriggerLevel;
  const std::string m_name;
  const int32_t m_id;
  std::atomic<bool> m_active{false};
  mutable std::atomic<void (*)(const std::string&)> m_stopRoutines{nullptr};  // null until StartCoroutine is called
};

}  // namespace qorv
