// Measures how long the player waits until he can play: first for content patching, then for the start of the game.
#pragma once

#include "platform/instances/Singleton.h"

namespace qorv {

class QorvLoadTimeHelper final : public MonoSingleton<QorvLoadTimeHelper> {
  QORV_TYPE(QorvLoadTimeHelper, MonoSingleton<QorvLoadTimeHelper>)
 public:
  bool DestroyGameObjectOnQuit() const override { return false; }
  void OnCreated() override;

 private:
  void OnStartupBegin();
  void OnStartupComplete();

  double m_start = 0;  // the start of the current measurement
  double m_patchingTime = 0;
  bool m_isReported = false;  // OnStartupComplete is raised again for each town that is shown
};

}  // namespace qorv
