// Measures how long the player waits until he can play: for the content, and then for the game.
#pragma once

#include <optional>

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

  double m_start = 0;  // of what is measured now
  double m_patchingTime = 0;
  std::optional<double> m_startupTime;  // measured once, however often the title screen goes
};

}  // namespace qorv
