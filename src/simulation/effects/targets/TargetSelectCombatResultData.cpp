/*
 * Selects the targets of a combat effect by shape and runs the inherited results on them.
 * RunResults and PreviewTargets share Select, which gathers candidates by side, narrows them to
 * the shape, drops those that fail the requirements and stores the list in a TargetSelectionData
 * on the participant. HasRecordsFor guards this path, so the later steps read the required records
 * without null checks. For a line, ExecuteOnPreEffectResults moves the aim to the end of the line,
 * and a selection after that measures from it. Areas can also be covered in intervals, each taking
 * a band of the full range.
 */
#include "simulation/effects/targets/TargetSelectCombatResultData.h"

#include <algorithm>

#include "foundation/logging/Log.h"
#include "foundation/math/FixedMath.h"
#include "foundation/types/Describe.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/rules/ResultList.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatDisplayData.h"
#include "simulation/effects/results/CombatResultInterfaces.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/StatusEffectSet.h"
#include "simulation/effects/targets/CombatTargetSelectRequirements.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/WorkSpaceData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitGridTracker.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CombatTargetSelectType) {
  type.Namespace("QorvSim.Common");
  QORV_MEMBERS(CombatTargetSelectType, None, Chain, Circle, Cone, EmptyTileCone, Global, Line, SatelliteRadiusGrid,
               SpawnedInstance, Tile);
}

[[maybe_unused]] static LogSubSystem& s_targetSelectLog = LogSubSystem::Create("CombatTargetSelect", LogLevel::All);

QORV_DESCRIBE(TargetSelectCombatResultData) {
  type.Namespace("QorvSim.Common");
  QORV_FIELDS(m_selectType, m_targetRequirements, m_targetType, m_targetingFlags, m_singleEvaluation, m_jumpRadius,
              m_maxTargets, m_jumpFrameDelay, m_radius, m_coneAngle, m_coneHeight, m_lineWidth, m_distance,
              m_tileRadius, m_requiredCorners);
}

using BattleSide = TargetableInstance::BattleSide;
using Filter = Enums::EffectTargetFilter;

TargetSelectCombatResultData::TargetSelectCombatResultData() = default;
TargetSelectCombatResultData::TargetSelectCombatResultData(
    CombatTargetSelectType a_selectType, Filter a_targetType, Ref<CombatTargetSelectRequirements> a_targetRequirements,
    TargetableInstance::TargetingFlags a_targetingFlags, FixedValue a_radius, int32_t a_coneAngle,
    FixedValue a_coneHeight, FixedValue a_lineWidth, FixedValue a_lineDistance, FixedValue a_jumpRadius,
    int32_t a_maxTargets, int32_t a_jumpFrameDelay, int32_t a_tileRadius, int32_t a_requiredCorners)
    : m_selectType(a_selectType),
      m_targetRequirements(std::move(a_targetRequirements)),
      m_targetType(a_targetType),
      m_targetingFlags(a_targetingFlags),
      m_jumpRadius(a_jumpRadius),
      m_maxTargets(a_maxTargets),
      m_jumpFrameDelay(a_jumpFrameDelay),
      m_radius(a_radius),
      m_coneAngle(a_coneAngle),
      m_coneHeight(a_coneHeight),
      m_lineWidth(a_lineWidth),
      m_distance(a_lineDistance),
      m_tileRadius(a_tileRadius),
      m_requiredCorners(a_requiredCorners) {
  m_effectResults = New<ServerShared::ResultList>();
}
TargetSelectCombatResultData::~TargetSelectCombatResultData() = default;

// --- Running the results ---

void TargetSelectCombatResultData::RunResults(CombatEffectParticipant& a_participant) {
  if (m_selectType == CombatTargetSelectType::None) return;
  // This type does its work here. SelectTargets clears its candidates, so a fresh selection is
  // empty and HandleTargets has nothing to run.
  if (m_selectType == CombatTargetSelectType::EmptyTileCone) EmptyTileConeRunResults(a_participant);
  // HandleTargets gets the stored list itself, so targets that Global cuts off also disappear from
  // the selection record.
  if (const auto selection = Select(a_participant)) HandleTargets(a_participant, selection->m_selectedTargets);
}

