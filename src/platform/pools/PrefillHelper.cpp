/*
 * Turns requests for template copies into loaded templates and filled pools. A synchronous request
 * takes over what is pending for its id and finishes before it returns. An asynchronous one
 * records its counts, waits in cacheQueue until a batch loads its template, then moves to the
 * prefill queues, which one routine works off within a time limit per frame. All requests share
 * one static state, in which an entry in prefillCount marks an id as pending, so code that takes
 * over an id must remove its counts as well as its queue entries.
 */
#include "platform/pools/PrefillHelper.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>
#include <vector>

#include "engine/content/Content.h"
#include "engine/content/TemplateObject.h"
#include "foundation/Busy.h"
#include "foundation/logging/Guarded.h"
#include "foundation/time/Stopwatch.h"
#include "platform/pools/GameObjectPool.h"
#include "platform/pools/PrecacheBehaviour.h"
#include "platform/tasks/Runnable.h"
#include "serialization/ports/AssetPort.h"

namespace qorv {

namespace {

using Counts = std::unordered_map<int32_t, int32_t>;

struct Prefill {
  // A counter because scopes nest: OnPrecache of a loaded template can call CacheAndPrefill again,
  // and Caching() must stay true until the outermost scope ends.
  int caching = 0;
  // Counts the batch being loaded plus the open delays. A new batch starts only at 0.
  int asyncCaching = 0;
  PrefillHelper::Priority priority = PrefillHelper::Priority::High;
  std::vector<int32_t> cacheQueue;  // ids of templates to load
  std::vector<int32_t> prefillQueue;
  Counts prefillCount;
  std::vector<int32_t> lowPriorityPrefillQueue;
  Counts lowPriorityPrefillCount;  // only contains counts above those in prefillCount
  bool isPrefilling = false;       // PrefillAsyncCR is running
  uint64_t frame = 0;              // the frame of the last call of PrefillSome; `work` measures the time spent in it
  Stopwatch work;
};

Prefill& ThePrefill() {
  static Prefill state;
  return state;
}

// Caching() is true while such an object exists.
struct CachingScope {
  CachingScope() { ++ThePrefill().caching; }
  ~CachingScope() { --ThePrefill().caching; }
};

// Avoids operator[], which would insert an entry and so mark the id as pending.
int32_t CountOf(const Counts& a_counts, int32_t a_tid) {
  const auto found = a_counts.find(a_tid);
  return found == a_counts.end() ? 0 : found->second;
}

}  // namespace

void PrefillHelper::CacheAndPrefill(int32_t a_tid, int32_t a_count) {
  if (tid::IsNull(a_tid)) return;
  const CachingScope scope;
  Prefill& state = ThePrefill();
  // Merges pending requests by maximum, as counts are totals for the pool: 3 requested here with 2
  // and 5 pending gives 5 copies. Without the removal, the routine would process the id again.
  if (const auto pending = state.prefillCount.extract(a_tid)) {
    a_count = std::max(a_count, pending.mapped());
    std::erase(state.cacheQueue, a_tid);
    std::erase(state.prefillQueue, a_tid);
  }
  if (const auto pending = state.lowPriorityPrefillCount.extract(a_tid)) {
    a_count = std::max(a_count, pending.mapped());
    std::erase(state.lowPriorityPrefillQueue, a_tid);
  }
  // OnPrecache runs only if the template is loaded here; a cached one goes straight to its pool.
  if (!AssetPort::Get().IsAssetCached(a_tid)) {
    Precache(AssetPort::Get().CacheAsset(a_tid, 1, FlushMethod::Remove).Get(), false);
  }
  GameObjectPool::PrefillPool(a_tid, a_count);
}

void PrefillHelper::CacheAndPrefill(int32_t a_tid, int32_t a_count, bool a_async) {
  if (a_async) {
    // With a_count of 1 or more, the low count of 1 is not above the high one and creates no low
    // entry, so such a request by itself is filled only at High priority.
    CacheAndPrefillAsync(a_tid, a_count, 1);
  } else {
    CacheAndPrefill(a_tid, a_count);
  }
}

void PrefillHelper::CacheAndPrefill(std::span<const int32_t> a_tidList, int32_t a_count) {
  for (const int32_t id : a_tidList) CacheAndPrefill(id, a_count);
}

void PrefillHelper::CacheAndPrefillAsync(int32_t a_tid, int32_t a_highPriorityCount, int32_t a_lowPriorityCount) {
  if (tid::IsNull(a_tid)) return;
  Prefill& state = ThePrefill();
  // Keeps an existing count, which the next line can raise but not lower: 3 pending and 2
  // requested stays 3.
  const auto [high, isNew] = state.prefillCount.try_emplace(a_tid, a_highPriorityCount);
  high->second = std::max(high->second, a_highPriorityCount);

  const auto low = state.lowPriorityPrefillCount.find(a_tid);
  if (low != state.lowPriorityPrefillCount.end()) {
    low->second = std::max(low->second, a_lowPriorityCount);
    // A low count has a purpose only above the high one: a low count of 5 is dropped once the high
    // count reaches 5.
    if (high->second >= low->second) state.lowPriorityPrefillCount.erase(low);
    return;
  }
  if (a_lowPriorityCount > high->second) state.lowPriorityPrefillCount.emplace(a_tid, a_lowPriorityCount);
  if (!isNew) return;
  if (AssetPort::Get().IsAssetCached(a_tid)) {
    PrefillAsync(a_tid);
  } else {
    state.cacheQueue.push_back(a_tid);
    CheckAsyncCache();
  }
}

void PrefillHelper::CacheAndPrefillAsync(std::span<const int32_t> a_tidList, int32_t a_highPriorityCount,
                                         int32_t a_lowPriorityCount) {
  for (const int32_t id : a_tidList) CacheAndPrefillAsync(id, a_highPriorityCount, a_lowPriorityCount);
}

void PrefillHelper::PrefillAsync(SceneObject* a_prefab, int32_t a_highPriorityCount, int32_t a_lowPriorityCount,
                                 FlushMethod a_flushMethod) {
  if (!a_prefab || a_prefab->Destroyed()) return;
  const int32_t id = TemplateID::IdOf(a_prefab->Get<TemplateID>());
  if (tid::IsNull(id)) return;
  if (!AssetPort::Get().IsAssetCached(id)) {
    // Caches the given object itself, so that the request below finds the template and need not
    // load it by id.
    AssetPort::Get().AddToCache(a_prefab, a_flushMethod);
    Precache(a_prefab, true);
  }
  CacheAndPrefillAsync(id, a_highPriorityCount, a_lowPriorityCount);
}

// Holds back new batches only; templates that are already cached still fill their pools. If a
// batch is running when the last delay ends, the counter stays at 1 and the end of the batch
// starts the next one. A surplus call with false at 0 is ignored.
void PrefillHelper::DelayAsyncCacheAndPrefill(bool a_delay) {
  if (a_delay) {
    ++ThePrefill().asyncCaching;
  } else if (ThePrefill().asyncCaching > 0 && --ThePrefill().asyncCaching == 0) {
    CheckAsyncCache();
  }
}

int32_t PrefillHelper::GetPrefillCount(int32_t a_tid) {
  const GameObjectPool* pool = GameObjectPool::GetPool(a_tid);
  // The maximum, not the sum, since requested counts include existing copies: 3 in the pool and 5
  // requested gives 5.
  return std::max({CountOf(ThePrefill().prefillCount, a_tid), CountOf(ThePrefill().lowPriorityPrefillCount, a_tid),
                   pool ? pool->CountAll() : 0});
}

PrefillHelper::Priority PrefillHelper::CurrentPriority() {
  return ThePrefill().priority;
}
void PrefillHelper::SetCurrentPriority(Priority a_priority) {
  // A change selects the other queue, which may hold work that no routine is processing.
  if (std::exchange(ThePrefill().priority, a_priority) != a_priority) CheckAsyncPrefill();
}

bool PrefillHelper::Caching() {
  return ThePrefill().caching > 0;
}
bool PrefillHelper::AsyncCaching() {
  return ThePrefill().asyncCaching > 0 || ThePrefill().isPrefilling;
}

// Visits the components from last to first. Accepts null, so callers can pass the result of a load
// unchecked.
void PrefillHelper::Precache(const SceneObject* a_obj, bool a_async) {
  if (!a_obj) return;
  for (IPrecache* component : std::views::reverse(a_obj->GetAllInChildren<IPrecache>(true))) {
    Guarded(a_obj, "OnPrecache", [&] { component->OnPrecache(a_async); });
  }
}

// Loads one batch at a time. Requests that arrive meanwhile form the next batch.
void PrefillHelper::CheckAsyncCache() {
  Prefill& state = ThePrefill();
  if (state.asyncCaching > 0 || state.cacheQueue.empty()) return;
  // Raised before the load starts, so that requests made by the callbacks stay in cacheQueue for
  // the next batch.
  ++state.asyncCaching;
  const auto onCached = [](int a_tid, EngineObject* a_obj, int, int) {
    if (!ThePrefill().prefillCount.contains(a_tid)) return;  // CacheAndPrefill has already prepared it
    {
      const CachingScope scope;
      Precache(As<SceneObject>(a_obj), true);
    }
    PrefillAsync(a_tid);
  };
  const auto onComplete = [] {
    if (--ThePrefill().asyncCaching == 0) CheckAsyncCache();
  };
  AssetPort::Get().CacheAssetsAsync(std::exchange(state.cacheQueue, {}), 1, onComplete, onCached,
                                    ASYNC_CACHE_THREAD_TIME_MS, LoadPriority::High, FlushMethod::Remove);
}

void PrefillHelper::PrefillAsync(int32_t a_tid) {
  Prefill& state = ThePrefill();
  if (std::ranges::find(state.prefillQueue, a_tid) != state.prefillQueue.end()) return;
  state.prefillQueue.push_back(a_tid);
  if (state.lowPriorityPrefillCount.contains(a_tid)) state.lowPriorityPrefillQueue.push_back(a_tid);
  if (!state.isPrefilling) Runnable::Run(PrefillAsyncCR(), "AsyncPrefill");
}

// Can start the routine at Low priority with only high requests waiting; it then ends at once, and
// those requests wait for High.
void PrefillHelper::CheckAsyncPrefill() {
  const Prefill& state = ThePrefill();
  const bool hasWork =
      !state.prefillQueue.empty() || (state.priority == Priority::Low && !state.lowPriorityPrefillQueue.empty());
  if (hasWork && !state.isPrefilling) Runnable::Run(PrefillAsyncCR(), "AsyncPrefill");
}

// Evaluated anew on each pass of the routine, so a change of priority takes effect without a
// restart.
static std::vector<int32_t>& CurrentPrefillQueue() {
  return ThePrefill().priority == PrefillHelper::Priority::Low ? ThePrefill().lowPriorityPrefillQueue
                                                               : ThePrefill().prefillQueue;
}

Routine PrefillHelper::PrefillAsyncCR() {
  // Covers the waits between frames too, which keeps a second routine from starting.
  const Busy running(ThePrefill().isPrefilling);
  while (!CurrentPrefillQueue().empty()) {
    PrefillSome();
    // During a load, waits one more frame even if the queue is empty, so that templates arriving
    // by then are filled by this routine.
    if (ThePrefill().asyncCaching == 0 && CurrentPrefillQueue().empty()) break;
    co_await NextFrame();
  }
}

// Starts with the newest request.
void PrefillHelper::PrefillSome() {
  const CachingScope scope;
  Prefill& state = ThePrefill();
  const bool isLow = state.priority == Priority::Low;
  const int64_t threadTime = isLow ? ASYNC_LOW_PRIORITY_PREFILL_THREAD_TIME_MS : ASYNC_PREFILL_THREAD_TIME_MS;
  // Several requests in a frame each start immediately. Together they must not exceed the time limit of the frame.
  if (std::exchange(state.frame, Clock::Frame()) != Clock::Frame()) state.work.Reset();
  state.work.Start();
  std::vector<int32_t>& queue = CurrentPrefillQueue();
  // The time is checked only between templates, so one large pool can exceed the limit. If an
  // earlier call in this frame took 30 of 50 ms, 20 ms remain.
  while (!queue.empty() && state.work.Milliseconds() < threadTime) {
    const int32_t id = queue.back();
    queue.pop_back();
    if (isLow) std::erase(state.prefillQueue, id);
    const auto count = (isLow ? state.lowPriorityPrefillCount : state.prefillCount).extract(id);
    if (!count) continue;
    // The low count is the larger one and also meets the high request: with 2 and 5, the pool is
    // filled to 5 and both entries are gone.
    if (isLow) state.prefillCount.erase(id);
    GameObjectPool::PrefillPool(id, count.mapped());
  }
  state.work.Stop();
}

}  // namespace qorv
