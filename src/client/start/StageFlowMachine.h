// Runs stages, each of which is a routine over several frames: in dependency mode each as soon as all that it depends
// on have finished, else one after the other. When nothing is left it says so once. The client starts with one.
//
//   machine->AddStages(stages);
//   machine->OnAllStagesCompleteEvent.Add(this, &QorvSimClient::OnGameInitFinished);
//   machine->StartProcessing();
#pragma once

#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "foundation/events/Event.h"
#include "foundation/types/Enum.h"

namespace qorv {

class LogSubSystem;

class StageFlowMachine : public Object {
  QORV_TYPE(StageFlowMachine, Object)
 public:
  static LogSubSystem& SubSys;

  class FlowStage : public Object {
    QORV_TYPE(FlowStage, Object)
   public:
    static LogSubSystem& SubSys;
    enum class ProcessState : int32_t { Unregistered, Waiting, Queued, Running, Finished };

    ProcessState State() const { return m_state; }
    bool IsInState(ProcessState a_state) const { return m_state == a_state; }

    // False for none, and for one that is there already.
    bool AddDependency(FlowStage* a_stage);
    bool RemoveDependency(FlowStage* a_stage);
    bool SetDependencies(const std::vector<Ref<FlowStage>>& a_stages);  // beside earlier ones
    bool TransferDependency(FlowStage* a_oldDep, FlowStage* a_newDep);
    // One that no machine has counts as finished.
    bool AreDependenciesFinished() const;

    float RunTime() const;
    float WaitTime() const;
    float TotalCompletionTime() const;
    std::string ToString() const override;
    std::string GetDependencyListString() const;

   protected:
    // A stage ends only by MarkComplete: one whose routine ends without it stays for ever, and with it the machine.
    virtual Routine ProcessingRoutine() = 0;
    void MarkComplete();
    // Runs again from its first step.
    void MarkWaitAgain(std::optional<int32_t> a_waitingIndex);
    void MarkWaitAgainFront() { MarkWaitAgain(0); }

   private:
    friend class StageFlowMachine;
    void Initialize(StageFlowMachine& a_processor);
    void StartProcessing();

    StageFlowMachine* m_flowMachine = nullptr;
    // Real seconds; 0: not yet.
    float m_stageFirstInitTime = 0;
    float m_stageInitTime = 0;
    float m_stageStartProcessTime = 0;
    float m_stageCompleteTime = 0;
    std::vector<Ref<FlowStage>> m_stageDependencies;
    ProcessState m_state = ProcessState::Unregistered;
  };
  using Stages = std::vector<Ref<FlowStage>>;

  explicit StageFlowMachine(bool a_useDependencies) : m_useDependencies(a_useDependencies) {}
  ~StageFlowMachine() override;

  // Refuse none, an index outside of the list, and a stage that waits or runs already.
  bool AddStages(const Stages& a_stages);
  bool AddStage(const Ref<FlowStage>& a_stage, std::optional<int32_t> a_waitingIndex, bool a_checkStageIfRunning);
  bool AddStageAtFront(const Ref<FlowStage>& a_stage) { return AddStage(a_stage, 0, true); }
  bool AddStageAtEnd(const Ref<FlowStage>& a_stage) { return AddStage(a_stage, std::nullopt, true); }
  void TransferDependency(FlowStage* a_currentDep, FlowStage* a_newDep, bool a_checkStages);

  void StartProcessing();  // once
  // Starts what can start. Throws when the stages that are left wait for each other.
  void CheckStages();

  const Stages& WaitingStages() const { return m_waitingStages; }
  const Stages& RunningStages() const { return m_runningStages; }
  bool IsRunning() const { return m_isRunning; }
  int32_t TotalStagesRun() const { return m_totalStagesRun; }
  float TotalRunTime() const;

  Event<StageFlowMachine*> OnAllStagesCompleteEvent;

 private:
  void CheckStagesWithDependencies();
  void CheckStagesSequential();
  void RunQueuedStages();
  void AllStagesComplete();
  void OnStageComplete(FlowStage& a_stage);
  void OnStageWaitAgain(FlowStage& a_stage, std::optional<int32_t> a_waitingIndex);

  const bool m_useDependencies;
  bool m_isRunning = false;
  bool m_runningQueuedStages = false;  // a stage may end within its first step
  float m_startTime = 0;
  float m_endTime = 0;
  int32_t m_totalStagesRun = 0;
  Stages m_waitingStages;
  std::deque<Ref<FlowStage>> m_queuedStages;
  Stages m_runningStages;
};
QORV_ENUM(StageFlowMachine::FlowStage::ProcessState)

}  // namespace qorv
