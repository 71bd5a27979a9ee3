// Effects without a target instance. They select a position when they start, and apply their results there after their
// duration. The random numbers that they draw, and their order, are part of recorded battles.
#pragma once

#include <memory>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatUnitGroupPlacementData;
class UnitInstance;

class CombatNoTargetResultEffect : public CombatResultEffect {
 public:
  // Returns true if the participant defines where the effect starts.
  static bool ValidateContext(const CombatEffectParticipant& a_participant);

 protected:
  CombatNoTargetResultEffect(Ref<CombatResultEffectInfo> a_info, CombatEffectParticipant& a_participant,
                             Ref<CombatEffectLevelResults> a_results);

  FixedVector3 FinalizeOriginPoint();
  void SetImpactPoint(FixedVector3 a_point);
  FixedVector3 AimedPoint(FixedVector3 a_origin) const;  // the origin if there is no target position
  FixedValue ModifiedRadius(FixedValue a_radius) const;
};

// Lands on a ring of points. Each point can hit the same target again.
class CombatClusterResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatClusterResultEffect(Ref<CombatClusterEffectInfo> a_info, CombatEffectParticipant& a_participant,
                            Ref<CombatEffectLevelResults> a_results);
  ~CombatClusterResultEffect() override;

  void OnStart() override;
  void OnComplete() override;

  std::vector<std::shared_ptr<std::vector<Ref<TargetableInstance>>>> ImpactEffectTargets;  // by impact point
  std::vector<FixedVector3> ImpactPoints;
};

// Lands in front of or behind its source.
class CombatSourceDirectionResultEffect : public CombatNoTargetResultEffect {
 public:
  using Direction = SourceDirection;

  CombatSourceDirectionResultEffect(Ref<CombatSourceDirectionEffectInfo> a_info, CombatEffectParticipant& a_participant,
                                    Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands at a random position around the origin. Draws four random numbers.
class CombatRandomResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatRandomResultEffect(Ref<CombatRandomEffectInfo> a_info, CombatEffectParticipant& a_participant,
                           Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands on a random free tile around the target position. Draws one random number if there is such a tile.
class CombatRandomTileResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatRandomTileResultEffect(Ref<CombatRandomTileEffectInfo> a_info, CombatEffectParticipant& a_participant,
                               Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands on the nearest tile with space for another unit. The sources of a power share the list of tiles
// (CombatUnitGroupPlacementData), so that their units spread out.
class CombatUnitGroupPlacementResultEffect : public CombatNoTargetResultEffect {
 public:
  static constexpr int32_t MAX_UNIT_COUNT_PER_TILE = 4;

  CombatUnitGroupPlacementResultEffect(Ref<CombatUnitGroupPlacementResultEffectInfo> a_info,
                                       CombatEffectParticipant& a_participant, Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;

  // Returns the tile for another unit near a_target. The first call fills the list of tiles. Returns a_target if no
  // tile around it is free. a_unit may be null.
  static FixedVector3 PlaceUnit(CombatEffectParticipant& a_participant, const UnitInstance* a_unit,
                                FixedVector3 a_target, FixedValue a_radius, int32_t a_unitsPerTile);
  static Ref<CombatUnitGroupPlacementData> GetUnitGroupPlacementData(CombatEffectParticipant& a_participant,
                                                                     const UnitInstance* a_unit, FixedVector3 a_target,
                                                                     FixedValue a_radius);
  static CombatUnitGroupPlacementData* GetForwardedUnitGroupPlacementData(const CombatEffectParticipant& a_participant);
};

}  // namespace qorv
