/*
 * Keeps the settings of every effect type in one flat record that can be serialized, and builds
 * the matching CombatResultEffectInfo from it. The static creators write a type and its values
 * into general-purpose fields, and CreateCombatEffectInfo reads the same fields back according to
 * that type. Each creator and its case in the switch must therefore agree on what a field means.
 * SerializedCombatResultEffectInfo wraps a record until loading is done, then swaps it for the
 * built object.
 */
#include "simulation/effects/timing/SerializedCombatEffectInfo.h"

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/recording/InputRecorder.h"

namespace qorv {

// The numbered fields have no fixed meaning. m_int1, for example, is a count for Cluster, an
// interval in ticks for Periodic and a number of units per tile for UnitGroupPlacement. Only
// m_effectInfoType tells how to read them.
QORV_DESCRIBE(SerializedCombatEffectInfo) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_breakpoints1, m_fixedValue1, m_direction1, m_positionSelectTime1, m_targetSelector1, m_effectInfoType,
              m_frameStart, m_frameDuration, m_presentationCollectionID, m_int1, m_bool1);
}
QORV_DESCRIBE(SerializedCombatResultEffectInfo) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_internalSerializedInfo);
  // OnPostLoad carries the JsonAfterRead mark, while OnAfterDeserialize is listed without it. Both
  // lead to the same conversion, which has an effect only once.
  type.Method("OnPostLoad", &Self::OnPostLoad).With(New<JsonAfterRead>());
  QORV_METHODS(OnAfterDeserialize);
}

// Builds a new object on each call and leaves the record unchanged. The result is null for None
// and for a value that matches no case, so callers have to expect that.
Ref<CombatResultEffectInfo> SerializedCombatEffectInfo::CreateCombatEffectInfo() const {
  const int32_t start = m_frameStart;
  const int32_t duration = m_frameDuration;
  const int32_t shown = m_presentationCollectionID;
  // There is no default label, so a compiler that warns about unhandled enum values can point out
  // a new type that has no case here.
  switch (m_effectInfoType) {
    // Instant has no info class of its own and uses CombatTargetedEffectInfo directly.
    case CombatEffectType::Instant:
      return New<CombatTargetedEffectInfo>(start, duration, shown, m_positionSelectTime1, m_targetSelector1);
    case CombatEffectType::Projectile:
      return New<CombatProjectileEffectInfo>(start, duration, shown, m_positionSelectTime1, m_targetSelector1,
                                             m_fixedValue1);
    case CombatEffectType::Cluster:
      return New<CombatClusterEffectInfo>(start, duration, shown, m_fixedValue1, m_int1);
    case CombatEffectType::Random:
      return New<CombatRandomEffectInfo>(start, duration, shown, m_fixedValue1);
    // m_int1 is already in ticks here and is passed on as it is, unlike the interval of
    // ScalablePeriodic.
    case CombatEffectType::Periodic:
      return New<CombatPeriodicEffectInfo>(start, duration, shown, m_int1, m_targetSelector1);
    case CombatEffectType::Toggle:
      return New<CombatToggleEffectInfo>(start, duration, shown);
    case CombatEffectType::IntervalProjectile:
      return New<CombatIntervalProjectileEffectInfo>(start, duration, shown, m_positionSelectTime1, m_targetSelector1,
                                                     m_fixedValue1);
    case CombatEffectType::RandomTile:
      return New<CombatRandomTileEffectInfo>(start, duration, shown, m_fixedValue1);
    case CombatEffectType::SourceDirection:
      return New<CombatSourceDirectionEffectInfo>(start, duration, shown, m_direction1, m_fixedValue1);
    case CombatEffectType::Expanding:
      return New<CombatExpandingEffectInfo>(start, duration, shown, m_positionSelectTime1, m_targetSelector1);
    case CombatEffectType::HealthIncrement:
      return New<CombatHealthIncrementEffectInfo>(start, duration, shown, m_breakpoints1, m_bool1);
    // Uses the same two fields as Cluster, but this constructor takes the integer before the
    // fixed-point value.
    case CombatEffectType::UnitGroupPlacement:
      return New<CombatUnitGroupPlacementResultEffectInfo>(start, duration, shown, m_int1, m_fixedValue1);
    // The interval is stored in seconds and becomes ticks only here. At a rate of 20 frames per
    // second, for example, 1.5 seconds would give 30 ticks. m_int1 is free for the cap on extra
    // sources.
    case CombatEffectType::ScalablePeriodic:
      return New<CombatScalablePeriodicEffectInfo>(start, duration, shown,
                                                   (m_fixedValue1 * InputRecorder::COMBAT_FRAME_RATE).ToInt(), m_int1,
                                                   m_targetSelector1);
    case CombatEffectType::None:
      break;
  }
  return nullptr;
}

