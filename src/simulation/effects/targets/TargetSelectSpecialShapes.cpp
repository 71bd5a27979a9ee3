// TargetSelectCombatResultData: the shapes that need more than a test of each candidate. These are chains, free road
// tiles, and the areas of satellite towers.
#include <algorithm>

#include "foundation/math/FixedMath.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/effects/CombatEffectParticipant.h"
#include "simulation/effects/EffectContext.h"
#include "simulation/effects/results/CombatResultRecords.h"
#include "simulation/effects/status/JumpDelayProcess.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/effects/targets/TargetSelectionRecords.h"
#include "simulation/game/GameInstance.h"
#include "simulation/game/RandomManager.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/town/grid/RoadTileOccupant.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

// --- Chain ---

void TargetSelectCombatResultData::ChainSelectTargets(CombatEffectParticipant& a_participant,
                                                      TargetList& a_targets) const {
  // A chain of one hit makes no jump, so neither the primary target nor any distance is read here.
  // ChainHandleTargets later replaces the one entry kept with the primary target.
  if (m_maxTargets == 1) {
    if (!a_targets.empty()) a_targets.resize(1);
    return;
  }
  // The participant must already carry this record with its target set. The primary target leaves
  // the list because ChainHandleTargets puts it back at the front.
  const Ref<TargetableInstance> primary = a_participant.GetDataByType<CombatResultTargetData>()->m_target;
  std::erase(a_targets, primary);
  // Below 1 the number of hits has no limit, so no total reach can be computed and all candidates
  // stay.
  if (m_maxTargets < 1) return;
  // The first hit needs no jump. With 4 targets and a jump radius of 3, the chain makes 3 jumps,
  // so candidates farther than 9 from the primary target are dropped.
  const FixedValue reach = FixedValue(static_cast<float>(m_maxTargets - 1)) * m_jumpRadius;
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) {
    return a_target->DistanceFromPoint(primary->Position()) > reach;
  });
}

// Jumps from each target to the closest one in reach that was not hit yet. Walls are only selected if there is no other
// target.
void TargetSelectCombatResultData::ChainHandleTargets(CombatEffectParticipant& a_participant, TargetList& a_targets) {
  // The length includes the primary target. Without a limit, the extra 1 makes room for it, as
  // ChainSelectTargets has removed it from the list.
  const size_t length = m_maxTargets < 1 ? a_targets.size() + 1 : static_cast<size_t>(m_maxTargets);
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  const Ref<TargetableInstance> primary = record->m_target;
  const Ref<TargetableInstance> source = record->m_source;
  std::erase(a_targets, primary);
  a_targets.insert(a_targets.begin(), primary);

  // Sorts in place: entries before hit are the chain so far, the rest are candidates. Take a
  // radius of 5, the primary target P at 0, A at 4, B at 8 and C at -3 on a line, listed as P, A,
  // B, C. C is closest and swaps with A. From C, A is 7 away and B 11, so the search stops with P,
  // C, B, A.
  for (size_t hit = 1; hit < length && hit < a_targets.size(); ++hit) {
    const FixedVector3 from = a_targets[hit - 1]->Position();
    size_t best = a_targets.size();
    FixedValue bestDistance;
    for (size_t i = hit; i < a_targets.size(); ++i) {
      const FixedValue distance = a_targets[i]->DistanceFromPoint(from);
      // A candidate at exactly the jump radius is out of reach.
      if (distance >= m_jumpRadius) continue;
      const bool isFirst = best == a_targets.size();
      const bool isWall = a_targets[i]->IsWall();
      const bool isBestWall = !isFirst && a_targets[best]->IsWall();
      // A target that is no wall replaces a wall at any distance: with a radius of 5, a unit at 4
      // beats a wall at 1. Within the same kind the closer one wins, and on a tie the one earlier
      // in the list stays.
      if (isFirst || (isBestWall && !isWall) || (isWall == isBestWall && distance < bestDistance)) {
        best = i;
        bestDistance = distance;
      }
    }
    if (best == a_targets.size()) break;
    std::swap(a_targets[hit], a_targets[best]);
  }
  // Targets that are out of reach now stay in the list, because they may come closer until it is their turn.
  if (a_targets.size() > length) a_targets.resize(length);

  // Without a delay the hits run now, in list order. Otherwise this method returns before the
  // process has finished, so the process is given references to the participant, the source and
  // this result block.
  if (m_jumpFrameDelay < 1) return DefaultHandleTargets(a_participant, a_targets);
  a_participant.Game->Logic->AddProcess(New<JumpDelayProcess>(
      m_jumpFrameDelay, m_jumpRadius, a_targets, source, Ref<CombatEffectParticipant>(&a_participant),
      [self = Ref<TargetSelectCombatResultData>(this)](CombatEffectParticipant& a_branch) {
        // The qualified call skips this class's own RunResults, which would select targets again
        // instead of running the results for this branch.
        self->CombatResultData::RunResults(a_branch);
      }));
}

