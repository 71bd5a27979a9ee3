// Makes scene objects ready before they are needed: loads their templates and fills their pools with idle copies, at
// once or spread over frames. Asynchronous requests say two counts: one that is filled outside of fights, and a larger
// one for templates that are worth the time during a fight too. Main thread only.
#pragma once

#include <cstdint>
#include <span>

namespace qorv {

class Routine;
class SceneObject;
enum class FlushMethod;

class PrefillHelper {
 public:
  // How long the work of one frame may take. One template is filled in any case.
  static constexpr int64_t ASYNC_CACHE_THREAD_TIME_MS = 50;
  static constexpr int64_t ASYNC_PREFILL_THREAD_TIME_MS = 50;
  static constexpr int64_t ASYNC_LOW_PRIORITY_PREFILL_THREAD_TIME_MS = 8;

  enum class Priority { High, Low };

  // At once; takes over what waits for the template.
  static void CacheAndPrefill(int32_t a_tid, int32_t a_count);
  static void CacheAndPrefill(int32_t a_tid, int32_t a_count, bool a_async);
  static void CacheAndPrefill(std::span<const int32_t> a_tidList, int32_t a_count);

  static void CacheAndPrefillAsync(int32_t a_tid, int32_t a_highPriorityCount, int32_t a_lowPriorityCount);
  static void CacheAndPrefillAsync(std::span<const int32_t> a_tidList, int32_t a_highPriorityCount,
                                   int32_t a_lowPriorityCount);
  // For a template that is loaded already.
  static void PrefillAsync(SceneObject* a_prefab, int32_t a_highPriorityCount, int32_t a_lowPriorityCount,
                           FlushMethod a_flushMethod);
  // Holds asynchronous loading back until each call with true was followed by one with false.
  static void DelayAsyncCacheAndPrefill(bool a_delay);

  // How many copies there are or will be.
  static int32_t GetPrefillCount(int32_t a_tid);

  // Low while a fight goes on.
  static Priority CurrentPriority();
  static void SetCurrentPriority(Priority a_priority);

  static bool Caching();       // something is being loaded or filled right now
  static bool AsyncCaching();  // some of it is still to come, or held back

 private:
  static void Precache(const SceneObject* a_obj, bool a_async);
  static void PrefillAsync(int32_t a_tid);
  static void CheckAsyncCache();
  static void CheckAsyncPrefill();
  static Routine PrefillAsyncCR();
  static void PrefillSome();
};

}  // namespace qorv
