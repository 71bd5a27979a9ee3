// Prepares scene objects before they are needed: loads their templates and fills their pools with idle copies,
// immediately or spread over several frames. Asynchronous requests have two counts. The first is filled outside fights.
// The second, if it is larger, is filled during fights, at a lower rate. Main thread only.
#pragma once

#include <cstdint>
#include <span>

namespace qorv {

class Routine;
class SceneObject;
enum class FlushMethod;

class PrefillHelper {
 public:
  // Time limits per frame. At least one template is processed in each frame.
  static constexpr int64_t ASYNC_CACHE_THREAD_TIME_MS = 50;
  static constexpr int64_t ASYNC_PREFILL_THREAD_TIME_MS = 50;
  static constexpr int64_t ASYNC_LOW_PRIORITY_PREFILL_THREAD_TIME_MS = 8;

  enum class Priority { High, Low };

  // Prepares the template immediately, and includes pending asynchronous requests for it.
  static void CacheAndPrefill(int32_t a_tid, int32_t a_count);
  static void CacheAndPrefill(int32_t a_tid, int32_t a_count, bool a_async);
  static void CacheAndPrefill(std::span<const int32_t> a_tidList, int32_t a_count);

  static void CacheAndPrefillAsync(int32_t a_tid, int32_t a_highPriorityCount, int32_t a_lowPriorityCount);
  static void CacheAndPrefillAsync(std::span<const int32_t> a_tidList, int32_t a_highPriorityCount,
                                   int32_t a_lowPriorityCount);
  // For a template that is already loaded.
  static void PrefillAsync(SceneObject* a_prefab, int32_t a_highPriorityCount, int32_t a_lowPriorityCount,
                           FlushMethod a_flushMethod);
  // Suspends asynchronous loading until each call with true has been followed by one with false.
  static void DelayAsyncCacheAndPrefill(bool a_delay);

  // Returns the number of copies that exist or have been requested.
  static int32_t GetPrefillCount(int32_t a_tid);

  // Low during fights.
  static Priority CurrentPriority();
  static void SetCurrentPriority(Priority a_priority);

  static bool Caching();       // true during the preparation of a template
  static bool AsyncCaching();  // true if work is pending or suspended

 private:
  static void Precache(const SceneObject* a_obj, bool a_async);
  static void PrefillAsync(int32_t a_tid);
  static void CheckAsyncCache();
  static void CheckAsyncPrefill();
  static Routine PrefillAsyncCR();
  static void PrefillSome();
};

}  // namespace qorv
