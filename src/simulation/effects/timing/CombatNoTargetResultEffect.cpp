/*
 * Chooses where an effect without a target instance lands. Each OnStart fixes the origin, computes
 * a point from it or from the aimed position, stores that point in the participant's
 * TargetPositionData, and only then calls the base OnStart, so the base class finds the final
 * position there. The variants differ in how they pick the point: a ring, an offset from the
 * source, a random position, a random free tile, or a tile from a list shared between sources.
 * Random draws come from the battle's generator, so their number and order must stay fixed.
 */
#include "simulation/effects/timing/CombatNoTargetResultEffect.h"

#include "foundation/collections/StableSort.h"
#include "foundation/math/FixedMath.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/presentation/CombatPresentationData.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/summons/CombatUnitGroupPlacementData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

// --- CombatNoTargetResultEffect ---

bool CombatNoTargetResultEffect::ValidateContext(const CombatEffectParticipant& a_participant) {
  // One of the two must exist, because FinalizeOriginPoint dereferences the source without a check
  // when there is no origin position.
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  return (record && record->m_source) || a_participant.GetDataByType<OriginPositionData>();
}

CombatNoTargetResultEffect::CombatNoTargetResultEffect(Ref<CombatResultEffectInfo> a_info,
                                                       CombatEffectParticipant& a_participant,
                                                       Ref<CombatEffectLevelResults> a_results)
    : CombatResultEffect(std::move(a_info), a_participant, std::move(a_results)) {
  // A target left in the record would contradict an effect that works on a position, so it is
  // cleared before anything starts.
  if (CombatResultTargetData* record = TargetRecord()) record->m_target = nullptr;
  m_participant->AddCombatEffectData(New<PositionSelectTimeData>(PositionSelectTime::Start));
  m_participant->AddCombatEffectData(New<CombatEffectTimeData>(ResultInfo().m_frameDuration));
}

// An origin already on the participant wins. Otherwise the source's current position is stored, so
// later calls return the same point even if the source has moved since.
FixedVector3 CombatNoTargetResultEffect::FinalizeOriginPoint() {
  if (const auto* origin = m_participant->GetDataByType<OriginPositionData>()) return origin->Position();
  const FixedVector3 position = Source()->Position();
  m_participant->AddCombatEffectData(New<OriginPositionData>(position));
  return position;
}

// Overwrites the aimed position in place. AimedPoint returns the impact point from then on, so
// callers must read the aim first.
void CombatNoTargetResultEffect::SetImpactPoint(FixedVector3 a_point) {
  if (auto* aim = m_participant->GetDataByType<TargetPositionData>()) {
    aim->SetPosition(a_point);
  } else {
    m_participant->AddCombatEffectData(New<TargetPositionData>(a_point));
  }
}

FixedVector3 CombatNoTargetResultEffect::AimedPoint(FixedVector3 a_origin) const {
  const auto* aim = m_participant->GetDataByType<TargetPositionData>();
  return aim ? aim->Position() : a_origin;
}

FixedValue CombatNoTargetResultEffect::ModifiedRadius(FixedValue a_radius) const {
  const auto* modification = m_participant->GetDataByType<CombatResultModificationData>();
  return modification ? modification->GetAreaRadius(a_radius) : a_radius;
}

// --- Cluster ---

CombatClusterResultEffect::CombatClusterResultEffect(Ref<CombatClusterEffectInfo> a_info,
                                                     CombatEffectParticipant& a_participant,
                                                     Ref<CombatEffectLevelResults> a_results)
    : CombatNoTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}
CombatClusterResultEffect::~CombatClusterResultEffect() = default;

void CombatClusterResultEffect::OnStart() {
  const auto& info = static_cast<const CombatClusterEffectInfo&>(*m_info);
  const FixedVector3 origin = FinalizeOriginPoint();
  const FixedValue radius = ModifiedRadius(info.m_radius);
  auto* reached = m_participant->GetDataByType<CombatEffectTargetData>();
  for (int32_t i = 0; i < info.m_clusterCount; ++i) {
    // The step is an integer division, so any remainder widens the gap between the last point and
    // the first. Four points lie at 0, 1/4, 1/2 and 3/4 of the circle. With a count of 0 the loop
    // never runs and nothing is divided.
    const int32_t angle = i * (FixedMath::c_divsPerCircle / info.m_clusterCount);
    const FixedVector3 point(origin.x + FixedMath::Cos(angle) * radius, FixedValue::ZERO,
                             origin.z + FixedMath::Sin(angle) * radius);
    ImpactPoints.push_back(point);
    // Each point starts with a fresh record of reached targets, which is what lets the next point
    // hit the same target again. The shared pointer is stored, not a copy of the list, so
    // OnComplete can put the same list back.
    reached->BeginAnew();
    ImpactEffectTargets.push_back(reached->m_effectedTargets);
    SetImpactPoint(point);
    CombatResultEffect::OnStart();
  }
}

