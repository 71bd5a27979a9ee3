// A piece of work that would hold up the main thread: reading and writing databases and files, calls into the store.
// See TaskProcessor.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class BackgroundTask : public Object {
  QORV_TYPE(BackgroundTask, Object)
 public:
  // Complete() has run to its end.
  bool IsComplete() const { return m_isComplete; }

  virtual void PreProcess() {}  // when it is handed over, on the thread that does so
  // On the worker. An error that leaves it is logged, and the task never completes: who waits for it catches its own.
  virtual void Process() = 0;
  virtual Routine Complete() = 0;  // on the main thread

  // Runs Complete.
  void Finish();

 protected:
  BackgroundTask() = default;

 private:
  friend class TaskProcessor;
  static Routine FinishCR(Ref<BackgroundTask> a_task);
  static Routine CompleteCR(Ref<BackgroundTask> a_task);

  bool m_isComplete = false;
  bool m_hasFailed = false;
};

}  // namespace qorv
