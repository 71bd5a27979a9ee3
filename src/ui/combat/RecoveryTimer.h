// The clock of a fight. During the last seconds it flashes. It also plays a warning sound, unless the player already
// has enough stars.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/time/TimeSpan.h"

namespace qorv {

class CombatManager;
class FixedTimer;
class LocalizedText;

class RecoveryTimer final : public Component {
  QORV_TYPE(RecoveryTimer, Component)
 public:
  RecoveryTimer();
  ~RecoveryTimer() override;

  void InitDisplay(Ref<FixedTimer> a_timer, Ref<CombatManager> a_combat, bool a_startTimer);
  void UpdateTimeDisplay();
  void CommonUpdate();
  void StartFlashing();
  void StopFlashing();
  void ForceComplete();
  void EnableTimer(bool a_enable);  // false: the fight has no time limit

  void OnFrame() override;
  void OnDisabled() override;

 private:
  bool HasEnoughStars() const;

  Ref<LocalizedText> m_TimeText;
  float m_warningTime = 10;
  std::string m_warningSoundGroup;
  float m_flashRate = 0.5f;
  std::vector<Color> m_flashColors;  // the last colour is used while the clock does not flash
  Ref<SceneObject> m_warningBorder;

  bool m_flashing = false;
  float m_flashTimer = 0;
  size_t m_currColorIndex = 0;
  Ref<FixedTimer> m_timer;
  Ref<CombatManager> m_combat;
  bool m_timerStarted = false;
  bool m_timerEnabled = true;
  TimeSpan m_lastTimeUpdate;
};

}  // namespace qorv
