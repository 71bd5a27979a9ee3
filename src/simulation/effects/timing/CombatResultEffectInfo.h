// The timing of effects that change a battle: immediate, as a projectile, in pulses, as a growing area, or at random
// positions. Content defines it as SerializedCombatEffectInfo, and the results for each level in CombatEffectLevelData.
// All times are in ticks.
#pragma once

#include <utility>
#include <vector>

#include "foundation/math/FixedValue.h"
#include "simulation/effects/CombatEffectInfo.h"
#include "simulation/effects/results/CombatResultInterfaces.h"

namespace qorv {

class CombatEffect;
class CombatEffectLevelResults;
class CombatEffectParticipant;
class PresentationEffectInfo;

// Selects the target (Primary) or the source of an attack.
enum class CombatResultTargetSelector : int32_t { Primary, Source };
// When the positions of a targeted effect are determined.
enum class PositionSelectTime : int32_t { Start, Impact };
// CombatSourceDirectionResultEffect::Direction is the same type.
enum class SourceDirection : int32_t { None, Forward, Behind };

// Each of these enums has a matching QORV_DESCRIBE_ENUM in the source file that lists its
// enumerators. An enumerator added above needs an entry there to be described.
QORV_ENUM(CombatResultTargetSelector)
QORV_ENUM(PositionSelectTime)
QORV_ENUM(SourceDirection)

class CombatResultEffectInfo : public CombatEffectInfo {
 public:
  ~CombatResultEffectInfo() override;

  int32_t m_frameDuration = 0;  // negative: some types last as long as their source lives
  // CombatResultEffect plays nothing for an id of 0 or less, so the default means no presentation.
  // A modifier in the participant can replace the id for a single use. It has to be set before the
  // first load, because the loaded list is not refreshed.
  int32_t m_presentationCollectionID = 0;

  // Returns how many times one use can apply its results. The preloader creates that many copies of a building that the
  // results place.
  virtual int32_t GetPreloadScale() const { return 1; }
  // Returns the duration in ticks for a target at that distance.
  virtual float ComputeLifetime(float /*a_range*/) const { return static_cast<float>(m_frameDuration); }
  // Returns null if the participant lacks data that this type needs.
  virtual Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                               const Ref<CombatEffectLevelResults>& a_results) = 0;

  // The presentation effects. Loaded on first use.
  const std::vector<Ref<PresentationEffectInfo>>& PresentationCollection();
  int32_t PresentationCollectionID() const { return m_presentationCollectionID; }
  // Does the same work as the first use of PresentationCollection, so calling it early moves the
  // lookup and preloading out of the battle.
  void PreloadEffects() { LoadPresentationCollection(); }
  // Can be called repeatedly; after the first call it returns at once.
  void LoadPresentationCollection();

 protected:
  // Protected, like the other constructor, because this class is abstract. The fields are public,
  // so an info made without arguments can be filled in afterwards.
  CombatResultEffectInfo();
  CombatResultEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID);

 private:
  // Shared by the effects made from this info. An effect with a modified id keeps its own list
  // instead.
  std::vector<Ref<PresentationEffectInfo>> m_presentationCollection;
  // Stays true even if the lookup found nothing, which an empty list alone could not express.
  bool m_presentationCollectionCached = false;
};

// Base for timings that act on one end of an attack. It keeps the fixed duration of its base class
// as the lifetime, while projectiles replace that with a flight time.
class CombatTargetedEffectInfo : public CombatResultEffectInfo {
 public:
  using PositionSelectTime = qorv::PositionSelectTime;

  CombatTargetedEffectInfo() = default;
  CombatTargetedEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                           PositionSelectTime a_positionSelectTime, CombatResultTargetSelector a_targetSelector)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_positionSelectTime(a_positionSelectTime),
        m_targetSelector(a_targetSelector) {}

  // CreateResultEffect does not look at this value. Periodic effects do not have the field and put
  // Start into the participant themselves.
  PositionSelectTime m_positionSelectTime = PositionSelectTime::Start;
  // Primary makes the validation in CreateResultEffect run with a chosen target, Source without.
  // The projectile and expanding types validate as if this were Primary.
  CombatResultTargetSelector m_targetSelector = CombatResultTargetSelector::Primary;

  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// A targeted effect whose time depends on the distance. The inherited m_frameDuration is not used
