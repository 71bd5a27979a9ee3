// One worker thread that runs background tasks in their order, and hands them back to the main thread, which completes
// them. The currency ledger, the catalog and the native store own one each. Whoever starts it stops it before the
// program ends, while routines still run.
#pragma once

#include <atomic>

#include "foundation/threads/Signal.h"
#include "foundation/threads/SyncQueue.h"
#include "foundation/threads/Thread.h"
#include "platform/tasks/BackgroundTask.h"

namespace qorv {

class TaskProcessor final : public Object {
  QORV_TYPE(TaskProcessor, Object)
 public:
  TaskProcessor();
  ~TaskProcessor() override;

  void Start();  // once
  // Waits until all that was added is processed.
  void Stop();
  bool IsActive() const { return m_isActive; }

  void AddTask(const Ref<BackgroundTask>& a_task);
  // Takes back what the worker has done; called in every frame.
  void Update();
  // Tasks of any processor that were not taken back yet; for tests that stop the clock meanwhile.
  static int UnderWay();
  static bool HasNews();  // one of them is processed
  // While it lives, one of them waits for the player, and is not counted.
  struct Pause {
    Pause();
    ~Pause();
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;
  };
  static bool WaitsForPlayer();

 private:
  void ThreadProc();

  std::atomic<int> m_underWay = 0;
  Signal m_addedTaskEvent;
  Signal m_completedTaskEvent;
  Signal m_stopProcessingEvent;
  SyncQueue<Ref<BackgroundTask>> m_pendingTasks;
  SyncQueue<Ref<BackgroundTask>> m_completedTasks;
  std::atomic<bool> m_isActive = false;
  Thread processThread;  // last, so that it ends before the others go
};

}  // namespace qorv
