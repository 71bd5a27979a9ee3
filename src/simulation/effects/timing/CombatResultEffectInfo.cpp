/*
 * Describes the timing types for reflection and computes the values that the infos derive from
 * their authored numbers. These are the flight time of projectiles, the number of pulses to
 * preload for, and the figures for display. Presentation collections are looked up and preloaded
 * once for each info, then kept in it.
 */
#include "simulation/effects/timing/CombatResultEffectInfo.h"

#include <algorithm>

#include "foundation/types/Describe.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/effects/CombatEffectsHelper.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/presentation/DelayedEffectManager.h"

namespace qorv {

QORV_DESCRIBE(CombatEffectInfo) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_frameStart);
}
// The enumerators of this and the next two enums are listed by hand, so one added in the header
// does not appear here by itself.
QORV_DESCRIBE_ENUM(CombatResultTargetSelector) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(CombatResultTargetSelector, Primary, Source);
}
QORV_DESCRIBE_ENUM(PositionSelectTime) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(PositionSelectTime, Start, Impact);
}
QORV_DESCRIBE_ENUM(SourceDirection) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(SourceDirection, None, Forward, Behind);
}

CombatResultEffectInfo::CombatResultEffectInfo() = default;
CombatResultEffectInfo::CombatResultEffectInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                               int32_t a_presentationCollectionID)
    : CombatEffectInfo(a_frameStart),
      m_frameDuration(a_frameDuration),
      m_presentationCollectionID(a_presentationCollectionID) {}
CombatResultEffectInfo::~CombatResultEffectInfo() = default;

const std::vector<Ref<PresentationEffectInfo>>& CombatResultEffectInfo::PresentationCollection() {
  LoadPresentationCollection();
  return m_presentationCollection;
}

void CombatResultEffectInfo::LoadPresentationCollection() {
  // A separate flag is tested instead of the list, so that a lookup that finds nothing is not
  // repeated. A change of the id after the first load has no effect on the list.
  if (m_presentationCollectionCached) return;
  DelayedEffectManager::Find(m_presentationCollectionID, m_presentationCollection);
  CombatEffectsHelper::PreloadEffect(m_presentationCollection);
  m_presentationCollectionCached = true;
}

FixedValue CombatProjectileEffectInfo::ComputeProjectileTime(FixedValue a_distance) const {
  const FixedValue perTick = m_projectileSpeed / InputRecorder::COMBAT_FRAME_RATE;
  // Tests the speed per tick rather than per second, so a speed that the division rounds to zero
  // is caught too. At 30 ticks per second, a speed of 15 is 0.5 per tick, and a distance of 4
  // takes 8 ticks.
  return perTick == FixedValue::ZERO ? FixedValue::ZERO : a_distance / perTick;
}
float CombatProjectileEffectInfo::ComputeLifetime(float a_range) const {
  return ComputeProjectileTime(FixedValue(a_range)).ToFloat();
}

int32_t CombatPeriodicEffectInfo::GetPreloadScale() const {
  constexpr int32_t c_untimed = 5400;  // ticks in three minutes
  // The division rounds down: a duration of 300 with an interval of 45 gives 6. An untimed effect
  // with an interval of 30 gives 180. The lower bound of 1 prevents a division by zero.
  return (m_frameDuration < 1 ? c_untimed : m_frameDuration) / std::max(m_tickInterval, 1);
}
void CombatPeriodicEffectInfo::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  a_displayData.Add<PeriodicDisplayData>(static_cast<float>(m_tickInterval));
}

void CombatScalablePeriodicEffectInfo::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  CombatPeriodicEffectInfo::PopulateDisplayData(a_displayData);
  if (m_extraSourceCap > 0) {
    // The last value is the longest possible extension: a cap of 3 with an interval of 15 gives 45
    // ticks.
    a_displayData.Add<ScalableDurationDisplayData>(m_frameDuration, m_tickInterval, m_extraSourceCap * m_tickInterval);
  }
}

void CombatToggleEffectInfo::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  // Converts ticks to seconds at 30 per second, so 45 ticks become 1.5.
  a_displayData.Add<ToggleTimeDisplayData>(static_cast<float>(m_frameDuration) / 30.0f);
}

}  // namespace qorv
