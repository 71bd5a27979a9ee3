// A worker thread that runs background tasks one after another. The main thread then completes them. The currency
// ledger, the catalog and the native store have one each. The owner must call Stop() before the program ends, while
// routines still run.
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

  void Start();  // must be called at most once
  // Blocks until all tasks have been processed.
  void Stop();
  bool IsActive() const { return m_isActive; }

  void AddTask(const Ref<BackgroundTask>& a_task);
  // Completes the tasks that the worker has processed. Called in every frame.
  void Update();
  // The number of tasks of all processors that are not completed yet. For tests, which stop the clock meanwhile.
  static int UnfinishedCount();
  static bool HasProcessed();  // true if one of these tasks has been processed
  // While such an object exists, a task is waiting for the player, and UnfinishedCount() does not count it.
  struct Pause {
    Pause();
    ~Pause();
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;
  };
  static bool WaitsForPlayer();

 private:
  void ThreadProc();

  std::atomic<int> m_unfinished = 0;
  Signal m_addedTaskEvent;
  Signal m_completedTaskEvent;
  Signal m_stopProcessingEvent;
  SyncQueue<Ref<BackgroundTask>> m_pendingTasks;
  SyncQueue<Ref<BackgroundTask>> m_completedTasks;
  std::atomic<bool> m_isActive = false;
  Thread processThread;  // last member, so that the thread ends before the other members are destroyed
};

}  // namespace qorv
