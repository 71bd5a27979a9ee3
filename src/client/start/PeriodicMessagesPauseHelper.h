// While its object is hidden, pauses the periodic requests for mail, attacks, guild and friends.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class PeriodicMessagesPauseHelper final : public Component {
  QORV_TYPE(PeriodicMessagesPauseHelper, Component)
 public:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static void SetPaused(bool a_paused);

  bool m_paused = false;  // paused by this component
};

}  // namespace qorv