// --- Empty tile ---

namespace {

// Finds road tiles without units in front of an origin.
class FreeRoadTiles {
 public:
  FreeRoadTiles(const GridData& a_grid, const TownInstance& a_town, FixedVector3 a_origin, FixedVector2 a_direction,
                FixedValue a_range)
      : m_grid(a_grid), m_origin(a_origin), m_direction(a_direction), m_range(a_range) {
    m_direction.Normalize();
    const auto occupy = [&](const auto& a_units) {
      for (const auto& unit : a_units) {
        if (unit->IsAlive()) Occupy(GridData::WorldToGridCoordinates(unit->Position()));
      }
    };
    occupy(a_town.Attackers());
    occupy(a_town.Defenders());
  }

  // Not const, because a tile in the cone that is no road is added to the occupied list, so later
  // calls with a wider angle reject it early. A tile outside the cone is not remembered, since a
  // wider angle may accept it.
  bool IsFree(IntVector2 a_tile, int32_t a_coneAngle) {
    if (IsOccupied(a_tile) || !IsInCone(a_tile, a_coneAngle)) return false;
    if (dynamic_cast<RoadTileOccupant*>(m_grid.GetOccupant(a_tile))) return true;
    Occupy(a_tile);
    return false;
  }

 private:
  bool IsOccupied(IntVector2 a_tile) const {
    return std::find(m_occupied.begin(), m_occupied.end(), a_tile) != m_occupied.end();
  }
  void Occupy(IntVector2 a_tile) {
    if (!IsOccupied(a_tile)) m_occupied.push_back(a_tile);
  }
  bool IsInCone(IntVector2 a_tile, int32_t a_coneAngle) const {
    FixedVector2 offset = GridData::GenerateGridToWorldCoordinates(a_tile) - m_origin.xz();
    const FixedValue distance = offset.SqrMagnitude();
    // The tile at the origin itself has no direction and cannot be normalized. Comparing squares
    // avoids a root.
    if (distance == FixedValue::ZERO || distance > m_range * m_range) return false;
    offset.Normalize();
    const int32_t spread = FixedMath::ToFixedAngle(static_cast<float>(a_coneAngle));
    // The angle counts to each side, and both vectors have length 1, so the dot product is the
    // cosine between them. At 30 degrees the limit is about 0.866: a tile 25 degrees off (0.906)
    // passes, one 40 degrees off (0.766) does not.
    return FixedVector2::Dot(offset, m_direction) > FixedMath::Cos(spread);
  }

  const GridData& m_grid;
  FixedVector3 m_origin;
  FixedVector2 m_direction;
  FixedValue m_range;
  std::vector<IntVector2> m_occupied;
};

// Visits the tiles of a square ring in a fixed order. The corners are visited twice, so they are selected twice as
// often as other tiles.
template <class Visit>
void VisitRing(IntVector2 a_centre, int32_t a_ring, Visit a_visit) {
  for (int32_t i = -a_ring; i <= a_ring; ++i) {
    // Ring 1 gives 12 visits for its 8 tiles. The order decides which tile a random index picks.
    for (const IntVector2 step : {IntVector2(i, a_ring), {i, -a_ring}, {a_ring, i}, {-a_ring, i}}) {
      if (!a_visit(a_centre + step)) return;
    }
  }
}

}  // namespace