void TargetSelectCombatResultData::PreviewTargets(CombatEffectParticipant& a_participant) {
  if (m_selectType == CombatTargetSelectType::None) return;
  const auto selection = Select(a_participant);
  if (!selection) return;
  // Calls only results with the preview interface and runs none. Select still stores the selection
  // on the participant, as in a real run.
  RunOnResultType<ITargetingResultDataPreview>(
      [&](auto& a_result) { a_result.PreviewResultData(selection->m_selectedTargets); });
}

// Decides which records each shape needs. The later steps rely on it: a line without
// OriginPositionData makes Select return null, and nothing runs. A shape that reads a further
// record must ask for it here.
bool TargetSelectCombatResultData::HasRecordsFor(const CombatEffectParticipant& a_participant) const {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  if (!record) return false;
  const bool hasAim = a_participant.GetDataByType<TargetPositionData>() != nullptr;
  const bool hasOrigin = a_participant.GetDataByType<OriginPositionData>() != nullptr;
  switch (m_selectType) {
    case CombatTargetSelectType::Circle:
    case CombatTargetSelectType::Tile:
    // Global selects without the aim but needs the record, because GlobalHandleTargets moves it to
    // the middle of the targets.
    case CombatTargetSelectType::Global:
      return hasAim;
    case CombatTargetSelectType::Cone:
    case CombatTargetSelectType::Line:
      return hasAim && hasOrigin;
    case CombatTargetSelectType::Chain:
      return static_cast<bool>(record->m_target);
    case CombatTargetSelectType::SatelliteRadiusGrid:
      return a_participant.GetDataByType<SatelliteTargetData>() != nullptr;
    default:
      return true;
  }
}

Ref<TargetSelectionData> TargetSelectCombatResultData::Select(CombatEffectParticipant& a_participant) const {
  if (!HasRecordsFor(a_participant)) return nullptr;
  Ref<TargetSelectionData> selection(a_participant.GetDataByType<TargetSelectionData>());
  // With single evaluation the first selection is kept for later calls with this participant, even
  // if units have moved since.
  if (selection && m_singleEvaluation) return selection;
  if (!selection) {
    selection = New<TargetSelectionData>();
    a_participant.AddCombatEffectData(selection);
  }
  TargetList& targets = selection->m_selectedTargets;
  // An existing record is refilled and not replaced, so whoever holds it sees the new targets.
  targets.clear();
  GetInitialTargets(a_participant, targets);
  SelectTargets(a_participant, targets);
  TargetableInstance* source = a_participant.GetDataByType<CombatResultTargetData>()->m_source.Get();
  // Comes last because SelectTargets can replace the list: SpawnedInstance brings in instances
  // that GetInitialTargets has not filtered.
  std::erase_if(targets, [&](const Ref<TargetableInstance>& a_target) {
    return !MeetsTargetingRequirements(a_participant, a_target.Get(), source);
  });
  return selection;
}

// --- Candidates ---

