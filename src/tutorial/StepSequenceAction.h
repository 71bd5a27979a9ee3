// A step that runs several StatefulActionLists one after the other.
#pragma once

#include <string>

#include "tutorial/StatefulActionList.h"

namespace qorv {

class StepSequenceAction : public StatefulAction {
  QORV_TYPE(StepSequenceAction, StatefulAction)
 public:
  class Step : public Object {
    QORV_TYPE(Step, Object)
   public:
    const std::string& Name() const { return m_name; }  // a label for the authors of the content
    StatefulActionList& StepActions() { return m_stepActions; }

   private:
    std::string m_name;
    StatefulActionList m_stepActions;
  };

  SerializedList& Steps() { return m_steps; }

  void Start() override { ResetSequence(); }
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override { ResetSequence(); }

  // Cleans up the current step and returns to the first one.
  void ResetSequence();
  void UpdateStepSequence();
  void OnPostLoad() { m_steps.SetListType(&Step::StaticType()); }

 private:
  bool TakeNextStep();

  SerializedList m_steps{Step::StaticType()};
  bool m_repeatOnFail = false;

  ActionResult m_result = InProgress;
  int32_t m_nextStep = 0;
  Ref<Step> m_currentStep;
};

}  // namespace qorv
