#include "client/start/StageFlowMachine.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "foundation/types/Describe.h"

namespace qorv {
namespace {

using testing::HasSubstr;
using FlowStage = StageFlowMachine::FlowStage;

// Records when it is started. a_manner: "waits" takes one frame, "twice" runs a second time, "never" does not complete.
class TestStage final : public FlowStage {
  QORV_TYPE(TestStage, FlowStage)
 public:
  TestStage(std::string a_name, std::string& a_told, std::string a_manner = "")
      : m_name(std::move(a_name)), m_told(a_told), m_manner(std::move(a_manner)) {}

 protected:
  Routine ProcessingRoutine() override {
    m_told += m_name;
    if (m_manner == "waits") co_await NextFrame();
    if (m_manner == "twice") {
      m_manner.clear();
      MarkWaitAgainFront();
      co_return;
    }
    if (m_manner != "never") MarkComplete();
  }

 private:
  const std::string m_name;
  std::string& m_told;
  std::string m_manner;
};
QORV_DESCRIBE(TestStage) {}

struct StageFlowMachineTest : testing::Test {
  Ref<TestStage> Stage(const char* a_name, const char* a_manner = "") { return New<TestStage>(a_name, told, a_manner); }
  Ref<StageFlowMachine> Machine(bool a_useDependencies = true) {
    const auto machine = New<StageFlowMachine>(a_useDependencies);
    machine->OnAllStagesCompleteEvent.Add(nullptr, [this](StageFlowMachine*) { told += "!"; });
    return machine;
  }
  TestClock clock;
  std::string told;
};

}  // namespace

TEST_F(StageFlowMachineTest, StartsStagesAfterTheirDependencies) {
  const auto a = Stage("a"), b = Stage("b", "waits"), c = Stage("c"), d = Stage("d"), stranger = Stage("?");
  c->SetDependencies({a, stranger});
  d->SetDependencies({b, c});
  const auto machine = Machine();
  EXPECT_TRUE(machine->AddStages({d, c, b, a}));
  EXPECT_FALSE(machine->AddStage(a, std::nullopt, false));
  EXPECT_FALSE(machine->AddStage(stranger, 5, false));
  machine->StartProcessing();
  EXPECT_EQ(told, "bac");  // c starts without waiting for another frame
  clock.Frames(1);
  EXPECT_EQ(told, "bacd!");
  EXPECT_EQ(machine->TotalStagesRun(), 4);
}

TEST_F(StageFlowMachineTest, StagesCanRestartOrBlockOthers) {
  const auto a = Stage("a", "twice"), b = Stage("b", "never"), c = Stage("c");
  b->AddDependency(a.Get());
  c->AddDependency(b.Get());
  const auto machine = Machine();
  machine->AddStages({a, b, c});
  machine->StartProcessing();
  clock.Frames(3);
  EXPECT_EQ(told, "aab");
  EXPECT_TRUE(b->IsInState(FlowStage::ProcessState::Running));
  machine->TransferDependency(b.Get(), a.Get(), true);
  EXPECT_EQ(told, "aabc");
}

TEST_F(StageFlowMachineTest, RunsStagesSequentiallyWithoutDependencies) {
  const auto machine = Machine(false);
  machine->AddStages({Stage("a", "waits"), Stage("b")});
  machine->StartProcessing();
  EXPECT_EQ(told, "a");
  clock.Frames(1);
  EXPECT_EQ(told, "ab!");
  Machine()->StartProcessing();
  EXPECT_EQ(told, "ab!!");  // a machine without stages completes immediately
}

TEST_F(StageFlowMachineTest, ReportsCircularDependencies) {
  const auto a = Stage("a"), b = Stage("b");
  a->AddDependency(b.Get());
  b->AddDependency(a.Get());
  const auto machine = Machine();
  machine->AddStages({a, b});
  try {
    machine->StartProcessing();
    ADD_FAILURE();
  } catch (const std::logic_error& error) {
    EXPECT_THAT(error.what(), HasSubstr("invalid/circular"));
    EXPECT_THAT(error.what(), HasSubstr("TestStage"));
  }
  a->RemoveDependency(b.Get());
}

}  // namespace qorv
