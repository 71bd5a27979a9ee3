// Animates the colour of a picture or text back and forth, in game time. The alpha value is always 1.
#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Visual;

class ColorPulseAnimationHelper final : public Component {
  QORV_TYPE(ColorPulseAnimationHelper, Component)
 public:
  ColorPulseAnimationHelper();
  ~ColorPulseAnimationHelper() override;

  void EnablePulse(bool a_enable);
  void SetNewColor(Color a_color);
  void SetNewColor(float a_r, float a_g, float a_b) { SetNewColor(Color(a_r, a_g, a_b, 1)); }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void UpdatePulse(bool a_runs);
  Routine PulseCR();

  // Set by the .tree file.
  Ref<Visual> m_image;
  Color m_startColor;
  Color m_endColor;
  float m_totalPulseTime = 0;
  bool m_playOnEnable = true;
  bool m_onlyPulseOnce = false;  // pulses again when EnablePulse is called

  bool m_enabled = true;
  RoutineHandle m_pulse;
};

}  // namespace qorv
