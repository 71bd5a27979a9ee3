/*
 * Checks that TaskProcessor runs tasks in order on its own thread and completes them on the main
 * thread. A task goes through PreProcess(), Process() on the worker, and then the routine
 * Complete(). NotedTask records these steps in lists owned by the fixture and checks the thread it
 * is on. Since the worker runs in real time and frames in test time, tests either poll with
 * WaitFor() or call Stop(), which waits for the queued tasks.
 */
#include "platform/tasks/TaskProcessor.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "driver/TestClock.h"
#include "engine/device/NativeBridge.h"
#include "engine/frame/MainThread.h"
#include "platform/instances/Singleton.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using Notes = std::vector<std::string>;

class NotedTask final : public BackgroundTask {
 public:
  NotedTask(std::string a_name, Notes& a_processed, Notes& a_completed)
      : m_name(std::move(a_name)), m_processed(a_processed), m_completed(a_completed) {}
  // The last reference must be released on the main thread, not by the worker.
  ~NotedTask() override { EXPECT_TRUE(MainThread::IsCurrent()); }

  void PreProcess() override { EXPECT_TRUE(MainThread::IsCurrent()); }
  void Process() override {
    m_processed.push_back(m_name + " on " + Thread::CurrentName());
    if (m_name == "broken") throw std::runtime_error("no disk");
  }
  Routine Complete() override {
    m_completed.push_back(m_name);
    co_await NextFrame();
    // Reached only if another frame runs after Complete() has started.
    m_completed.push_back(m_name + " ended");
  }

 private:
  std::string m_name;
  Notes& m_processed;
  Notes& m_completed;
};

}  // namespace

// Saves data in a background task, and waits for it when the program quits.
class Savings final : public MonoSingleton<Savings> {
  QORV_TYPE(Savings, MonoSingleton<Savings>)
 public:
  bool DestroyGameObjectOnQuit() const override { return true; }
  void OnQuit() override {
    MonoSingleton::OnQuit();
    // Has to be set before the program quits, because calling an empty std::function throws.
    onQuit();
  }
  std::function<void()> onQuit;
};
QORV_DESCRIBE(Savings) {}

namespace {

struct TaskProcessorTest : testing::Test {
  Ref<NotedTask> Add(std::string a_name) {
    Ref<NotedTask> task = New<NotedTask>(std::move(a_name), processed, completed);
    processor->AddTask(task);
    return task;
  }
  // Runs frames until a_test returns true. The worker thread needs real time.
  void WaitFor(const std::function<bool()>& a_test) {
    // Frames let the main thread complete tasks, and the sleep gives the worker time. After 10000
    // rounds, at least ten seconds, the check below fails instead of hanging.
    for (int i = 0; i < 10000 && !a_test(); ++i) {
      clock.Frames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(a_test());
  }

  TestClock clock;
  LogLines lines;
  Notes processed, completed;
  // Declared last and so destroyed first, while the lists its tasks write to still exist.
  Ref<TaskProcessor> processor = New<TaskProcessor>();
};

TEST_F(TaskProcessorTest, ContinuesAfterFailedTask) {
  processor->Start();
  EXPECT_TRUE(processor->IsActive());
  const Ref<NotedTask> first = Add("first"), broken = Add("broken"), third = Add("third");
  WaitFor([&] { return third->IsComplete(); });
  EXPECT_TRUE(first->IsComplete());
  // A task that throws is logged and never becomes complete, but the worker goes on with the next
  // one.
  EXPECT_FALSE(broken->IsComplete());
  EXPECT_EQ(lines.Count("no disk"), 1u);

  Add("fourth");
  processor->Stop();
  EXPECT_FALSE(processor->IsActive());
  // Reading the list is free of races here, because Stop() has waited for the worker.
  EXPECT_EQ(processed, (Notes{"first on TaskProcessor", "broken on TaskProcessor", "third on TaskProcessor",
                              "fourth on TaskProcessor"}));
  ASSERT_FALSE(completed.empty());
  EXPECT_EQ(completed.back(), "fourth");  // Stop() has started its Complete()
  completed.pop_back();
  EXPECT_LT(std::ranges::find(completed, "first"), std::ranges::find(completed, "third"));
  clock.Frames(2);
  EXPECT_EQ(completed.back(), "fourth ended");
}

class EmptyTask final : public BackgroundTask {
  void Process() override {}
  // An empty routine has no step to run, yet the task still has to become complete.
  Routine Complete() override { return {}; }
};

TEST_F(TaskProcessorTest, CompletesTaskInNextFrame) {
  // Makes attaching the worker thread fail. This is logged once, and the task is processed all the
  // same.
  NativeBridge::SetAttachCode(7);
  processor->Start();
  const Ref<EmptyTask> task = New<EmptyTask>();
  processor->AddTask(task);
  processor->Stop();
  EXPECT_FALSE(task->IsComplete());
  clock.Frames(1);
  EXPECT_TRUE(task->IsComplete());
  EXPECT_EQ(lines.Count("AttachCurrentThread failed with code 7"), 1u);
  // A processor cannot be started again after Stop().
  EXPECT_THROW(processor->Start(), std::logic_error);
}

TEST_F(TaskProcessorTest, CompletesTasksWhenProgramQuits) {
  processor->Start();
  Savings* first = Savings::Instance();
  const auto note = [this] { completed.push_back("posted"); };
  first->onQuit = [&] {
    // join() makes sure that the callback is posted before the tasks are added. It still comes
    // last in the result, as Stop() completes the tasks directly.
    std::thread([&] { MainThread::Post(note); }).join();
    for (const char* name : {"one", "two", "three"}) Add(name);
    processor->Stop();
  };
  FrameLoop::Finish();
  // There are no "ended" entries, since no frame follows to resume the routines.
  EXPECT_EQ(completed, (Notes{"one", "two", "three", "posted"}));
}

// Has no expectations: destroying a started processor with a task in it must neither hang nor
// crash.
TEST_F(TaskProcessorTest, EndsWithoutStop) {
  processor->Start();
  processor->AddTask(New<EmptyTask>());
}

}  // namespace
}  // namespace qorv
