// Data for the presentation of an effect: its duration, which of several attacks it belongs to, its pulses, and how to
// tint its targets.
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

  int32_t FrameDuration;  // ticks; projectiles change it during their flight
};

// The index of this effect among several attack effects of the same attacker.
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

  bool m_triggerPulse = false;  // set at every pulse; the presentation resets it
};

// The curve that tints the target of a status effect.
class CombatEffectTintCurveData : public CombatEffectData {
  QORV_TYPE(CombatEffectTintCurveData, CombatEffectData)
 public:
  explicit CombatEffectTintCurveData(std::string a_curveName) : m_curveName(std::move(a_curveName)) {}
  bool ShouldBeForwarded() const override { return true; }
  Ref<ServerShared::EventData> Clone() const override { return New<CombatEffectTintCurveData>(m_curveName); }

  std::string m_curveName;
};

// The curve that tints targets when they are hit.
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
  FixedValue TintCurveDuration;  // seconds
};

}  // namespace qorv