void CombatClusterResultEffect::OnComplete() {
  auto* reached = m_participant->GetDataByType<CombatEffectTargetData>();
  // Both lists were filled together in OnStart and share their index. The points are those chosen
  // at the start, so movement of the source in between does not shift them. Afterwards the
  // participant is left with the last point and its list.
  for (size_t i = 0; i < ImpactPoints.size(); ++i) {
    reached->m_effectedTargets = ImpactEffectTargets[i];
    SetImpactPoint(ImpactPoints[i]);
    CombatResultEffect::OnComplete();
  }
}

// --- Source direction ---

CombatSourceDirectionResultEffect::CombatSourceDirectionResultEffect(Ref<CombatSourceDirectionEffectInfo> a_info,
                                                                     CombatEffectParticipant& a_participant,
                                                                     Ref<CombatEffectLevelResults> a_results)
    : CombatNoTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

void CombatSourceDirectionResultEffect::OnStart() {
  const auto& info = static_cast<const CombatSourceDirectionEffectInfo&>(*m_info);
  FixedVector3 point = FinalizeOriginPoint();
  const TargetableInstance* source = Source();
  // Without a direction or a source the effect lands on the origin itself. Any direction other
  // than None and Forward lands behind the source: with a range of 3, the point is 3 units back
  // along its facing.
  if (info.m_direction != Direction::None && source) {
    const FixedVector3 offset = FixedVector3::Forward(source->Rotation()) * info.m_range;
    point = info.m_direction == Direction::Forward ? point + offset : point - offset;
  }
  SetImpactPoint(point);
  CombatResultEffect::OnStart();
}

// --- Random point ---

CombatRandomResultEffect::CombatRandomResultEffect(Ref<CombatRandomEffectInfo> a_info,
                                                   CombatEffectParticipant& a_participant,
                                                   Ref<CombatEffectLevelResults> a_results)
    : CombatNoTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

// Recorded battles depend on these bounds: they include the origin, although it is added again below, and the lower
// bound of x is compared with the wrong side of the town.
void CombatRandomResultEffect::OnStart() {
  const FixedVector3 origin = FinalizeOriginPoint();
  const FixedValue radius = ModifiedRadius(static_cast<const CombatRandomEffectInfo&>(*m_info).m_radius);
  const TownData& town = TownDataOf(*m_participant);
  // The town is centred on zero, so half its extent bounds each axis. With 45 rows, halfX is 44 *
  // 5.5 = 242.
  const FixedValue halfX = static_cast<float>(town.Rows() - 1) * 5.5f;
  const FixedValue halfZ = static_cast<float>(town.Columns() - 1) * 5.5f;
  const FixedValue maxX = origin.x + radius < halfX ? origin.x + radius : halfX;
  const FixedValue minX = origin.x - radius > halfX ? origin.x - radius : -halfX;
  const FixedValue maxZ = origin.z + radius < halfZ ? origin.z + radius : halfZ;
  const FixedValue minZ = origin.z - radius > -halfZ ? origin.z - radius : -halfZ;

  RandomManager& random = RandomOf(*m_participant);
  // The four draws stay in separate statements to fix their order. As arguments of one function
  // call they could be evaluated in any order, and a replay would then give other positions.
  const FixedValue x = random.NextFixed(minX, maxX);
  const FixedValue z = random.NextFixed(minZ, maxZ);
  // The shift moves the point by up to half a tile on each axis, so the result is not tied to tile
  // corners and can pass the bounds above by that much.
  const FixedValue shiftX = random.NextFixed(-HALF_TILE_SIZE, HALF_TILE_SIZE);
  const FixedValue shiftZ = random.NextFixed(-HALF_TILE_SIZE, HALF_TILE_SIZE);
  SetImpactPoint({origin.x + x + shiftX, FixedValue::ZERO, origin.z + z + shiftZ});
  CombatResultEffect::OnStart();
}

// --- Random tile ---

CombatRandomTileResultEffect::CombatRandomTileResultEffect(Ref<CombatRandomTileEffectInfo> a_info,
                                                           CombatEffectParticipant& a_participant,
                                                           Ref<CombatEffectLevelResults> a_results)
    : CombatNoTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

