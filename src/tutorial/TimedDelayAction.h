// Waits for a number of seconds, measured with Clock::Game().
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class TimedDelayAction : public StatefulAction {
  QORV_TYPE(TimedDelayAction, StatefulAction)
 public:
  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  float m_timeDuration = 0;

  double m_startTime = 0;
};

}  // namespace qorv