// Sets only the four values that all types share. The numbered fields keep the defaults of a new
// record until the calling creator fills those its type needs.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateBaseSerializedCombatEffectInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, CombatEffectType a_type) {
  Ref<SerializedCombatEffectInfo> info = New<SerializedCombatEffectInfo>();
  info->m_frameStart = a_frameStart;
  info->m_frameDuration = a_frameDuration;
  info->m_presentationCollectionID = a_presentationID;
  info->m_effectInfoType = a_type;
  return info;
}

Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedInstantInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, PositionSelectTime a_positionSelectTime,
    CombatResultTargetSelector a_targetSelector) {
  auto info =
      CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID, CombatEffectType::Instant);
  info->m_positionSelectTime1 = a_positionSelectTime;
  info->m_targetSelector1 = a_targetSelector;
  return info;
}
// Extends the Instant record, so the type has to be overwritten afterwards. If it stayed Instant,
// CreateCombatEffectInfo would build a plain CombatTargetedEffectInfo and ignore the speed.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedProjectileInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, PositionSelectTime a_positionSelectTime,
    CombatResultTargetSelector a_targetSelector, FixedValue a_speed) {
  auto info = CreateSerializedInstantInfo(a_frameStart, a_frameDuration, a_presentationID, a_positionSelectTime,
                                          a_targetSelector);
  info->m_effectInfoType = CombatEffectType::Projectile;
  info->m_fixedValue1 = a_speed;
  return info;
}
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedClusterInfo(int32_t a_frameStart,
                                                                                        int32_t a_frameDuration,
                                                                                        int32_t a_presentationID,
                                                                                        FixedValue a_radius,
                                                                                        int32_t a_clusterCount) {
  auto info =
      CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID, CombatEffectType::Cluster);
  // The radius and the count have to stay in these fields, because the Cluster case reads them
  // from there.
  info->m_fixedValue1 = a_radius;
  info->m_int1 = a_clusterCount;
  return info;
}
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedRandomInfo(int32_t a_frameStart,
                                                                                       int32_t a_frameDuration,
                                                                                       int32_t a_presentationID,
                                                                                       FixedValue a_radius) {
  auto info =
      CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID, CombatEffectType::Random);
  info->m_fixedValue1 = a_radius;
  return info;
}
// a_tickInterval counts ticks, whereas CreateSerializedScalablePeriodicInfo takes seconds and uses
// a different field for them.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedPeriodicInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, int32_t a_tickInterval,
    CombatResultTargetSelector a_targetSelector) {
  auto info =
      CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID, CombatEffectType::Periodic);
  info->m_int1 = a_tickInterval;
  info->m_targetSelector1 = a_targetSelector;
  return info;
}
// Toggle needs nothing beyond the shared values, so no numbered field is set.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedToggleInfo(int32_t a_frameStart,
                                                                                       int32_t a_frameDuration,
                                                                                       int32_t a_presentationID) {
  return CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID,
                                              CombatEffectType::Toggle);
}
// The type is written three times on the way, as Instant, Projectile and finally
// IntervalProjectile. The last one counts, and the position time, selector and speed stay as the
// earlier steps set them.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedIntervalProjectileInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, PositionSelectTime a_positionSelectTime,
    CombatResultTargetSelector a_targetSelector, FixedValue a_speed) {
  auto info = CreateSerializedProjectileInfo(a_frameStart, a_frameDuration, a_presentationID, a_positionSelectTime,
                                             a_targetSelector, a_speed);
  info->m_effectInfoType = CombatEffectType::IntervalProjectile;
  return info;
}
// Differs from a Random record only in its type, so a change to how Random stores its radius
// applies here too.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedRandomTileInfo(int32_t a_frameStart,
                                                                                           int32_t a_frameDuration,
                                                                                           int32_t a_presentationID,
                                                                                           FixedValue a_radius) {
  auto info = CreateSerializedRandomInfo(a_frameStart, a_frameDuration, a_presentationID, a_radius);
  info->m_effectInfoType = CombatEffectType::RandomTile;
  return info;
}
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedSourceDirectionInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, SourceDirection a_direction,
    FixedValue a_range) {
  auto info = CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID,
                                                   CombatEffectType::SourceDirection);
  info->m_direction1 = a_direction;
  // The range shares m_fixedValue1 with the speed of projectiles and the radius of other types.
  info->m_fixedValue1 = a_range;
  return info;
}
// Takes the same values as Instant. The type alone makes CreateCombatEffectInfo choose
// CombatExpandingEffectInfo, so it must be replaced after the call.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedExpandingInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, PositionSelectTime a_positionSelectTime,
    CombatResultTargetSelector a_targetSelector) {
  auto info = CreateSerializedInstantInfo(a_frameStart, a_frameDuration, a_presentationID, a_positionSelectTime,
                                          a_targetSelector);
  info->m_effectInfoType = CombatEffectType::Expanding;
  return info;
}
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedHealthIncrementInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, std::vector<FixedValue> a_breakpoints,
    bool a_ignoreStun) {
  auto info = CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID,
                                                   CombatEffectType::HealthIncrement);
  // The list arrives by value and is moved, which saves a second copy. HealthIncrement is the only
  // type that uses m_breakpoints1 and m_bool1.
  info->m_breakpoints1 = std::move(a_breakpoints);
  info->m_bool1 = a_ignoreStun;
  return info;
}
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedUnitGroupPlacementInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, int32_t a_unitsPerTile,
    FixedValue a_radius) {
  auto info = CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID,
                                                   CombatEffectType::UnitGroupPlacement);
  info->m_int1 = a_unitsPerTile;
  info->m_fixedValue1 = a_radius;
  return info;
}
// Fills the same fields as Periodic plus m_fixedValue1, but m_int1 means something else: here it
// is the cap, and the interval is in m_fixedValue1. Changing only the type of a record from one to
// the other would therefore misread it.
Ref<SerializedCombatEffectInfo> SerializedCombatEffectInfo::CreateSerializedScalablePeriodicInfo(
    int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, FixedValue a_intervalInSeconds,
    int32_t a_extraSourceCap, CombatResultTargetSelector a_targetSelector) {
  auto info = CreateBaseSerializedCombatEffectInfo(a_frameStart, a_frameDuration, a_presentationID,
                                                   CombatEffectType::ScalablePeriodic);
  info->m_fixedValue1 = a_intervalInSeconds;
  info->m_int1 = a_extraSourceCap;
  info->m_targetSelector1 = a_targetSelector;
  return info;
}

