// The effects that are aimed at nobody: they choose where they land when they start, and apply their results there once
// their duration is over. What they draw from the battle's generator, and in which order, is part of the battle.
#pragma once

#include <memory>
#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "simulation/effects/timing/CombatResultEffect.h"
#include "simulation/effects/timing/CombatResultEffectInfo.h"

namespace qorv {

class CombatUnitGroupPlacementData;
class GridData;
class UnitInstance;

class CombatNoTargetResultEffect : public CombatResultEffect {
 public:
  // Whether the participant tells where the effect starts.
  static bool ValidateContext(const CombatEffectParticipant& a_participant);

 protected:
  CombatNoTargetResultEffect(Ref<CombatResultEffectInfo> a_info, CombatEffectParticipant& a_participant,
                             Ref<CombatEffectLevelResults> a_results);

  FixedVector3 FinalizeOriginPoint();
  void SetImpactPoint(FixedVector3 a_point);
  FixedVector3 AimedPoint(FixedVector3 a_origin) const;  // the origin when nothing is aimed at
  FixedValue ModifiedRadius(FixedValue a_radius) const;
};

// Lands on a ring of points, and may hit the same target from several of them.
class CombatClusterResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatClusterResultEffect(Ref<CombatClusterEffectInfo> a_info, CombatEffectParticipant& a_participant,
                            Ref<CombatEffectLevelResults> a_results);
  ~CombatClusterResultEffect() override;

  void OnStart() override;
  void OnComplete() override;

  std::vector<std::shared_ptr<std::vector<Ref<TargetableInstance>>>> ImpactEffectTargets;  // by point
  std::vector<FixedVector3> ImpactPoints;
};

// Lands before or behind its source.
class CombatSourceDirectionResultEffect : public CombatNoTargetResultEffect {
 public:
  using Direction = SourceDirection;

  CombatSourceDirectionResultEffect(Ref<CombatSourceDirectionEffectInfo> a_info, CombatEffectParticipant& a_participant,
                                    Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands anywhere around. Draws four numbers.
class CombatRandomResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatRandomResultEffect(Ref<CombatRandomEffectInfo> a_info, CombatEffectParticipant& a_participant,
                           Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands on a free tile around. Draws one number when there is such a tile.
class CombatRandomTileResultEffect : public CombatNoTargetResultEffect {
 public:
  CombatRandomTileResultEffect(Ref<CombatRandomTileEffectInfo> a_info, CombatEffectParticipant& a_participant,
                               Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;
};

// Lands on the next free tile of a group that several sources share.
class CombatUnitGroupPlacementResultEffect : public CombatNoTargetResultEffect {
 public:
  static constexpr int32_t MAX_UNIT_COUNT_PER_TILE = 4;

  CombatUnitGroupPlacementResultEffect(Ref<CombatUnitGroupPlacementResultEffectInfo> a_info,
                                       CombatEffectParticipant& a_participant, Ref<CombatEffectLevelResults> a_results);
  void OnStart() override;

  // The tile for one more unit near the target: that of the group's shared record, which the first effect of the group
  // fills. The target itself where no tile around it is free. a_unit may be none.
  static FixedVector3 PlaceUnit(CombatEffectParticipant& a_participant, const UnitInstance* a_unit,
                                FixedVector3 a_target, FixedValue a_radius, int32_t a_unitsPerTile);
  static Ref<CombatUnitGroupPlacementData> GetUnitGroupPlacementData(CombatEffectParticipant& a_participant,
                                                                     const UnitInstance* a_unit, FixedVector3 a_target,
                                                                     FixedValue a_radius);
  static CombatUnitGroupPlacementData* GetForwardedUnitGroupPlacementData(const CombatEffectParticipant& a_participant);
};

}  // namespace qorv