void TargetSelectCombatResultData::GetInitialTargets(CombatEffectParticipant& a_participant,
                                                     TargetList& a_targets) const {
  if (m_selectType == CombatTargetSelectType::SpawnedInstance) return;
  // Towers and other buildings count as defenders, and all buildings belong to the defenders.
  const auto* unit = As<UnitInstance>(a_participant.GetDataByType<CombatResultTargetData>()->m_source.Get());
  const bool isAttacker = unit && unit->Side() == BattleSide::Attacker;
  const bool friendlyUnits = ContainsType(m_targetType, Filter::FriendlyUnits);
  const bool enemyUnits = ContainsType(m_targetType, Filter::EnemyUnits);
  // Turns friend and enemy into sides. For EnemyUnits, an attacking unit as source gives the
  // defenders, while a tower gives the attackers.
  const bool attackers = isAttacker ? friendlyUnits : enemyUnits;
  const bool defenders = isAttacker ? enemyUnits : friendlyUnits;
  // For a defending source only FriendlyBuildings counts, as the attackers have no buildings.
  const bool buildings = ContainsType(m_targetType, isAttacker ? Filter::EnemyBuildings : Filter::FriendlyBuildings);

  const TownInstance& town = TownOf(a_participant);
  const bool isCircle = m_selectType == CombatTargetSelectType::Circle;
  // Only circle and cone are gathered around a centre; the other types start from the whole town.
  if (!isCircle && m_selectType != CombatTargetSelectType::Cone) {
    const auto addAll = [&](const auto& a_units) {
      for (const auto& candidate : a_units) {
        if (candidate->CanBeTargeted(m_targetingFlags)) a_targets.push_back(candidate);
      }
    };
    if (attackers) addAll(town.Attackers());
    if (defenders) addAll(town.Defenders());
    if (buildings) town.PopulateBuildingTargets(a_targets, m_targetingFlags, true);
    return;
  }

  // Collect all candidates in a square around the area. SelectTargets then tests the exact shape.
  const FixedVector3 centre = isCircle ? a_participant.GetDataByType<TargetPositionData>()->Position()
                                       : a_participant.GetDataByType<OriginPositionData>()->Position();
  FixedValue radius = isCircle ? CircleComputeRadius(a_participant) : ConeComputeHeight(a_participant);
  // The search need only reach the outer edge of the current band: a radius of 10 with End 0.5 is
  // searched to 5.
  if (const auto* interval = a_participant.GetDataByType<TargetSelectIntervalData>()) radius *= interval->End;
  if (attackers || defenders) {
    std::vector<UnitInstance*>& units = a_participant.Game->WorkSpace->m_getInitialTargetsWork;
    a_participant.Game->UnitGrid->FindUnitsSquare(centre, radius, units);
    for (UnitInstance* candidate : units) {
      const bool isSideIncluded = candidate->Side() == BattleSide::Attacker ? attackers : defenders;
      if (isSideIncluded && candidate->CanBeTargeted(m_targetingFlags)) a_targets.emplace_back(candidate);
    }
  }
  if (buildings) {
    static std::vector<Ref<BuildingInstance>> s_work;  // empty between calls
    GridOf(a_participant).GetBuildingsInSquare(centre, radius, m_targetingFlags, s_work);
    a_targets.insert(a_targets.end(), s_work.begin(), s_work.end());
    // Drops the references, which the static list would otherwise hold until its next use.
    s_work.clear();
  }
}

bool TargetSelectCombatResultData::MeetsTargetingRequirements(CombatEffectParticipant& a_participant,
                                                              TargetableInstance* a_target,
                                                              TargetableInstance* a_source) const {
  // The order matters: a null entry has to be caught before the calls on it, and the requirements
  // take the target by reference.
  return a_target && a_target->StatusEffects() && a_target->ValidTarget() &&
         TestTargetRequirements(a_participant, *a_target, a_source);
}

bool TargetSelectCombatResultData::TestTargetRequirements(CombatEffectParticipant& a_participant,
                                                          TargetableInstance& a_target,
                                                          TargetableInstance* a_source) const {
  if (!m_targetRequirements) return true;
  WorkSpaceData& work = *a_participant.Game->WorkSpace;
  if (!work.m_targetRequirementsParticipant) {
    // Does not use an id of the battle. This participant is only created once, so a replay would assign other ids.
    work.m_targetRequirementsParticipant = New<CombatEffectParticipant>(-1, a_participant.Game);
    work.m_targetRequirementsTED = New<TargetEventData>();
    work.m_targetRequirementsCRTD = New<CombatResultTargetData>();
    work.m_targetRequirementsParticipant->AddCombatEffectData(work.m_targetRequirementsTED);
    work.m_targetRequirementsParticipant->AddCombatEffectData(work.m_targetRequirementsCRTD);
  }
  // The participant is reused through the WorkSpace, so game, target and source are all set again
  // for each test. A value left out would still be that of the previous candidate.
  work.m_targetRequirementsParticipant->Game = a_participant.Game;
  work.m_targetRequirementsTED->SetUnit(Ref<TargetableInstance>(&a_target));
  work.m_targetRequirementsCRTD->m_target = Ref<TargetableInstance>(&a_target);
  work.m_targetRequirementsCRTD->m_source = Ref<TargetableInstance>(a_source);
  return m_targetRequirements->TestRequirement(*work.m_targetRequirementsParticipant);
}

