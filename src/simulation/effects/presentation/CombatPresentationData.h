// Records through which the presentation of an effect learns how long it takes, which of several attacks it belongs to,
// when it pulses, and how to tint what it touches.
#pragma once

#include <string>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

class CombatEffectTimeData : public CombatEffectData {
  QORV_TYPE(CombatEffectTimeData, CombatEffectData)
 public:
  explicit CombatEffectTimeData(int32_t a_frameDuration) : FrameDuration(a_frameDuration) {}
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override { return New<CombatEffectTimeData>(FrameDuration); }
  float DurationInSeconds() const { return static_cast<float>(FrameDuration) / 30.0f; }

  int32_t FrameDuration;  // in ticks; projectiles change it while they fly
};

// Which of the several attack effects of one attacker this is.
class CombatEffectIndexData : public CombatEffectData {
  QORV_TYPE(CombatEffectIndexData, CombatEffectData)
 public:
  explicit CombatEffectIndexData(int32_t a_index) : Index(a_index) {}
  bool ShouldBeForwarded() const override { return false; }

  int32_t Index;
};

class CombatEffectPulseData : public CombatEffectData {
  QORV_TYPE(CombatEffectPulseData, CombatEffectData)
 public:
  bool ShouldBeForwarded() const override { return true; }

  bool m_triggerPulse = false;  // raised at every pulse; whoever shows it takes it back
};

// The curve by which whatever a status effect sits on is tinted.
class CombatEffectTintCurveData : public CombatEffectData {
  QORV_TYPE(CombatEffectTintCurveData, CombatEffectData)
 public:
  explicit CombatEffectTintCurveData(std::string a_curveName) : m_curveName(std::move(a_curveName)) {}
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override { return New<CombatEffectTintCurveData>(m_curveName); }

  std::string m_curveName;
};

// The curve by which targets are tinted when they are hit.
class CombatImpactTintCurveData : public CombatEffectData {
  QORV_TYPE(CombatImpactTintCurveData, CombatEffectData)
 public:
  CombatImpactTintCurveData(std::string a_tintCurveName, FixedValue a_tintCurveDuration)
      : TintCurveName(std::move(a_tintCurveName)), TintCurveDuration(a_tintCurveDuration) {}
  bool ShouldBeForwarded() const override { return false; }
  Ref<ServerShared::EventData> Clone() const override {
    return New<CombatImpactTintCurveData>(TintCurveName, TintCurveDuration);
  }

  std::string TintCurveName;
  FixedValue TintCurveDuration;  // in seconds
};

}  // namespace qorv
