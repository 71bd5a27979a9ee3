#include "platform/tasks/TaskProcessor.h"

#include "engine/device/NativeBridge.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

QORV_DESCRIBE(TaskProcessor) {}

TaskProcessor::TaskProcessor() : processThread("TaskProcessor", [this] { ThreadProc(); }) {}

static std::atomic<int> s_unfinished = 0;
static std::atomic<int> s_processed = 0;
static std::atomic<int> s_pauses = 0;

int TaskProcessor::UnfinishedCount() {
  return s_unfinished;
}
bool TaskProcessor::HasProcessed() {
  return s_processed > 0;
}
TaskProcessor::Pause::Pause() {
  ++s_pauses;
  --s_unfinished;
}
TaskProcessor::Pause::~Pause() {
  --s_pauses;
  ++s_unfinished;
}
bool TaskProcessor::WaitsForPlayer() {
  return s_pauses > 0;
}

TaskProcessor::~TaskProcessor() {
  s_unfinished -= m_unfinished;
  m_stopProcessingEvent.Set();
}

void TaskProcessor::Start() {
  processThread.Start();
  Runnable::Instance();  // creates Runnable, which raises OnUpdate
  Runnable::OnUpdate.Add(this, &TaskProcessor::Update);
  m_isActive = true;
}

void TaskProcessor::Stop() {
  m_isActive = false;
  m_stopProcessingEvent.Set();
  processThread.Join();
  Runnable::OnUpdate.Remove(this, &TaskProcessor::Update);
  Update();
}

void TaskProcessor::AddTask(const Ref<BackgroundTask>& a_task) {
  a_task->PreProcess();
  ++m_unfinished;
  ++s_unfinished;
  m_pendingTasks.LockEnqueue(a_task);
  m_addedTaskEvent.Set();
}

void TaskProcessor::ThreadProc() {
  if (const int code = NativeBridge::AttachThread()) {
    static LogSubSystem& SubSys = LogSubSystem::Create("TaskProcessor", LogLevel::All);
    log::Final(SubSys.Error() + "AttachCurrentThread failed with code " + code);
  }
  // Tasks that were added before Stop() are processed before the thread ends.
  while (Signal::WaitAny({&m_addedTaskEvent, &m_stopProcessingEvent}) == 0) {
    while (Ref<BackgroundTask> task = m_pendingTasks.LockDequeue()) {
      task->m_hasFailed = !Guarded(task.Get(), "a background task", [&] { task->Process(); });
      m_completedTasks.LockEnqueue(std::move(task));  // moved, so that the task is never destroyed on this thread
      ++s_processed;
      m_completedTaskEvent.Set();
    }
  }
  NativeBridge::DetachThread();
}

void TaskProcessor::Update() {
  if (!m_completedTaskEvent.Test()) return;
  while (const Ref<BackgroundTask> task = m_completedTasks.LockDequeue()) {
    --m_unfinished;
    --s_unfinished;
    --s_processed;
    if (!task->m_hasFailed) task->Finish();
  }
}

}  // namespace qorv
