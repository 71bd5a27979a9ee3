// On an object of the scene: while it is not shown, mail, attacks, guild and friends are not asked for.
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

  bool m_paused = false;  // by this one
};

}  // namespace qorv
