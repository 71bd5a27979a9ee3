// Scales its object up and down repeatedly, in game time.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class PulseAnimationHelper final : public Component {
  QORV_TYPE(PulseAnimationHelper, Component)
 public:
  void EnablePulse(bool a_enable);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void UpdatePulse(bool a_runs);
  void SetScale(float a_scale);
  Routine PulseCR();

  // Set by the .tree file.
  float m_startScale = 1;
  float m_endScale = 1;
  float m_totalPulseTime = 0;
  bool m_pulseXScale = true;
  bool m_pulseYScale = true;
  bool m_pulseZScale = true;

  bool m_enabled = true;
  RoutineHandle m_pulse;
};

}  // namespace qorv
