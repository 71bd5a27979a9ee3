// The authored form of an effect's timing. All types share this class, and each of them uses its own fields.
#pragma once

#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

// Holds the authored timing of a combat effect as one flat record, and the runtime
// CombatResultEffectInfo that belongs to it. The static functions take the parameters of one kind
// of effect and return a record; m_effectInfoType tells the kinds apart, and with it how the
// general-purpose fields are to be read. CreateCombatEffectInfo is the way from a record to the
// runtime object. SerializedCombatResultEffectInfo wraps a record together with the result and
// hands out only the result. Its load hooks are separate calls, so a reader has to allow for a
// wrapper that has no result yet.
class SerializedCombatEffectInfo : public Object {
  QORV_TYPE(SerializedCombatEffectInfo, Object)
 public:
  using CombatEffectType = CombatEffectLevelData::CombatEffectType;

  // A default record is not of type None: it is an Instant effect at frame 0 with duration 0 that
  // selects the primary target at the start.
  SerializedCombatEffectInfo() = default;

  // Only the health increment function takes a list of values, its breakpoints.
  std::vector<FixedValue> m_breakpoints1;
  // The meaning and unit depend on m_effectInfoType. The functions below pass a speed, a radius, a
  // range or an interval in seconds as a FixedValue, and none of them passes more than one, so a
  // single field is enough. Do not read it without checking the type first.
  FixedValue m_fixedValue1;
  // Only the source direction function takes a direction; the default None stands for a record
  // without one.
  SourceDirection m_direction1 = SourceDirection::None;
  // A parameter of the instant, projectile, interval projectile and expanding functions; the other
  // kinds have no choice of time in their parameter lists.
  PositionSelectTime m_positionSelectTime1 = PositionSelectTime::Start;
  CombatResultTargetSelector m_targetSelector1 = CombatResultTargetSelector::Primary;
  // Selects which runtime class a record stands for and which of the general-purpose fields count.
  // Changing it on a filled record gives the same numbers another meaning.
  CombatEffectType m_effectInfoType = CombatEffectType::Instant;
  // Start and duration are whole frames, unlike the interval of the scalable periodic effect,
  // which is given in seconds.
  int32_t m_frameStart = 0;
  int32_t m_frameDuration = 0;
  int32_t m_presentationCollectionID = 0;
  // The one integer besides the three common ones. Depending on the type, the matching parameter
  // is a cluster count, a tick interval, a number of units per tile or a cap on extra sources.
  int32_t m_int1 = 0;
  // The only flag among the parameters is a_ignoreStun of the health increment function.
  bool m_bool1 = false;

  // Returns null for CombatEffectType::None and unknown types.
  Ref<CombatResultEffectInfo> CreateCombatEffectInfo() const;