// in its lifetime.
class CombatProjectileEffectInfo : public CombatTargetedEffectInfo {
 public:
  CombatProjectileEffectInfo() = default;
  CombatProjectileEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                             PositionSelectTime a_positionSelectTime, CombatResultTargetSelector a_targetSelector,
                             FixedValue a_projectileSpeed)
      : CombatTargetedEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID, a_positionSelectTime,
                                 a_targetSelector),
        m_projectileSpeed(a_projectileSpeed) {}

  // Divided by the combat frame rate before use, so the flight time comes out in ticks.
  FixedValue m_projectileSpeed;  // per second

  // Returns the flight time in ticks, with a fraction. Returns 0 if the projectile has no speed.
  FixedValue ComputeProjectileTime(FixedValue a_distance) const;

  // Takes the range as the distance to fly, so a projectile without speed has a lifetime of 0.
  float ComputeLifetime(float a_range) const override;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Has the same data and flight time as a simple projectile. It exists as a type of its own so that
// CreateResultEffect can create a different effect.
class CombatIntervalProjectileEffectInfo : public CombatProjectileEffectInfo {
 public:
  using CombatProjectileEffectInfo::CombatProjectileEffectInfo;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Adds no fields to the targeted effect and has no speed, so its lifetime is m_frameDuration at
// any range.
class CombatExpandingEffectInfo : public CombatTargetedEffectInfo {
 public:
  using CombatTargetedEffectInfo::CombatTargetedEffectInfo;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Applies its results m_clusterCount times in one use, which is why it overrides the preload
// scale.
class CombatClusterEffectInfo : public CombatResultEffectInfo {
 public:
  CombatClusterEffectInfo() = default;
  CombatClusterEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                          FixedValue a_radius, int32_t a_clusterCount)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_radius(a_radius),
        m_clusterCount(a_clusterCount) {}

  FixedValue m_radius;
  // Also the number of copies to preload. With the default of 0, nothing is preloaded for what the
  // results place.
  int32_t m_clusterCount = 0;

  int32_t GetPreloadScale() const override { return m_clusterCount; }
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Does not override the preload scale, so one use counts as a single application of the results,
// unlike a cluster.
class CombatRandomEffectInfo : public CombatResultEffectInfo {
 public:
  CombatRandomEffectInfo() = default;
  CombatRandomEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                         FixedValue a_radius)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID), m_radius(a_radius) {}

  FixedValue m_radius;

  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Holds the same data as CombatRandomEffectInfo but is not derived from it, so a change to the
// fields of one does not reach the other.
class CombatRandomTileEffectInfo : public CombatResultEffectInfo {
 public:
  CombatRandomTileEffectInfo() = default;
  CombatRandomTileEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                             FixedValue a_radius)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID), m_radius(a_radius) {}

  FixedValue m_radius;

  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Needs no target: the effect is described by a direction and a range, and is validated like the
// cluster and random types.
class CombatSourceDirectionEffectInfo : public CombatResultEffectInfo {
 public:
  CombatSourceDirectionEffectInfo() = default;
  CombatSourceDirectionEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                                  SourceDirection a_direction, FixedValue a_range)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_direction(a_direction),
        m_range(a_range) {}

  // The default None is passed on as it is; CreateResultEffect neither rejects nor replaces it.
  SourceDirection m_direction = SourceDirection::None;
  FixedValue m_range;

  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Pulses at a fixed interval for m_frameDuration ticks. With a negative duration, the effect lasts