// --- Shapes ---

struct TargetSelectCombatResultData::Band {
  // The part of the range that the current step covers. With a range of 8, Start 0.25 and End 0.5
  // it runs from 2 to 4. Without an interval it ends at a_range, and no target counts as reached.
  Band(const CombatEffectParticipant& a_participant, FixedValue a_range) : max(a_range) {
    const auto* interval = a_participant.GetDataByType<TargetSelectIntervalData>();
    if (!interval) return;
    min = a_range * interval->Start;
    max = a_range * interval->End;
    if (const auto* record = a_participant.GetDataByType<CombatEffectTargetData>())
      reached = record->m_effectedTargets.get();
  }
  // Keeps a target from being hit twice. Neighbouring bands share their border: at distance 4 a
  // target lies in the band from 2 to 4 and also in the one from 4 to 6.
  bool WasReached(const Ref<TargetableInstance>& a_target) const {
    return reached && std::find(reached->begin(), reached->end(), a_target) != reached->end();
  }

  FixedValue min;
  FixedValue max;
  // Points into the participant's CombatEffectTargetData, so a Band must not outlive that record.
  const TargetList* reached = nullptr;
};

// Used for the candidate square as well as for the exact test. If the square ignored the
// modification, an enlarged circle would miss targets at its rim.
FixedValue TargetSelectCombatResultData::CircleComputeRadius(const CombatEffectParticipant& a_participant) const {
  const auto* modification = a_participant.GetDataByType<CombatResultModificationData>();
  return modification ? modification->GetAreaRadius(m_radius) : m_radius;
}

FixedValue TargetSelectCombatResultData::ConeComputeHeight(const CombatEffectParticipant& a_participant) const {
  const auto* modification = a_participant.GetDataByType<CombatResultModificationData>();
  return modification ? modification->GetAreaRadius(m_coneHeight) : m_coneHeight;
}

void TargetSelectCombatResultData::SelectTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) const {
  switch (m_selectType) {
    case CombatTargetSelectType::Chain:
      return ChainSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::Circle:
      return CircleSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::Cone:
      return ConeSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::EmptyTileCone:
      return a_targets.clear();
    case CombatTargetSelectType::Line:
      return LineSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::SatelliteRadiusGrid:
      return SatelliteRadiusGridSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::SpawnedInstance:
      // Without a source the list stays empty, since GetInitialTargets adds nothing for this type.
      if (const auto& source = a_participant.GetDataByType<CombatResultTargetData>()->m_source) {
        a_targets = source->SpawnedInstances();
      }
      return;
    case CombatTargetSelectType::Tile:
      return TileSelectTargets(a_participant, a_targets);
    case CombatTargetSelectType::Global:
    case CombatTargetSelectType::None:
      return;
  }
}

void TargetSelectCombatResultData::CircleSelectTargets(CombatEffectParticipant& a_participant,
                                                       TargetList& a_targets) const {
  const FixedVector3 centre = a_participant.GetDataByType<TargetPositionData>()->Position();
  const Band band(a_participant, CircleComputeRadius(a_participant));
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) {
    const FixedValue distance = a_target->DistanceFromPoint(centre);
    return distance > band.max || distance < band.min || band.WasReached(a_target);
  });
}

void TargetSelectCombatResultData::ConeSelectTargets(CombatEffectParticipant& a_participant,
                                                     TargetList& a_targets) const {
  const FixedVector3 origin = a_participant.GetDataByType<OriginPositionData>()->Position();
  const FixedVector2 direction = (a_participant.GetDataByType<TargetPositionData>()->Position() - origin).xz();
  // An aim on the origin gives no direction, and a zero vector cannot be normalised, so nothing is
  // hit.
  if (direction.Magnitude() <= FixedValue::Epsilon) return a_targets.clear();
  const FixedValue height = ConeComputeHeight(a_participant);
  const Band band(a_participant, height);
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) {
    return !IsInCone(origin, direction, *a_target, band, height) || band.WasReached(a_target);
  });
}

