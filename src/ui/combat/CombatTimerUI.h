// The countdown while the player scouts another player's town (CombatTimerUI), and the label with the seconds gained by
// destroying a star building (CombatTimeAddedUI).
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizedText;

class CombatTimerUI final : public Component {
  QORV_TYPE(CombatTimerUI, Component)
 public:
  void SetTimer(float a_seconds);  // called each frame; the text changes once a second
  void Close();

  void OnFrame() override;

 private:
  Ref<LocalizedText> m_timerText;

  float m_updateTimer = 1;        // seconds since the last change of the text
  bool m_waitForFlashing = true;  // the warning is only given once
};

class CombatTimeAddedUI final : public Component {
  QORV_TYPE(CombatTimeAddedUI, Component)
 public:
  void SetTime(int32_t a_seconds);

 private:
  Ref<LocalizedText> m_timeText;
};

}  // namespace qorv
