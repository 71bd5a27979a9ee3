// A result block that finds its own targets: all within a circle, cone, line or tile, everyone, a chain, the source's
// summons, or those around satellite towers. It then runs its results once for each, in the order in which it found
// them. A cone of empty tiles reaches nobody, but runs the results once, aimed at a free road tile.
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

// Whether the first has every bit of the second.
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
  // Only a line does anything here: it ends at its own length, and no longer follows its target.
  void ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant) override;
  void RunResults(CombatEffectParticipant& a_participant) override;

  CombatTargetSelectType SelectType() const { return m_selectType; }
  // Selects, and lets the results show whom they would reach.
  void PreviewTargets(CombatEffectParticipant& a_participant);
  // Adds the size of the area, for whoever shows it.
  void PopulateTargetingEffectData(CombatEffectParticipant& a_participant) const;
  // Of these targets those around whom the satellites stand, each at its tile.
  void KeepCovered(const std::vector<IntVector2>& a_centres, const TargetList& a_satellites,
                   TargetList& a_targets) const;

  // As authored. Distances are in world units, angles in degrees.
  CombatTargetSelectType m_selectType = CombatTargetSelectType::None;
  Ref<CombatTargetSelectRequirements> m_targetRequirements;
  Enums::EffectTargetFilter m_targetType = Enums::EffectTargetFilter::None;
  TargetableInstance::TargetingFlags m_targetingFlags = TargetableInstance::TargetingFlags::None;
  bool m_singleEvaluation = false;  // selects once for a participant and keeps to that
  FixedValue m_jumpRadius;
  int32_t m_maxTargets = 0;
  int32_t m_jumpFrameDelay = 5;  // in ticks
  FixedValue m_radius;
  int32_t m_coneAngle = 0;  // to either side
  FixedValue m_coneHeight;
  FixedValue m_lineWidth;
  FixedValue m_distance;  // of a line; negative: up to the aimed point
  int32_t m_tileRadius = 0;
  int32_t m_requiredCorners = 0;

 private:
  // The part of the range that counts, and whom the effect has reached before.
  struct Band;

  bool HasRecordsFor(const CombatEffectParticipant& a_participant) const;
  // The targets, kept by the participant; none when it lacks a record that the shape needs.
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

  // In TargetSelectSpecialShapes.cpp.
  void ChainSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
  void ChainHandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets);
  void EmptyTileConeRunResults(CombatEffectParticipant& a_participant);
  void SatelliteRadiusGridSelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const;
};

}  // namespace qorv