namespace {

FixedVector3 CornerOf(int32_t a_x, int32_t a_y) {
  return GridData::GenerateGridToWorldCoordinates(a_x, a_y).x_y();
}

// Returns the first free tile on the square rings around the centre, or the centre if the rings exceed the grid.
FixedVector3 FindFallbackPosition(const GridData& a_grid, IntVector2 a_centre, int32_t a_ring) {
  const NodePassageRules& rules = NodePassageRules::DEFAULT_RULES;
  FixedVector3 found;
  // Writes each tested corner to found as a side effect. As || stops at the first success, found
  // holds the tile that passed when the loops return.
  const auto isFree = [&](int32_t a_x, int32_t a_y) {
    found = CornerOf(a_x, a_y);
    return a_grid.IsValidPosition(found, rules);
  };
  // A ring spans 2 * ring + 1 tiles, which must fit the grid on both axes. With both maxima at 40,
  // the last ring tried is 19. The scan order is fixed and draws no random number, so the same
  // grid gives the same tile.
  for (int32_t ring = a_ring; a_grid.ValidMaxX() >= 2 * ring + 1 && a_grid.ValidMaxY() >= 2 * ring + 1; ++ring) {
    for (int32_t x = a_centre.X - ring; x <= a_centre.X + ring; ++x) {
      if (isFree(x, a_centre.Y - ring) || isFree(x, a_centre.Y + ring)) return found;
    }
    // The corners of the ring were already tested by the loop above and are tested again here,
    // which cannot change the result.
    for (int32_t y = a_centre.Y - ring; y <= a_centre.Y + ring; ++y) {
      if (isFree(a_centre.X - ring, y) || isFree(a_centre.X + ring, y)) return found;
    }
  }
  return CornerOf(a_centre.X, a_centre.Y);
}

}  // namespace

void CombatRandomTileResultEffect::OnStart() {
  const FixedVector3 aim = AimedPoint(FinalizeOriginPoint());
  const FixedValue radius = ModifiedRadius(static_cast<const CombatRandomTileEffectInfo&>(*m_info).m_radius);
  // Fractions of a tile are dropped: a radius of 2.5 tiles gives 2, and so a square of 5 by 5
  // tiles. Below one tile, only the centre tile is tested.
  const int32_t tiles = (radius / TILE_SIZE).ToInt();
  const GridData& grid = GridOf(*m_participant);
  const IntVector2 centre = GridData::WorldToGridCoordinates(aim);

  std::vector<FixedVector3> valid;
  // The order of these loops decides which tile a drawn index stands for, so changing it would
  // change recorded battles even with the same random numbers.
  for (int32_t x = centre.X - tiles; x <= centre.X + tiles; ++x) {
    for (int32_t y = centre.Y - tiles; y <= centre.Y + tiles; ++y) {
      const FixedVector3 corner = CornerOf(x, y);
      if (grid.IsValidPosition(corner, NodePassageRules::DEFAULT_RULES)) valid.push_back(corner);
    }
  }
  if (valid.empty()) {
    // The square just searched covers rings 0 to tiles, so the fallback begins one ring further
    // out.
    SetImpactPoint(FindFallbackPosition(grid, centre, tiles + 1));
  } else {
    // The result indexes the list unchecked, which relies on NextInt never returning its upper
    // bound.
    const int32_t index = RandomOf(*m_participant).NextInt(0, static_cast<int32_t>(valid.size()));
    SetImpactPoint(valid[static_cast<size_t>(index)]);
  }
  CombatResultEffect::OnStart();
}

// --- Unit group placement ---

CombatUnitGroupPlacementResultEffect::CombatUnitGroupPlacementResultEffect(
    Ref<CombatUnitGroupPlacementResultEffectInfo> a_info, CombatEffectParticipant& a_participant,
    Ref<CombatEffectLevelResults> a_results)
    : CombatNoTargetResultEffect(std::move(a_info), a_participant, std::move(a_results)) {}

void CombatUnitGroupPlacementResultEffect::OnStart() {
  const auto& info = static_cast<const CombatUnitGroupPlacementResultEffectInfo&>(*m_info);
  const FixedVector3 aim = AimedPoint(FinalizeOriginPoint());
  // The aim is read before SetImpactPoint replaces it with the chosen tile.
  SetImpactPoint(PlaceUnit(*m_participant, As<UnitInstance>(Source()), aim, info.m_radius, info.m_unitsPerTile));
  CombatResultEffect::OnStart();
}

