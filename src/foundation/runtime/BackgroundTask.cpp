#include "foundation/runtime/BackgroundTask.h"

#include "engine/types/Describe.h"
#include "foundation/runtime/Runnable.h"

namespace qorv {

QORV_DESCRIBE(BackgroundTask) {}

void BackgroundTask::Finish() {
  Runnable::Run(FinishCR(this), "TaskFinish");
}

Routine BackgroundTask::FinishCR(Ref<BackgroundTask> a_task) {
  co_await Done(Runnable::Run(CompleteCR(a_task), "TaskFinishCallback"));
  a_task->m_isComplete = true;
}

// Keeps the task as long as its routine runs.
Routine BackgroundTask::CompleteCR(Ref<BackgroundTask> a_task) {
  co_await Through(a_task->Complete());
}

}  // namespace qorv
