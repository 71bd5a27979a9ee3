#include "tutorial/StepSequenceAction.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(StepSequenceAction) {
  QORV_FIELDS(m_steps, m_repeatOnFail);
  QORV_METHODS(OnPostLoad);
}
QORV_DESCRIBE(StepSequenceAction::Step) {
  type.In<StepSequenceAction>();
  QORV_FIELDS(m_name, m_stepActions);
}

StatefulAction::ActionResult StepSequenceAction::CheckResult(GameInstance* /*a_game*/) {
  if (m_result == InProgress) UpdateStepSequence();
  return m_result;
}

void StepSequenceAction::ResetSequence() {
  if (const Ref<Step> step = std::exchange(m_currentStep, nullptr)) step->StepActions().CleanUp();
  m_result = InProgress;
  m_nextStep = 0;
}

bool StepSequenceAction::TakeNextStep() {
  while (!m_currentStep && m_nextStep < static_cast<int32_t>(m_steps.Count())) {
    m_currentStep = m_steps.At(static_cast<size_t>(m_nextStep++)).GetObject<Step>();
  }
  return m_currentStep != nullptr;
}

void StepSequenceAction::UpdateStepSequence() {
  bool hasRepeated = false;
  while (TakeNextStep()) {
    StatefulActionList& actions = m_currentStep->StepActions();
    if (!actions.IsStarted()) {
      if (!actions.CanStart()) return;
      actions.Start();
    }
    const ActionResult result = actions.CheckResult();
    if (result == InProgress) return;
    if (result == Succeeded) {
      actions.CleanUp();
      m_currentStep = nullptr;
      continue;
    }
    ResetSequence();
    if (!m_repeatOnFail) {
      m_result = Failed;
      return;
    }
    // Repeat only once per call: steps that fail immediately would otherwise cause an endless loop.
    if (std::exchange(hasRepeated, true)) return;
  }
  m_result = Succeeded;
}

}  // namespace qorv