// Starts with an empty record, so its fields can be filled in before OnPostLoad converts it.
SerializedCombatResultEffectInfo::SerializedCombatResultEffectInfo()
    : m_internalSerializedInfo(New<SerializedCombatEffectInfo>()) {}
SerializedCombatResultEffectInfo::SerializedCombatResultEffectInfo(Ref<SerializedCombatEffectInfo> a_serializedInfo)
    : m_internalSerializedInfo(std::move(a_serializedInfo)) {}

// Converts the record once. An existing m_resultEffectInfo is kept, and a second call finds no
// record and changes nothing. For a record of type None the result stays null, and the record is
// released all the same, so the conversion cannot be repeated.
void SerializedCombatResultEffectInfo::OnPostLoad() {
  if (!m_resultEffectInfo && m_internalSerializedInfo) {
    m_resultEffectInfo = m_internalSerializedInfo->CreateCombatEffectInfo();
  }
  // From here on the settings exist only in m_resultEffectInfo, which is not among the described
  // fields above.
  m_internalSerializedInfo = nullptr;
}
// The check makes this call harmless after OnPostLoad has already run, whichever of the two comes
// first.
void SerializedCombatResultEffectInfo::OnAfterDeserialize() {
  if (m_internalSerializedInfo) OnPostLoad();
}

}  // namespace qorv
