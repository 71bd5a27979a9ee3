// Runs a list of stages. Each stage is a coroutine that can take several frames. With a_useDependencies, each stage
// starts as soon as its dependencies have finished. Otherwise, the stages run one after another. Raises
// OnAllStagesCompleteEvent at the end.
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

    // Returns false if a_stage is null or already a dependency.
    bool AddDependency(FlowStage* a_stage);
    bool RemoveDependency(FlowStage* a_stage);
    bool SetDependencies(const std::vector<Ref<FlowStage>>& a_stages);  // keeps existing dependencies
    bool TransferDependency(FlowStage* a_oldDep, FlowStage* a_newDep);
    // A dependency that was not added to any machine counts as finished.
    bool AreDependenciesFinished() const;

    float RunTime() const;
    float WaitTime() const;
    float TotalCompletionTime() const;
    std::string ToString() const override;
    std::string GetDependencyListString() const;

   protected:
    // Must call MarkComplete at the end. Otherwise the stage and the machine never finish.
    virtual Routine ProcessingRoutine() = 0;
    void MarkComplete();
    // Adds the stage to the waiting stages again. It will restart from the beginning.
    void MarkWaitAgain(std::optional<int32_t> a_waitingIndex);
    void MarkWaitAgainFront() { MarkWaitAgain(0); }

   private:
    friend class StageFlowMachine;
    void Initialize(StageFlowMachine& a_processor);
    void StartProcessing();

    StageFlowMachine* m_flowMachine = nullptr;
    // Real time in seconds; 0: not reached yet.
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

  // Return false if a stage is null or already added, or if the index is invalid.
  bool AddStages(const Stages& a_stages);
  bool AddStage(const Ref<FlowStage>& a_stage, std::optional<int32_t> a_waitingIndex, bool a_checkStageIfRunning);
  bool AddStageAtFront(const Ref<FlowStage>& a_stage) { return AddStage(a_stage, 0, true); }
  bool AddStageAtEnd(const Ref<FlowStage>& a_stage) { return AddStage(a_stage, std::nullopt, true); }
  void TransferDependency(FlowStage* a_currentDep, FlowStage* a_newDep, bool a_checkStages);

  void StartProcessing();  // only the first call has an effect
  // Starts all stages that are ready. Throws std::logic_error if the remaining stages wait for each other.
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
  bool m_runningQueuedStages = false;  // true while stages are started, because a stage can complete immediately
  float m_startTime = 0;
  float m_endTime = 0;
  int32_t m_totalStagesRun = 0;
  Stages m_waitingStages;
  std::deque<Ref<FlowStage>> m_queuedStages;
  Stages m_runningStages;
};
QORV_ENUM(StageFlowMachine::FlowStage::ProcessState)

}  // namespace qorv
