// One step of a tutorial: it shows something, switches something off, or waits for the player. Lists hold such steps
// (StatefulActionList.h) and treat each like this:
//
//   CanStart     asked until it is true: the step looks for what it needs here, and may be asked again afterwards
//   Start        once
//   CheckResult  once a frame, also after the step has ended
//   CleanUp      once, however it ended: undoes what Start did; the step can then be started anew
//
// Steps belong to the content that lists them, so they keep nothing from one run to the next.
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

  // Its list takes the opposite of its result.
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
