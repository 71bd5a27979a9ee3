#include "platform/tasks/BackgroundTask.h"

#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(BackgroundTask) {}

void BackgroundTask::Finish() {
  Runnable::Run(FinishCR(this), "TaskFinish");
}

Routine BackgroundTask::FinishCR(Ref<BackgroundTask> a_task) {
  co_await Done(Runnable::Run(CompleteCR(a_task), "TaskFinishCallback"));
  a_task->m_isComplete = true;
}

// a_task keeps the task alive while the routine runs.
Routine BackgroundTask::CompleteCR(Ref<BackgroundTask> a_task) {
  co_await Through(a_task->Complete());
}

}  // namespace qorv
