// Deactivates its object m_secsToLive seconds of game time after it was activated.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class LimitedLifetime final : public Component {
  QORV_TYPE(LimitedLifetime, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Routine HideCR();

  float m_secsToLive = 1;
  RoutineHandle m_timerCR;
};

}  // namespace qorv
