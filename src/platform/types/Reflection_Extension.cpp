/*
 * Builds the lists of modules and types from Types::All() on the first request and hands them out
 * as shared pointers, so callers can keep using a list after the cache is cleared. Both getters
 * renew s_lastActive, and after building a list they start TimeOut(), which sleeps until the cache
 * has been idle long enough and then clears it. s_lock guards the cached lists, while the two
 * atomics are read and written without it.
 */
#include "platform/types/Reflection_Extension.h"

#include <atomic>
#include <map>
#include <mutex>
#include <set>

#include "engine/frame/MainThread.h"
#include "engine/routines/Routine.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Types.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

static std::mutex s_lock;
static ModuleList s_assemblies;
static std::map<std::string, TypeList> s_types;
static std::atomic<double> s_lastActive{0};
static std::atomic<bool> s_canStartTimer{false};  // true from the first frame, while TimeOut is not running

ModuleList Reflection_Extension::GetCachedAssemblies() {
  s_lastActive = Clock::Real();
  {
    std::lock_guard guard(s_lock);
    if (s_assemblies) return s_assemblies;
  }
  // Built outside the lock, so two threads may do the same work; the later list then replaces an
  // equal one. The set sorts the names and removes duplicates.
  std::set<std::string> modules;
  for (const TypeInfo* type : Types::All()) modules.insert(type->Module());
  ModuleList list = std::make_shared<const std::vector<std::string>>(modules.begin(), modules.end());
  {
    std::lock_guard guard(s_lock);
    s_assemblies = list;
  }
  StartCleanUpTimer(s_canStartTimer);
  return list;
}

TypeList Reflection_Extension::GetCachedTypes(const std::string& a_module) {
  s_lastActive = Clock::Real();
  {
    std::lock_guard guard(s_lock);
    if (auto known = s_types.find(a_module); known != s_types.end()) return known->second;
  }
  std::vector<const TypeInfo*> types = Types::All();
  std::erase_if(types, [&](const TypeInfo* type) { return type->Module() != a_module; });
  TypeList list = std::make_shared<const std::vector<const TypeInfo*>>(std::move(types));
  {
    std::lock_guard guard(s_lock);
    s_types[a_module] = list;
  }
  StartCleanUpTimer(s_canStartTimer);
  return list;
}

void Reflection_Extension::StartCleanUpTimer(bool a_canStart) {
  if (!a_canStart || Singleton<Runnable>::Initializing()) return;
  if (!MainThread::IsCurrent()) {
    // The flag is read again on the main thread, since TimeOut() may have started between posting
    // and running.
    MainThread::Post([] { StartCleanUpTimer(s_canStartTimer && !Runnable::ShuttingDown()); });
    return;
  }
  Runnable::Run(TimeOut(), "Reflection_Extension");
}

void Reflection_Extension::ClearCache() {
  std::lock_guard guard(s_lock);
  s_assemblies = nullptr;
  s_types.clear();
  s_canStartTimer = true;
}

Routine Reflection_Extension::TimeOut() {
  s_canStartTimer = false;
  struct Clearing {
    // The destructor also runs if the routine is destroyed while it waits, so the flag is set
    // again and a later request can start a new timer.
    ~Clearing() { ClearCache(); }
  } clearing;
  co_await NextFrame();
  // A use during the wait extends it: if the last use was at 100 and another follows at 107, the
  // check at 110 finds 7 seconds remaining and waits again.
  for (double remain; (remain = s_lastActive + CACHE_EXPIRE_SECONDS - Clock::Real()) > 0;) {
    co_await RealSeconds(static_cast<float>(remain));
  }
}

// Starts the clean-up timer in the first frame.
static void OnFirstFrame() {
  Runnable::OnUpdate.Remove(&OnFirstFrame);
  if (!Runnable::ShuttingDown()) Reflection_Extension::StartCleanUpTimer(true);
}
// The comma expression subscribes during static initialization and yields true for the variable.
[[maybe_unused]] static const bool s_subscribed = (Runnable::OnUpdate.Add(&OnFirstFrame), true);

}  // namespace qorv