  // The first parameters of all functions are the start, the duration and the id of the presentation collection.
  static Ref<SerializedCombatEffectInfo> CreateBaseSerializedCombatEffectInfo(int32_t a_frameStart,
                                                                              int32_t a_frameDuration,
                                                                              int32_t a_presentationID,
                                                                              CombatEffectType a_type);
  static Ref<SerializedCombatEffectInfo> CreateSerializedInstantInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                     int32_t a_presentationID,
                                                                     PositionSelectTime a_positionSelectTime,
                                                                     CombatResultTargetSelector a_targetSelector);
  static Ref<SerializedCombatEffectInfo> CreateSerializedProjectileInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                        int32_t a_presentationID,
                                                                        PositionSelectTime a_positionSelectTime,
                                                                        CombatResultTargetSelector a_targetSelector,
                                                                        FixedValue a_speed);
  // The radius comes before the count here, while the unit group placement function takes its
  // count before the radius.
  static Ref<SerializedCombatEffectInfo> CreateSerializedClusterInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                     int32_t a_presentationID, FixedValue a_radius,
                                                                     int32_t a_clusterCount);
  static Ref<SerializedCombatEffectInfo> CreateSerializedRandomInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                    int32_t a_presentationID, FixedValue a_radius);
  // The interval is a whole number of ticks. The scalable variant takes seconds as a FixedValue
  // instead, so a value cannot be moved from one function to the other unchanged.
  static Ref<SerializedCombatEffectInfo> CreateSerializedPeriodicInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                      int32_t a_presentationID, int32_t a_tickInterval,
                                                                      CombatResultTargetSelector a_targetSelector);
  static Ref<SerializedCombatEffectInfo> CreateSerializedToggleInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                    int32_t a_presentationID);
  // The parameters are the same as for CreateSerializedProjectileInfo, so only the choice of
  // function tells the two kinds apart.
  static Ref<SerializedCombatEffectInfo> CreateSerializedIntervalProjectileInfo(
      int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, PositionSelectTime a_positionSelectTime,
      CombatResultTargetSelector a_targetSelector, FixedValue a_speed);
  // Has the same parameters as CreateSerializedRandomInfo; a mix-up of the two compiles without
  // complaint.
  static Ref<SerializedCombatEffectInfo> CreateSerializedRandomTileInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                        int32_t a_presentationID, FixedValue a_radius);
  static Ref<SerializedCombatEffectInfo> CreateSerializedSourceDirectionInfo(int32_t a_frameStart,
                                                                             int32_t a_frameDuration,
                                                                             int32_t a_presentationID,
                                                                             SourceDirection a_direction,
                                                                             FixedValue a_range);
  static Ref<SerializedCombatEffectInfo> CreateSerializedExpandingInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                                                       int32_t a_presentationID,
                                                                       PositionSelectTime a_positionSelectTime,
                                                                       CombatResultTargetSelector a_targetSelector);
  // The breakpoints are taken by value, so a caller that no longer needs its list can move it in.
  static Ref<SerializedCombatEffectInfo> CreateSerializedHealthIncrementInfo(int32_t a_frameStart,
                                                                             int32_t a_frameDuration,
                                                                             int32_t a_presentationID,
                                                                             std::vector<FixedValue> a_breakpoints,
                                                                             bool a_ignoreStun);
  static Ref<SerializedCombatEffectInfo> CreateSerializedUnitGroupPlacementInfo(int32_t a_frameStart,
                                                                                int32_t a_frameDuration,
                                                                                int32_t a_presentationID,
                                                                                int32_t a_unitsPerTile,
                                                                                FixedValue a_radius);
  static Ref<SerializedCombatEffectInfo> CreateSerializedScalablePeriodicInfo(
      int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationID, FixedValue a_intervalInSeconds,
      int32_t a_extraSourceCap, CombatResultTargetSelector a_targetSelector);
};

// Contains the authored data until it is loaded, and then the CombatResultEffectInfo that was created from it.
class SerializedCombatResultEffectInfo : public Object {
  QORV_TYPE(SerializedCombatResultEffectInfo, Object)
 public:
  SerializedCombatResultEffectInfo();
  // Explicit, so that a plain record is not turned into a wrapper by an implicit conversion.
  explicit SerializedCombatResultEffectInfo(Ref<SerializedCombatEffectInfo> a_serializedInfo);

  // The pointer does not own the object. It is null while no result is set, and a caller that
  // needs the result for longer than this wrapper keeps it must hold its own Ref.
  CombatResultEffectInfo* ResultEffectInfo() const { return m_resultEffectInfo.Get(); }

  void OnPostLoad();
  // Nothing has to be prepared before writing; the hook exists as the counterpart of
  // OnAfterDeserialize.
  void OnBeforeSerialize() {}
  void OnAfterDeserialize();

 private:
  Ref<SerializedCombatEffectInfo> m_internalSerializedInfo;
  Ref<CombatResultEffectInfo> m_resultEffectInfo;
};

}  // namespace qorv