bool TargetSelectCombatResultData::IsInCone(FixedVector3 a_origin, FixedVector2 a_direction,
                                            TargetableInstance& a_target, const Band& a_band,
                                            FixedValue a_height) const {
  FixedVector2 direction = a_direction;
  direction.Normalize();
  // The angle is measured from the centre line to each side, so a value of 30 opens a cone of 60.
  const int32_t spread = FixedMath::ToFixedAngle(static_cast<float>(m_coneAngle));
  const FixedVector3 closest = a_target.GetClosestTargetPoint(a_origin);

  const auto isPointInside = [&] {
    FixedVector2 offset = (closest - a_origin).xz();
    // Holds the squared distance, which is why the limits are squared below: a band from 2 to 4
    // admits 4 to 16.
    const FixedValue distance = offset.SqrMagnitude();
    // At the origin itself there is no direction to test. Such a target belongs to the band that
    // starts at zero and to no later one.
    if (a_band.min == FixedValue::ZERO && distance == FixedValue::ZERO) return true;
    if (distance < a_band.min * a_band.min || distance > a_band.max * a_band.max) return false;
    offset.Normalize();
    // The product of two unit vectors is the cosine of the angle between them, and it grows as the
    // angle shrinks. A value above the cosine of spread therefore means that the point lies
    // between the two edges.
    return FixedVector2::Dot(offset, direction) > FixedMath::Cos(spread);
  };
  if (isPointInside()) return true;

  // A building can overlap the cone although its closest point is outside.
  const auto* building = As<BuildingInstance>(&a_target);
  // Without a tile the covered ground is unknown. The limit is the full height of the cone, not
  // the end of the current band.
  if (!building || !building->Tile || (closest - a_origin).Magnitude() > a_height) return false;
  const FixedVector2 first = building->Tile->GridPosFixedVector();
  // The building's rectangle on the ground: at grid position 4, 6 and with a size of 3 by 3 it
  // reaches from 4, 6 to 7, 9, in units of TILE_SIZE.
  const FixedVector2 low = first * TILE_SIZE;
  const FixedVector2 high = (first + building->Template()->DimensionFixedVector()) * TILE_SIZE;
  const FixedVector2 origin = a_origin.xz();
  const auto isCovered = [&](FixedVector2 a_way, FixedValue a_distance) {
    // Goes a_distance along the ray and asks whether that point lies in the rectangle, borders
    // included.
    const FixedVector2 point = origin + a_way * a_distance;
    return low.x <= point.x && point.x <= high.x && low.y <= point.y && point.y <= high.y;
  };
  const int32_t angle = FixedMath::Atan2(direction.x, direction.y);
  const FixedVector2 left = FixedVector2::Forward(angle + spread);
  const FixedVector2 right = FixedVector2::Forward(angle - spread);
  // Tests up to seven points of the band. For a band from 2 to 6 these are 2, 4 and 6 on the
  // centre line and 2 and 6 on both edges. A band that starts at zero needs no near points on the
  // edges, since they coincide with the origin.
  return isCovered(direction, a_band.min) || isCovered(direction, a_band.max) ||
         isCovered(direction, (a_band.min + a_band.max) / FixedValue::TWO) || isCovered(left, a_band.max) ||
         isCovered(right, a_band.max) ||
         (a_band.min != FixedValue::ZERO && (isCovered(left, a_band.min) || isCovered(right, a_band.min)));
}

void TargetSelectCombatResultData::LineSelectTargets(CombatEffectParticipant& a_participant,
                                                     TargetList& a_targets) const {
  FixedVector3 origin = a_participant.GetDataByType<OriginPositionData>()->Position();
  // Not normalised: its length is the distance to the aim, which the interval below divides.
  const FixedVector3 direction = (a_participant.GetDataByType<TargetPositionData>()->Position() - origin).xz().x_y();
  if (direction.Magnitude() <= FixedValue::Epsilon) return a_targets.clear();
  // With a negative m_distance the line ends at the aim.
  FixedValue length = m_distance >= FixedValue::ZERO ? m_distance : direction.Magnitude();
  const Band band(a_participant, length);
  if (const auto* interval = a_participant.GetDataByType<TargetSelectIntervalData>()) {
    // Computed before origin moves, as both factors count from the original start. With the aim 10
    // away, Start 0.2 and End 0.5, the piece runs from 2 to 5 and is 3 long.
    const FixedVector3 end = origin + direction * interval->End;
    origin += direction * interval->Start;
    length = (end - origin).Magnitude();
  }
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) {
    return !IsInLine(origin, direction, length, *a_target) || band.WasReached(a_target);
  });
}