FixedVector3 CombatUnitGroupPlacementResultEffect::PlaceUnit(CombatEffectParticipant& a_participant,
                                                             const UnitInstance* a_unit, FixedVector3 a_target,
                                                             FixedValue a_radius, int32_t a_unitsPerTile) {
  const Ref<CombatUnitGroupPlacementData> placement =
      GetUnitGroupPlacementData(a_participant, a_unit, a_target, a_radius);
  // Without a usable list the unit lands on the target itself, and no tile is selected.
  if (!placement || !placement->Initialized()) return a_target;
  return placement->SelectClosestTile(a_unitsPerTile, RandomOf(a_participant));
}

// The returned pointer is null when no list has been forwarded to this participant.
CombatUnitGroupPlacementData* CombatUnitGroupPlacementResultEffect::GetForwardedUnitGroupPlacementData(
    const CombatEffectParticipant& a_participant) {
  return a_participant.GetForwardedDataByType<CombatUnitGroupPlacementData>();
}

Ref<CombatUnitGroupPlacementData> CombatUnitGroupPlacementResultEffect::GetUnitGroupPlacementData(
    CombatEffectParticipant& a_participant, const UnitInstance* a_unit, FixedVector3 a_target, FixedValue a_radius) {
  Ref<CombatUnitGroupPlacementData> placement(GetForwardedUnitGroupPlacementData(a_participant));
  // An initialized list is reused as it is. The target, radius and passage rules of this call are
  // then ignored, since the first call has already settled them for all sources that share the
  // list.
  if (placement && placement->Initialized()) return placement;

  const auto* modification = a_participant.GetDataByType<CombatResultModificationData>();
  const FixedValue radius = modification ? modification->GetAreaRadius(a_radius) : a_radius;
  const NodePassageRules& rules = a_unit ? a_unit->PassageRules() : NodePassageRules::DEFAULT_RULES;
  const GridData& grid = GridOf(a_participant);
  std::vector<FixedVector3> positions;
  if (grid.IsValidPosition(a_target, rules)) {
    // Samples a square around the target in steps of one tile, starting at -radius. A radius of 2
    // tiles gives 5 by 5 candidates. A radius of 1.5 tiles gives offsets -1.5, -0.5, 0.5 and 1.5,
    // so the target point itself is not among them.
    for (FixedValue x = -radius; x <= radius; x += TILE_SIZE) {
      for (FixedValue z = -radius; z <= radius; z += TILE_SIZE) {
        const FixedVector3 position(a_target.x + x, a_target.y, a_target.z + z);
        if (grid.IsValidPosition(position, rules)) positions.push_back(position);
      }
    }
  } else {
    // The target is blocked. If a building stands there, the nodes along its border become the
    // candidates and the radius plays no part. Any other obstacle, or none, returns null before
    // anything is added to the participant, and PlaceUnit falls back to the target.
    const auto* occupant = dynamic_cast<BuildingTileOccupant*>(grid.GetOccupantAtPosition(a_target));
    if (!occupant || !occupant->BuildingInstance()) return nullptr;
    occupant->BuildingInstance()->PopulateClearBorderNodes(positions, rules);
  }

  // Sort by distance, and randomly for tiles at the same distance. Each comparison draws two random numbers.
  RandomManager& random = RandomOf(a_participant);
  // Squared distance in whole tiles: an offset of one tile on both axes gives 2, and two tiles
  // along one axis give 4.
  const auto distance = [&](FixedVector3 a_position) {
    return ((a_position - a_target) * INV_TILE_SIZE).SqrMagnitude().ToInt();
  };
  // This is not a consistent ordering, because two equally distant tiles can compare differently
  // each time. std::sort must not replace StableSort: it requires a strict weak ordering, and
  // another algorithm would make a different number of comparisons and so of draws.
  StableSort(positions, [&](FixedVector3 a_left, FixedVector3 a_right) {
    // Equal positions return before any random number is drawn.
    if (a_left == a_right) return 0;
    constexpr int32_t c_range = 65536;
    // Distance is scaled by 65536 so that it outweighs the random part. Distance 2 with a draw of
    // 60000 gives 191072, still below distance 3 with a draw of 5, which gives 196613. The sum
    // needs 64 bits, as a distance of 32768 would already overflow 32.
    const int64_t left = random.NextInt(0, c_range) + int64_t{distance(a_left)} * c_range;
    const int64_t right = random.NextInt(0, c_range) + int64_t{distance(a_right)} * c_range;
    return FixedValue::Wrap(left - right);
  });

  // A forwarded but uninitialized record is filled in place, so others that hold the same object
  // see the list too. A new one is created only if none was forwarded.
  if (placement) {
    placement->InitValidTilePositions(positions);
  } else {
    placement = New<CombatUnitGroupPlacementData>(positions);
  }
  a_participant.AddCombatEffectData(placement);
  return placement;
}

}  // namespace qorv
