// Reports for how long a screen was open, without the time for which the game was paused.
#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "foundation/time/Stopwatch.h"

namespace qorv {

class UIOpenedTimerHelper : public Component {
  QORV_TYPE(UIOpenedTimerHelper, Component)
 public:
  static constexpr float OpenTimeThreshold = 0.1f;  // seconds; shorter looks are not reported

  void OnEnabled() override;
  void OnDisabled() override;
  void OnPaused(bool a_paused) override;

 protected:
  virtual void SendAnalytic(int32_t a_seconds);  // whole ones

  std::string m_uiAnalyticName;

 private:
  Stopwatch m_openTimer;
};

}  // namespace qorv
