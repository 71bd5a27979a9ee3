// A result block that selects its own targets: all in a circle, cone, line or tile, all in the town, a chain, the units
// that the source has summoned, or those around satellite towers. It runs its results once for each target, in the
// order of selection. EmptyTileCone selects no targets, but runs the results once for a free road tile.
#pragma once

#include <vector>

#include "foundation/math/FixedVectors.h"
#include "foundation/math/IntVector2.h"
#include "foundation/types/Enums.h"
#include "simulation/effects/results/CombatResultData.h"
#include "simulation/units/TargetableInstance.h"

namespace qorv {

class CombatEffectData;
class CombatTargetSelectRequirements;
class TargetSelectionData;

enum class CombatTargetSelectType : int32_t {
  None,
  Chain,
  Circle,
  Cone,
  EmptyTileCone,
  Global,
  Line,
  SatelliteRadiusGrid,
  SpawnedInstance,
  Tile,
};
QORV_ENUM(CombatTargetSelectType)

// Returns true if a_type contains all bits of a_value.
constexpr bool ContainsType(Enums::EffectTargetFilter a_type, Enums::EffectTargetFilter a_value) {
  return (static_cast<int32_t>(a_type) & static_cast<int32_t>(a_value)) == static_cast<int32_t>(a_value);
}

class TargetSelectCombatResultData : public CombatResultData {
  QORV_TYPE(TargetSelectCombatResultData, CombatResultData)
 public:
  using TargetList = std::vector<Ref<TargetableInstance>>;

  TargetSelectCombatResultData();
  TargetSelectCombatResultData(CombatTargetSelectType a_selectType, Enums::EffectTargetFilter a_targetType,
                               Ref<CombatTargetSelectRequirements> a_targetRequirements,
                               TargetableInstance::TargetingFlags a_targetingFlags, FixedValue a_radius,
                               int32_t a_coneAngle, FixedValue a_coneHeight, FixedValue a_lineWidth,
                               FixedValue a_lineDistance, FixedValue a_jumpRadius, int32_t a_maxTargets,
                               int32_t a_jumpFrameDelay, int32_t a_tileRadius, int32_t a_requiredCorners);
  ~TargetSelectCombatResultData() override;

  void PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const override;
  // Only lines use this: the effect ends at the length of the line and no longer follows its target.
  void ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant) override;
  void RunResults(CombatEffectParticipant& a_participant) override;

  CombatTargetSelectType SelectType() const { return m_selectType; }
  // Selects the targets and lets the results display them.
  void PreviewTargets(CombatEffectParticipant& a_participant);
  // Adds the size of the area, which is used for display.
  void PopulateTargetingEffectData(CombatEffectParticipant& a_participant) const;
  // Removes the targets that the satellites do not cover. a_centres contains the tiles of the satellites.
  void RemoveUncovered(const std::vector<IntVector2>& a_centres, const TargetList& a_satellites,
                       TargetList& a_targets) const;

  // Authored fields. Distances are in world units, angles in degrees.
  CombatTargetSelectType m_selectType = CombatTargetSelectType::None;
  Ref<CombatTargetSelectRequirements> m_targetRequirements;
  Enums::EffectTargetFilter m_targetType = Enums::EffectTargetFilter::None;
  TargetableInstance::TargetingFlags m_targetingFlags = TargetableInstance::TargetingFlags::None;
  bool m_singleEvaluation = false;  // selects targets only once per participant
  FixedValue m_jumpRadius;
  int32_t m_maxTargets = 0;
  int32_t m_jumpFrameDelay = 5;  // ticks
  FixedValue m_radius;
  int32_t m_coneAngle = 0;  // to each side
  FixedValue m_coneHeight;
  FixedValue m_lineWidth;
  FixedValue m_distance;  // length of a line; negative: the width of the town
  int32_t m_tileRadius = 0;
  int32_t m_requiredCorners = 0;

 private:
  // The part of the range that counts, and the targets that the effect has already hit.
  struct Band;

  bool HasRecordsFor(const CombatEffectParticipant& a_participant) const;
  // Returns the targets, which are stored in the participant. Returns null if it lacks data that the shape needs.
  Ref<TargetSelectionData> Select(CombatEffectParticipant& a_participant) const;
  void GetInitialTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void SelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void CircleSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void ConeSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void LineSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void TileSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  bool IsInCone(FixedVector3 a_origin, FixedVector2 a_direction, TargetableInstance& a_target, const Band& a_band,
                FixedValue a_height) const;
  bool IsInLine(FixedVector3 a_origin, FixedVector3 a_direction, FixedValue a_length,
                TargetableInstance& a_target) const;
  bool MeetsTargetingRequirements(CombatEffectParticipant& a_participant, TargetableInstance* a_target,
                                  TargetableInstance* a_source) const;
  bool TestTargetRequirements(CombatEffectParticipant& a_participant, TargetableInstance& a_target,
                              TargetableInstance* a_source) const;
  void HandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets);
  void DefaultHandleTargets(CombatEffectParticipant& a_participant, const TargetList& a_targets);
  void GlobalHandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets);
  FixedValue CircleComputeRadius(const CombatEffectParticipant& a_participant) const;
  FixedValue ConeComputeHeight(const CombatEffectParticipant& a_participant) const;
  Ref<CombatEffectData> GetTargetingEffectData(const CombatEffectParticipant& a_participant) const;

  // Implemented in TargetSelectSpecialShapes.cpp.
  void ChainSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void ChainHandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets);
  void EmptyTileConeRunResults(CombatEffectParticipant& a_participant);
  void SatelliteRadiusGridSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
};

}  // namespace qorv
