// Work that would block the main thread, such as accessing databases, files and the native store. Run it with a
// TaskProcessor.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class BackgroundTask : public Object {
  QORV_TYPE(BackgroundTask, Object)
 public:
  // True once Complete() has finished.
  bool IsComplete() const { return m_isComplete; }

  virtual void PreProcess() {}  // called by AddTask, on the calling thread
  // Called on the worker thread. If it throws, the exception is logged and Complete() is never called, so tasks that
  // others wait for must catch their own exceptions.
  virtual void Process() = 0;
  virtual Routine Complete() = 0;  // called on the main thread after Process()

  // Runs Complete() as a routine.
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
