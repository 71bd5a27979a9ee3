// The countdown while the player scouts another one's town, and the seconds that fly up when a star building falls.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class LocalizedText;

class CombatTimerUI final : public Component {
  QORV_TYPE(CombatTimerUI, Component)
 public:
  void SetTimer(float a_seconds);  // each frame; the text follows once a second
  void Close();

  void OnFrame() override;

 private:
  Ref<LocalizedText> m_timerText;

  float m_updateTimer = 1;        // seconds since the text was written
  bool m_waitForFlashing = true;  // it warns once
};

class CombatTimeAddedUI final : public Component {
  QORV_TYPE(CombatTimeAddedUI, Component)
 public:
  void SetTime(int32_t a_seconds);

 private:
  Ref<LocalizedText> m_timeText;
};

}  // namespace qorv