bool TargetSelectCombatResultData::IsInLine(FixedVector3 a_origin, FixedVector3 a_direction, FixedValue a_length,
                                            TargetableInstance& a_target) const {
  const FixedVector3 offset = (a_target.Position() - a_origin).xz().x_y();
  if (offset.Magnitude() == FixedValue::ZERO) return true;
  FixedVector3 direction = a_direction;
  direction.Normalize();
  const FixedValue along = FixedVector3::Dot(offset, direction);
  if (along < FixedValue::ZERO) return false;
  const FixedVector3 beside = a_origin.xz().x_y() + direction * along;
  // The centre line passes through the target itself, as it can with a building, so the width does
  // not matter.
  if (a_target.DistanceFromPoint(beside) == FixedValue::ZERO && along < a_length) return true;
  // Otherwise the point of the target nearest to the centre line decides, so a large target can be
  // hit at its edge.
  const FixedVector3 closest = a_target.GetClosestTargetPoint(beside) - a_origin;
  const FixedValue closestAlong = FixedVector3::Dot(closest, direction);
  if (closestAlong > a_length) return false;
  // What remains without the part along the line is the sideways distance. It may be up to half
  // the width: with a width of 2, 0.8 passes and 1.2 does not.
  return (closest - direction * closestAlong).Magnitude() <= m_lineWidth * FixedValue::POINTFIVE;
}

void TargetSelectCombatResultData::TileSelectTargets(CombatEffectParticipant& a_participant,
                                                     TargetList& a_targets) const {
  const FixedVector3 aim = a_participant.GetDataByType<TargetPositionData>()->Position();
  const IntVector2 tile = GridData::WorldToGridCoordinatesFloorInt(aim.x.ToFloat(), aim.z.ToFloat());
  auto& onTile = a_participant.Game->WorkSpace->m_targetsInTileWork;
  TownOf(a_participant).GetAllTargetsOnTile(tile, onTile);
  // Keeps the candidates that stand on the tile. The town is asked only for the tile, so side and
  // flags must come from the candidate list.
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) {
    return std::find(onTile.begin(), onTile.end(), a_target) == onTile.end();
  });
  onTile.clear();
}

// --- Handling the targets ---

void TargetSelectCombatResultData::HandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) {
  if (m_selectType == CombatTargetSelectType::Global) {
    GlobalHandleTargets(a_participant, a_targets);
  } else if (m_selectType == CombatTargetSelectType::Chain) {
    ChainHandleTargets(a_participant, a_targets);
  } else {
    DefaultHandleTargets(a_participant, a_targets);
  }
}

void TargetSelectCombatResultData::DefaultHandleTargets(CombatEffectParticipant& a_participant,
                                                        const TargetList& a_targets) {
  // Held for the whole loop, so each branch gets the same source even if a result changes the
  // record.
  const Ref<TargetableInstance> source = a_participant.GetDataByType<CombatResultTargetData>()->m_source;
  for (size_t i = 0; i < a_targets.size(); ++i) {
    const Ref<CombatEffectParticipant> branch = a_participant.CreateBranchParticipant();
    // Each target gets a branch with a new record, so the results find it as m_target and the
    // record of a_participant is not overwritten.
    branch->AddCombatEffectData(New<CombatResultTargetData>(a_targets[i], source));
    // Has to name the base class: RunResults of this class would select targets again for each
    // branch.
    CombatResultData::RunResults(*branch);
  }
}

void TargetSelectCombatResultData::GlobalHandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) {
  // A negative limit takes all. A limit of 5 keeps the first 5 of 8, in the order in which
  // GetInitialTargets adds them: attackers, defenders, buildings.
  if (m_maxTargets >= 0 && a_targets.size() > static_cast<size_t>(m_maxTargets)) {
    a_targets.resize(static_cast<size_t>(m_maxTargets));
  }
  // Also prevents a division by zero in the average.
  if (a_targets.empty()) return;
  FixedVector3 sum;
  for (const Ref<TargetableInstance>& target : a_targets) sum += target->Position();
  // Moves the aim to the average position before the results run: targets at x 2 and 6 give 4.
  a_participant.GetDataByType<TargetPositionData>()->SetPosition(sum * (1.0f / static_cast<float>(a_targets.size())));
  DefaultHandleTargets(a_participant, a_targets);
}