// until its source dies and pauses while the source is stunned.
class CombatPeriodicEffectInfo : public CombatResultEffectInfo {
 public:
  CombatPeriodicEffectInfo() = default;
  CombatPeriodicEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                           int32_t a_tickInterval, CombatResultTargetSelector a_targetSelector)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_tickInterval(a_tickInterval),
        m_targetSelector(a_targetSelector) {}

  // Ticks from one pulse to the next. The effect pulses on each tick if this is 0 or 1, and
  // GetPreloadScale counts such values as 1. With a duration of 300 and an interval of 45, there
  // are 6 pulses to preload for.
  int32_t m_tickInterval = 0;
  // Decides both ends of the effect. Primary puts the origin at the source and the aim at the
  // target; Source swaps them. Both positions are refreshed at each pulse if their units are
  // known.
  CombatResultTargetSelector m_targetSelector = CombatResultTargetSelector::Primary;

  // A duration below 1 is counted as 5400 ticks, because the real length of such an effect is not
  // known in advance. A duration shorter than the interval gives 0.
  int32_t GetPreloadScale() const override;
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Gives the inherited fields another meaning: m_frameDuration is the time up to the first pulse,
// and m_tickInterval the time between the extra pulses after it. More sources therefore make the
// effect longer, not denser.
class CombatScalablePeriodicEffectInfo : public CombatPeriodicEffectInfo, public IScalablePower {
 public:
  CombatScalablePeriodicEffectInfo() = default;
  CombatScalablePeriodicEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                                   int32_t a_tickInterval, int32_t a_extraSourceCap,
                                   CombatResultTargetSelector a_targetSelector)
      : CombatPeriodicEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID, a_tickInterval,
                                 a_targetSelector),
        m_extraSourceCap(a_extraSourceCap) {}

  // Limits the pulses added by further sources. With 0, the effect ignores how many sources there
  // are and adds no display data for scaling.
  int32_t m_extraSourceCap = 0;

  // Adds 1 for the first source, which the cap does not count: a cap of 3 gives 4.
  int32_t GetScalableAmount() const override { return m_extraSourceCap + 1; }
  // Adds the scaling figures to those of the simple periodic effect, so both kinds of data are
  // present if the cap is positive.
  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Has no fields of its own. Its inherited duration is what the display shows as the toggle time,
// converted to seconds.
class CombatToggleEffectInfo : public CombatResultEffectInfo {
 public:
  CombatToggleEffectInfo() = default;
  CombatToggleEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID) {}

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Tied to levels of health instead of an interval, so the number of applications follows from the
// list of breakpoints and not from the duration.
class CombatHealthIncrementEffectInfo : public CombatResultEffectInfo {
 public:
  CombatHealthIncrementEffectInfo() = default;
  CombatHealthIncrementEffectInfo(int32_t a_frameStart, int32_t a_frameDuration, int32_t a_presentationCollectionID,
                                  std::vector<FixedValue> a_breakpoints, bool a_ignoreStun)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_breakpoints(std::move(a_breakpoints)),
        m_ignoreStun(a_ignoreStun) {}

  // Taken by value in the constructor and moved in, so a caller that passes a temporary avoids a
  // copy.
  std::vector<FixedValue> m_breakpoints;  // fractions of the maximum HP
  bool m_ignoreStun = false;

  // Counts one application for each breakpoint: three breakpoints give 3, and an empty list gives
  // 0.
  int32_t GetPreloadScale() const override { return static_cast<int32_t>(m_breakpoints.size()); }
  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

// Validated without a target, like the random types. Its preload scale stays at 1 whatever
// m_unitsPerTile says.
class CombatUnitGroupPlacementResultEffectInfo : public CombatResultEffectInfo {
 public:
  CombatUnitGroupPlacementResultEffectInfo() = default;
  CombatUnitGroupPlacementResultEffectInfo(int32_t a_frameStart, int32_t a_frameDuration,
                                           int32_t a_presentationCollectionID, int32_t a_unitsPerTile,
                                           FixedValue a_radius)
      : CombatResultEffectInfo(a_frameStart, a_frameDuration, a_presentationCollectionID),
        m_unitsPerTile(a_unitsPerTile),
        m_radius(a_radius) {}

  // The default of 0 is not rejected when the effect is created, so content has to supply a useful
  // number.
  int32_t m_unitsPerTile = 0;
  FixedValue m_radius;

  Ref<CombatEffect> CreateResultEffect(CombatEffectParticipant& a_participant,
                                       const Ref<CombatEffectLevelResults>& a_results) override;
};

}  // namespace qorv