void TargetSelectCombatResultData::EmptyTileConeRunResults(CombatEffectParticipant& a_participant) {
  const auto* record = a_participant.GetDataByType<CombatResultTargetData>();
  const auto* originData = a_participant.GetDataByType<OriginPositionData>();
  if (!record || !record->m_source || !originData) return;
  const FixedVector3 origin = originData->Position();
  const TargetableInstance& source = *record->m_source;
  const auto* building = As<BuildingInstance>(record->m_source.Get());
  const bool isTower = building && building->Template()->IsDefenseBuilding() && building->TowerControl;
  const int32_t yaw = isTower ? building->TowerControl->GetRotation() : source.Rotation();
  // An older position must go first, or the results would still find it when no free tile turns
  // up.
  a_participant.RemoveDataByType<TargetPositionData>();

  const GridData& grid = GridOf(a_participant);
  const FixedValue range = ConeComputeHeight(a_participant);
  const int32_t rings = (range / TILE_SIZE).ToInt();
  const IntVector2 centre = GridData::WorldToGridCoordinates(origin);
  FreeRoadTiles tiles(grid, TownOf(a_participant), origin, FixedVector2::Forward(yaw), range);
  const auto aimAt = [&](const std::vector<IntVector2>& a_tiles) {
    const int32_t index = RandomOf(a_participant).NextInt(0, static_cast<int32_t>(a_tiles.size()));
    const FixedVector2 corner = GridData::GenerateGridToWorldCoordinates(a_tiles[static_cast<size_t>(index)]);
    a_participant.AddCombatEffectData(New<TargetPositionData>(corner.x_y()));
  };

  constexpr int32_t c_allAround = 360;
  int32_t angle = m_coneAngle;
  std::vector<IntVector2> candidates;
  // All rings are tried before the cone widens, so a far tile in front is preferred to a near one
  // at the side. From 45 degrees the steps are 75, 105 and so on up to 345; 360 ends the loop.
  for (; angle < c_allAround; angle = std::min(angle + 30, c_allAround)) {
    // The visitor returns true, so the nearest ring with a free tile is visited completely and all
    // its free tiles enter the draw.
    for (int32_t ring = 1; ring <= rings && candidates.empty(); ++ring) {
      VisitRing(centre, ring, [&](IntVector2 a_tile) {
        if (tiles.IsFree(a_tile, angle)) candidates.push_back(a_tile);
        return true;
      });
    }
    if (!candidates.empty()) {
      aimAt(candidates);
      return CombatResultData::RunResults(a_participant);
    }
  }

  // With a cone of 360 degrees, almost no tile is accepted. The results then run without a target position. Recorded
  // battles depend on this.
  const int32_t largest = std::max(grid.GridSize().X, grid.GridSize().Y);
  for (int32_t ring = rings + 1; ring < largest && candidates.empty(); ++ring) {
    VisitRing(centre, ring, [&](IntVector2 a_tile) {
      if (tiles.IsFree(a_tile, angle)) candidates.push_back(a_tile);
      return candidates.empty();
    });
  }
  if (!candidates.empty()) aimAt(candidates);
  CombatResultData::RunResults(a_participant);
}

// --- Satellite grid ---

namespace {

IntVector2 TileOf(const TargetableInstance& a_instance) {
  const auto* building = dynamic_cast<const BuildingInstance*>(&a_instance);
  if (building && building->Tile) return building->Tile->GridPos;
  return GridData::WorldToGridCoordinates(a_instance.Position());
}

// Measures a square, not a circle: radius 2 covers 5 by 5 tiles.
bool IsWithin(IntVector2 a_tile, IntVector2 a_centre, int32_t a_radius) {
  return std::abs(a_tile.X - a_centre.X) <= a_radius && std::abs(a_tile.Y - a_centre.Y) <= a_radius;
}

}  // namespace

void TargetSelectCombatResultData::SatelliteRadiusGridSelectTargets(CombatEffectParticipant& a_participant,
                                                                    TargetList& a_targets) const {
  const TargetList& satellites = a_participant.GetDataByType<SatelliteTargetData>()->m_satellites;
  std::vector<IntVector2> centres;
  for (const Ref<TargetableInstance>& satellite : satellites) centres.push_back(TileOf(*satellite));
  RemoveUncovered(centres, satellites, a_targets);
}

void TargetSelectCombatResultData::RemoveUncovered(const std::vector<IntVector2>& a_centres,
                                                   const TargetList& a_satellites, TargetList& a_targets) const {
  const auto isCovered = [&](const Ref<TargetableInstance>& a_target) {
    // Satellites are never targets of their own area.
    if (std::find(a_satellites.begin(), a_satellites.end(), a_target) != a_satellites.end()) return false;
    const IntVector2 tile = TileOf(*a_target);
    const auto* building = As<BuildingInstance>(a_target.Get());
    if (!building || !building->Tile) {
      return std::all_of(a_centres.begin(), a_centres.end(),
                         [&](IntVector2 a_centre) { return IsWithin(tile, a_centre, m_tileRadius); });
    }
    const int32_t right = building->Tile->Width() - 1;
    const int32_t top = building->Tile->Height() - 1;
    int32_t corners = 0;
    // Each corner may be covered by a different satellite. For a 3 by 3 building at (10, 10) and
    // radius 2, a satellite at (8, 8) covers one corner; another at (14, 10) adds the two on the
    // right, which makes 3.
    for (const IntVector2 corner : {IntVector2(0, 0), {right, 0}, {0, top}, {right, top}}) {
      corners += std::any_of(a_centres.begin(), a_centres.end(),
                             [&](IntVector2 a_centre) { return IsWithin(tile + corner, a_centre, m_tileRadius); });
    }
    return corners >= (building->Tile->Height() == 1 ? 1 : m_requiredCorners);
  };
  std::erase_if(a_targets, [&](const Ref<TargetableInstance>& a_target) { return !isCovered(a_target); });
}

}  // namespace qorv