void TargetSelectCombatResultData::ExecuteOnPreEffectResults(CombatEffectParticipant& a_participant) {
  // For the other types nothing happens here, not even the call of the base class.
  if (m_selectType != CombatTargetSelectType::Line) return;
  auto* aim = a_participant.GetDataByType<TargetPositionData>();
  const auto* origin = a_participant.GetDataByType<OriginPositionData>();
  if (aim && origin) {
    FixedVector3 direction = aim->Position() - origin->Position();
    direction.Normalize();
    // A negative distance gives the line the width of the town. LineSelectTargets then takes this
    // length from the moved aim.
    const FixedValue length = m_distance >= FixedValue::ZERO ? m_distance : TownWidth(a_participant);
    // From now on the aim marks the end of the line instead of the chosen point, so intervals
    // divide the whole line.
    aim->SetPosition(origin->Position() + direction * length);
  }
  // The line is not tied to a single target, so the results called next find only the source in
  // the record.
  if (auto* record = a_participant.GetDataByType<CombatResultTargetData>()) record->m_target = nullptr;
  CombatResultData::ExecuteOnPreEffectResults(a_participant);
}

// --- Display ---

Ref<CombatEffectData> TargetSelectCombatResultData::GetTargetingEffectData(
    const CombatEffectParticipant& a_participant) const {
  switch (m_selectType) {
    case CombatTargetSelectType::Circle:
      // Includes the modification, unlike PopulateDisplayData, which has no participant and shows
      // the plain values.
      return New<CombatEffectRadiusAreaData>(CircleComputeRadius(a_participant).ToFloat());
    case CombatTargetSelectType::Cone:
      return New<CombatEffectRadiusAreaData>(ConeComputeHeight(a_participant).ToFloat());
    case CombatTargetSelectType::Line:
      return New<CombatEffectRectangleAreaData>(m_lineWidth.ToFloat(), m_distance.ToFloat());
    case CombatTargetSelectType::Tile:
      return New<CombatEffectRectangleAreaData>(TILE_SIZE.ToFloat(), TILE_SIZE.ToFloat());
    default:
      return nullptr;
  }
}

void TargetSelectCombatResultData::PopulateTargetingEffectData(CombatEffectParticipant& a_participant) const {
  if (Ref<CombatEffectData> area = GetTargetingEffectData(a_participant)) {
    a_participant.AddCombatEffectData(std::move(area));
  }
}

void TargetSelectCombatResultData::PopulateDisplayData(CombatDisplayDataContainer& a_displayData) const {
  CombatResultData::PopulateDisplayData(a_displayData);
  switch (m_selectType) {
    case CombatTargetSelectType::Chain:
      return a_displayData.Add<ChainDisplayData>(m_maxTargets, m_jumpRadius, m_targetType, m_targetRequirements);
    case CombatTargetSelectType::Circle:
      return a_displayData.Add<AoEDisplayData>(m_radius.ToFloat(), m_targetType, m_targetRequirements);
    case CombatTargetSelectType::Cone:
      return a_displayData.Add<ConeAngleDisplayData>(m_coneAngle, m_coneHeight, m_targetType, m_targetRequirements);
    case CombatTargetSelectType::Global:
      return a_displayData.Add<GlobalAreaDisplayData>(m_maxTargets, m_targetRequirements);
    case CombatTargetSelectType::Line:
      return a_displayData.Add<LineWidthDisplayData>(m_lineWidth, m_distance, m_targetType, m_targetRequirements);
    case CombatTargetSelectType::SatelliteRadiusGrid:
      return a_displayData.Add<TileRadiusDisplayData>(m_tileRadius);
    // Tile, EmptyTileCone and SpawnedInstance add no entry of their own to that of the base class.
    default:
      return;
  }
}

}  // namespace qorv
