// Sends an analytics event with the time for which a screen was open, excluding pauses of the game.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/time/Stopwatch.h"

namespace qorv {

class UIOpenedTimerHelper : public Component {
  QORV_TYPE(UIOpenedTimerHelper, Component)
 public:
  static constexpr float OpenTimeThreshold = 0.1f;  // seconds; shorter times are not reported

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPaused(bool a_paused) override;

 protected:
  virtual void SendAnalytic(int32_t a_seconds);  // rounded down

  std::string m_uiAnalyticName;

 private:
  Stopwatch m_openTimer;
};

}  // namespace qorv
