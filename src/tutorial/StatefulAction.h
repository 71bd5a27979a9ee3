// One step of a tutorial, for example showing a popup, disabling a button or waiting for a tap. A StatefulActionList
// calls its steps as follows:
//
//   CanStart     until it returns true for all steps of the list; looks up the objects that the step needs
//   Start        once
//   CheckResult  every frame while the list runs, also after the step has ended
//   CleanUp      once at the end, whatever the result; undoes Start, so that the step can be started again
//
// Steps are part of the content and are reused, so CleanUp must reset all state.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class GameInstance;

class StatefulAction : public Object {
  QORV_TYPE(StatefulAction, Object)
 public:
  enum class ActionResult : int32_t { InProgress, Succeeded, Failed };
  using enum ActionResult;

  // If true, StatefulActionList inverts the result of this step.
  bool ApplyNOT() const { return m_applyNOT; }

  virtual bool CanStart() { return true; }
  virtual void Start() {}
  virtual ActionResult CheckResult(GameInstance* /*a_game*/) { return Succeeded; }
  virtual void CleanUp() {}

 protected:
  bool m_applyNOT = false;
};
QORV_ENUM(StatefulAction::ActionResult)

}  // namespace qorv
