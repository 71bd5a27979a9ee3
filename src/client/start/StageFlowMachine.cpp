#include "client/start/StageFlowMachine.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/Busy.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "platform/tasks/Runnable.h"

namespace qorv {

using FlowStage = StageFlowMachine::FlowStage;
using ProcessState = FlowStage::ProcessState;

QORV_DESCRIBE(StageFlowMachine) {}
QORV_DESCRIBE(StageFlowMachine::FlowStage) {
  type.In<StageFlowMachine>();
}
QORV_DESCRIBE_ENUM(StageFlowMachine::FlowStage::ProcessState) {
  QORV_MEMBERS(StageFlowMachine::FlowStage::ProcessState, Unregistered, Waiting, Queued, Running, Finished);
}

LogSubSystem& StageFlowMachine::SubSys = LogSubSystem::Create("StageFlowMachine", LogLevel::All);
LogSubSystem& FlowStage::SubSys = LogSubSystem::Create("FlowStage", LogLevel::All);

static float Now() {
  return static_cast<float>(Clock::Real());
}
template <class List>
static bool Contains(const List& a_stages, const FlowStage* a_stage) {
  return std::ranges::find(a_stages, a_stage, &Ref<FlowStage>::Get) != a_stages.end();
}

// --- FlowStage ---

bool FlowStage::AddDependency(FlowStage* a_stage) {
  if (!a_stage || Contains(m_stageDependencies, a_stage)) return false;
  m_stageDependencies.emplace_back(a_stage);
  return true;
}
bool FlowStage::RemoveDependency(FlowStage* a_stage) {
  return a_stage && std::erase(m_stageDependencies, Ref<FlowStage>(a_stage)) > 0;
}
bool FlowStage::SetDependencies(const std::vector<Ref<FlowStage>>& a_stages) {
  bool areAdded = true;
  for (const Ref<FlowStage>& stage : a_stages) areAdded &= AddDependency(stage.Get());
  return areAdded;
}
bool FlowStage::TransferDependency(FlowStage* a_oldDep, FlowStage* a_newDep) {
  return RemoveDependency(a_oldDep) && AddDependency(a_newDep);
}
bool FlowStage::AreDependenciesFinished() const {
  return std::ranges::all_of(m_stageDependencies, [](const Ref<FlowStage>& a_stage) {
    return a_stage->m_state == ProcessState::Finished || a_stage->m_state == ProcessState::Unregistered;
  });
}

void FlowStage::Initialize(StageFlowMachine& a_processor) {
  m_stageInitTime = Now();
  if (m_stageFirstInitTime == 0) m_stageFirstInitTime = m_stageInitTime;
  m_stageStartProcessTime = 0;
  m_flowMachine = &a_processor;
}

// Keeps a reference to the stage, because its coroutine may continue after the machine has released it.
static Routine KeepAliveCR(Ref<FlowStage> /*a_stage*/, Routine a_routine) {
  co_await Through(std::move(a_routine));
}
void FlowStage::StartProcessing() {
  m_stageStartProcessTime = Now();
  Runnable::Run(KeepAliveCR(Ref<FlowStage>(this), ProcessingRoutine()), "FlowStage");
}

void FlowStage::MarkComplete() {
  m_stageCompleteTime = Now();
  if (m_flowMachine) m_flowMachine->OnStageComplete(*this);
}
void FlowStage::MarkWaitAgain(std::optional<int32_t> a_waitingIndex) {
  if (m_flowMachine) m_flowMachine->OnStageWaitAgain(*this, a_waitingIndex);
}

static float Span(float a_start, float a_end) {
  return a_start == 0 ? 0 : (a_end == 0 ? Now() : a_end) - a_start;
}
float FlowStage::RunTime() const {
  return Span(m_stageStartProcessTime, m_stageCompleteTime);
}
float FlowStage::WaitTime() const {
  return Span(m_stageInitTime, m_stageStartProcessTime);
}
float FlowStage::TotalCompletionTime() const {
  return Span(m_stageFirstInitTime, m_stageCompleteTime);
}

std::string FlowStage::ToString() const {
  return Fill("{0} - Class[{1}] State[{2}] WaitTime[{3}] RunTime[{4}]  TotalTime[{5}]", "FlowStage", Type().Name(),
              Value(m_state).ToText(), WaitTime(), RunTime(), TotalCompletionTime());
}
std::string FlowStage::GetDependencyListString() const {
  std::string text = "---- Class[" + Type().Name() + "] Dependencies = \n";
  for (const Ref<FlowStage>& stage : m_stageDependencies) text += "-------- " + stage->ToString() + "\n";
  return text;
}

// --- StageFlowMachine ---

StageFlowMachine::~StageFlowMachine() {
  // The coroutines of the stages may continue after the machine was destroyed.
  for (const auto* stages : {&m_waitingStages, &m_runningStages}) {
    for (const Ref<FlowStage>& stage : *stages) stage->m_flowMachine = nullptr;
  }
}

bool StageFlowMachine::AddStages(const Stages& a_stages) {
  bool areAdded = true;
  for (const Ref<FlowStage>& stage : a_stages) areAdded &= AddStage(stage, std::nullopt, false);
  if (m_isRunning) CheckStages();
  return areAdded;
}

bool StageFlowMachine::AddStage(const Ref<FlowStage>& a_stage, std::optional<int32_t> a_waitingIndex,
                                bool a_checkStageIfRunning) {
  const auto count = static_cast<int32_t>(m_waitingStages.size());
  const int32_t index = a_waitingIndex.value_or(count);
  if (!a_stage || index < 0 || index > count) return false;
  const FlowStage* stage = a_stage.Get();
  if (Contains(m_waitingStages, stage) || Contains(m_queuedStages, stage) || Contains(m_runningStages, stage))
    return false;
  m_waitingStages.insert(m_waitingStages.begin() + index, a_stage);
  a_stage->m_state = ProcessState::Waiting;
  if (m_isRunning) {
    a_stage->Initialize(*this);
    if (a_checkStageIfRunning) CheckStages();
  }
  return true;
}

void StageFlowMachine::TransferDependency(FlowStage* a_currentDep, FlowStage* a_newDep, bool a_checkStages) {
  for (const Ref<FlowStage>& stage : m_waitingStages) stage->TransferDependency(a_currentDep, a_newDep);
  for (const Ref<FlowStage>& stage : m_queuedStages) stage->TransferDependency(a_currentDep, a_newDep);
  for (const Ref<FlowStage>& stage : m_runningStages) stage->TransferDependency(a_currentDep, a_newDep);
  if (m_isRunning && a_checkStages) CheckStages();
}

void StageFlowMachine::StartProcessing() {
  if (std::exchange(m_isRunning, true)) return;
  m_startTime = Now();
  for (const Ref<FlowStage>& stage : m_waitingStages) stage->Initialize(*this);
  CheckStages();
}

void StageFlowMachine::CheckStages() {
  const Ref<StageFlowMachine> self(this);  // a listener may release the last reference to this object
  m_useDependencies ? CheckStagesWithDependencies() : CheckStagesSequential();
}

void StageFlowMachine::CheckStagesWithDependencies() {
  if (m_waitingStages.empty()) {
    if (m_runningStages.empty() && m_queuedStages.empty()) AllStagesComplete();
    return;
  }
  Stages ready;
  std::ranges::copy_if(m_waitingStages, std::back_inserter(ready), &FlowStage::AreDependenciesFinished,
                       [](const Ref<FlowStage>& a_stage) -> const FlowStage& { return *a_stage; });
  for (const Ref<FlowStage>& stage : ready) {
    std::erase(m_waitingStages, stage);
    stage->m_state = ProcessState::Queued;
    m_queuedStages.push_back(stage);
  }
  if (!ready.empty()) return RunQueuedStages();
  if (!m_runningStages.empty() || !m_queuedStages.empty()) return;

  std::string text =
      "FlowStage All running/queued stages complete but waiting stages still exist. Check for invalid/circular "
      "dependencies.\n" +
      Type().Name() + "\n Waiting Stages :\n";
  for (const Ref<FlowStage>& stage : m_waitingStages) {
    text += stage->ToString() + "\n" + stage->GetDependencyListString();
  }
  throw std::logic_error(text);
}

void StageFlowMachine::CheckStagesSequential() {
  if (!m_runningStages.empty()) return;
  if (m_waitingStages.empty() && m_queuedStages.empty()) return AllStagesComplete();
  if (!m_waitingStages.empty()) {
    m_waitingStages.front()->m_state = ProcessState::Queued;
    m_queuedStages.push_back(m_waitingStages.front());
    m_waitingStages.erase(m_waitingStages.begin());
  }
  RunQueuedStages();
}

// Stages that become ready during the loop are added to the queue, so they start in the order in which they became
// ready.
void StageFlowMachine::RunQueuedStages() {
  if (m_runningQueuedStages) return;
  const Busy busy(m_runningQueuedStages);
  while (!m_queuedStages.empty()) {
    const Ref<FlowStage> stage = std::move(m_queuedStages.front());
    m_queuedStages.pop_front();
    if (Contains(m_runningStages, stage.Get())) continue;
    m_runningStages.push_back(stage);
    stage->m_state = ProcessState::Running;
    ++m_totalStagesRun;
    stage->StartProcessing();
  }
}

void StageFlowMachine::OnStageComplete(FlowStage& a_stage) {
  const Ref<FlowStage> stage(&a_stage);
  if (std::erase(m_runningStages, stage) == 0) return;
  stage->m_state = ProcessState::Finished;
  CheckStages();
}

void StageFlowMachine::OnStageWaitAgain(FlowStage& a_stage, std::optional<int32_t> a_waitingIndex) {
  const Ref<FlowStage> stage(&a_stage);
  if (std::erase(m_runningStages, stage) > 0) AddStage(stage, a_waitingIndex, true);
}

void StageFlowMachine::AllStagesComplete() {
  m_endTime = Now();
  OnAllStagesCompleteEvent.Raise(this);
}

float StageFlowMachine::TotalRunTime() const {
  return Span(m_startTime, m_endTime);
}

}  // namespace qorv
