// The energy of a fight: ten segments that fill one after another, the number, and a preview of what the selected unit
// costs.
#pragma once

#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class Label;
class Picture;
class ScreenRect;

class CombatHUDEnergyBarSegment final : public Component {
  QORV_TYPE(CombatHUDEnergyBarSegment, Component)
 public:
  static constexpr const char* FILLED_BOOL_NAME = "bFilled";

  void UpdateFillAmount(float a_level, bool a_energyFull, bool a_pulse);
  float Level() const { return m_lastFillVal; }

 private:
  Ref<Picture> m_fillMask;
  Ref<Animator> m_animator;

  bool m_energyFull = false;
  float m_lastFillVal = 0;
};

class CombatHUDEnergyBar final : public Component {
  QORV_TYPE(CombatHUDEnergyBar, Component)
 public:
  static constexpr int32_t c_segmentCount = 10;

  void Initialize();
  void GenerateSegments();
  void SetGooCostPreview(int32_t a_cost);
  // For the start of a fight: fills the bar to this value within a few seconds.
  void InitEnergyValue(int32_t a_energy, float a_fraction);
  // If a_clearCR is true, stops the animation of InitEnergyValue().
  void SetEnergyValue(int32_t a_energy, float a_fraction, bool a_clearCR);
  int32_t GetEnergyValue();
  const std::vector<Ref<CombatHUDEnergyBarSegment>>& Segments() const { return segments; }

 private:
  Routine InitAnimationCR(int32_t a_finalEnergy, float a_finalFraction, float a_seconds);

  Ref<Animator> m_mainAnimator;
  Ref<ScreenRect> m_gooCostPreviewRect;
  float m_gooCostPreviewDelta = 7;
  Ref<Label> m_remainingEnergyText;
  Ref<Animator> m_remainingEnergyAnimator;
  int32_t m_segementTID = 0;
  Ref<SceneObject> m_segementAnchor;

  std::vector<Ref<CombatHUDEnergyBarSegment>> segments;
  int32_t m_energyCurrent = 0;
  RoutineHandle m_initEnergyCR;
  float m_finalEnergy = 0;
};

}  // namespace qorv
