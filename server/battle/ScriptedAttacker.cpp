#include "server/battle/ScriptedAttacker.h"

#include <algorithm>
#include <array>
#include <functional>
#include <limits>
#include <utility>

#include "server/battle/Battle.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/combat/powers/CombatPowerContainer.h"
#include "simulation/combat/powers/CombatPowerTemplate.h"
#include "simulation/effects/CombatEffectLevelData.h"
#include "simulation/effects/targets/TargetSelectCombatResultData.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

// An empty list contains all units.
static bool IsAmong(const std::vector<int32_t>& a_units, int32_t a_unit) {
  return a_units.empty() || std::ranges::find(a_units, a_unit) != a_units.end();
}

ScriptedAttacker::ScriptedAttacker(Battle& a_battle, AttackStrategy a_strategy, int32_t a_seed)
    : m_battle(a_battle), m_strategy(std::move(a_strategy)), m_seed(a_seed) {
  m_random->ResetSequence(a_seed);
  std::vector<Ref<CitizenData>> squad = a_battle.squad;
  std::ranges::stable_sort(squad, std::greater(),
                           [](const auto& a_unit) { return a_unit->Template()->GetMaxHealth(1); });
  for (const Ref<CitizenData>& unit : squad) {
    const int32_t id = unit->TemplateID();
    if (IsAmong(m_strategy.units, id)) m_army.push_back(id);
  }
  m_wait = m_random->NextInt(0, 60);
}

std::vector<int32_t> ScriptedAttacker::AllUnits() {
  std::vector<int32_t> army;
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (unit->IsCitizen) army.push_back(unit->UnitTemplateID);
  }
  return army;
}

void ScriptedAttacker::Play() {
  m_battle.Visit(m_seed);
  m_battle.Start();
  while (m_battle.IsRunning()) {
    Act();
    m_battle.Tick();
  }
}

void ScriptedAttacker::Act() {
  const size_t stars = StarBuildings().size();
  const bool waits = m_wait-- > 0;
  if (stars == 0 || (waits && m_strategy.pause == 0)) return;
  if (m_starsAtTile != stars) {
    m_tile = m_strategy.side == AttackStrategy::Side::Strong ? FindNearestOpenTile(FindStrongestCorner())
                                                             : FindWeakestTile();
    m_starsAtTile = stars;
  }
  if (m_strategy.pause == 0) {
    DeployUnits();
  } else if (!waits) {
    DeployRandomUnit();
  }
  if (m_strategy.powers != AttackStrategy::Powers::None) UsePowers();
}

// With `inGroups`, waits until the available energy and the units in the field make a large enough group.
void ScriptedAttacker::DeployUnits() {
  constexpr FixedValue c_enoughForGroup{9};
  if (m_army.empty()) return;
  if (m_strategy.inGroups && m_battle.Combat().Goo + FixedValue(EnergyInField()) < c_enoughForGroup) return;
  while (m_battle.CanPay(m_army[m_next % m_army.size()])) DeployUnit(m_army[m_next++ % m_army.size()]);
}

// Deploys a random unit on the part of the town that the camera, which looks from the north-west, shows first.
void ScriptedAttacker::DeployRandomUnit() {
  const int32_t unit = m_army[static_cast<size_t>(m_random->NextInt(0, static_cast<int32_t>(m_army.size())))];
  const IntVector2 tile{m_random->NextInt(-16, 4), m_random->NextInt(-4, 16)};
  if (!m_battle.CanPay(unit) || !m_battle.IsOpen(tile)) return;
  m_battle.Deploy(unit, GridData::RandomWorldPointOnTile(tile, *m_random));
  ++m_deployedCount;
  m_wait = m_strategy.pause / 2 + m_random->NextInt(0, m_strategy.pause);
}

int32_t ScriptedAttacker::EnergyInField() const {
  int32_t energy = 0;
  for (const Ref<UnitInstance>& unit : m_battle.Town().Attackers()) {
    if (unit->IsAlive()) energy += unit->Template()->DeploymentCost;
  }
  return energy;
}

void ScriptedAttacker::DeployUnit(int32_t a_unit) {
  const IntVector2 beside{m_tile.X + m_random->NextInt(-1, 2), m_tile.Y + m_random->NextInt(-1, 2)};
  const IntVector2 tile = m_battle.IsOpen(beside) ? beside : m_tile;
  m_battle.Deploy(a_unit, GridData::RandomWorldPointOnTile(tile, *m_random));
  ++m_deployedCount;
}

// --- Powers ---

void ScriptedAttacker::UsePowers() {
  constexpr int32_t c_checkInterval = 10;
  if (m_battle.Game().Logic->FrameNumber() % c_checkInterval != 0) return;
  for (const Ref<CitizenData>& unit : m_battle.squad) {
    if (!IsAmong(m_strategy.powersOf, unit->TemplateID())) continue;
    const int32_t id = unit->Template()->ActivePowerTID;
    const CombatPower* power = m_battle.Combat().FindCombatPower(id);
    if (!power || !power->IsReady() || !power->HasSources()) continue;
    PowerTarget target = FindPowerTarget(*power);
    if (m_strategy.powers == AttackStrategy::Powers::Wasted) target = {power->AbilitySources().front()->Position(), 1};
    if (target.score == 0) continue;
    m_battle.Combat().Powers().ActivatePower(id, target.position);
    ++m_powersUsed;
  }
}

std::vector<TargetableInstance*> ScriptedAttacker::FightingTowers() const {
  std::vector<TargetableInstance*> towers;
  const auto& attackers = m_battle.Town().Attackers();
  for (const Ref<BuildingInstance>& building : m_battle.Town().Buildings()) {
    if (!building->TowerControl || !building->IsAlive()) continue;
    const bool isFighting = std::ranges::any_of(attackers, [&](const Ref<UnitInstance>& a_unit) {
      return a_unit->IsAlive() && building->SqrDistanceFromPoint(a_unit->Position()) <= building->RangeSquared();
    });
    if (isFighting) towers.push_back(building.Get());
  }
  return towers;
}

std::vector<TargetableInstance*> ScriptedAttacker::UnitsUnderFire() const {
  std::vector<TargetableInstance*> units;
  const std::vector<TargetableInstance*> towers = FightingTowers();
  for (const Ref<UnitInstance>& unit : m_battle.Town().Attackers()) {
    const bool isReached = std::ranges::any_of(towers, [&](const TargetableInstance* a_tower) {
      return (a_tower->Position() - unit->Position()).SqrMagnitude() <= a_tower->RangeSquared();
    });
    if (unit->IsAlive() && isReached) units.push_back(unit.Get());
  }
  return units;
}

// Helpful powers are aimed at the most units under fire, harmful ones at the most firing towers, and summoning ones at
// the tower that reaches the most units.
ScriptedAttacker::PowerTarget ScriptedAttacker::FindPowerTarget(const CombatPower& a_power) const {
  constexpr int32_t c_enoughToHelp = 3;
  PowerTarget best;
  for (const Ref<CombatEffectLevelData>& effect : a_power.Template->m_effectLevelData) {
    const auto& area = effect->GetResults(a_power.Level())->TargetSelectResults();
    const bool isHelp = area && ContainsType(area->m_targetType, Enums::EffectTargetFilter::FriendlyUnits);
    const std::vector<TargetableInstance*> towers = FightingTowers(), units = UnitsUnderFire();
    for (const TargetableInstance* middle : isHelp ? units : towers) {
      const FixedValue squaredRadius = area ? area->m_radius * area->m_radius : middle->RangeSquared();
      const auto reached =
          static_cast<int32_t>(std::ranges::count_if(isHelp || !area ? units : towers, [&](const auto* a_target) {
            return (a_target->Position() - middle->Position()).SqrMagnitude() <= squaredRadius;
          }));
      if (reached > best.score && (!isHelp || reached >= c_enoughToHelp)) best = {middle->Position(), reached};
    }
  }
  return best;
}

// --- Positions ---

std::vector<IntVector2> ScriptedAttacker::StarBuildings() const {
  std::vector<IntVector2> tiles;
  for (const Ref<BuildingInstance>& building : m_battle.Town().Buildings()) {
    if (building->IsAlive() && building->Data->StarBuilding()) {
      tiles.push_back(GridData::WorldToGridCoordinates(building->Position()));
    }
  }
  return tiles;
}

// Returns the cost of the straight line between two tiles. Walls and tiles within a tower's range cost more.
int32_t ScriptedAttacker::PathCost(IntVector2 a_from, IntVector2 a_to) const {
  constexpr int32_t c_tower = 2, c_wall = 6;
  const int32_t steps = std::max({std::abs(a_to.X - a_from.X), std::abs(a_to.Y - a_from.Y), 1});
  const TownInstance& town = m_battle.Town();
  int32_t cost = 0;
  for (int32_t step = 0; step <= steps; ++step) {
    const IntVector2 tile{a_from.X + (a_to.X - a_from.X) * step / steps, a_from.Y + (a_to.Y - a_from.Y) * step / steps};
    const FixedVector3 point = GridData::GridToWorldCoordinatesCentered(tile);
    ++cost;
    if (town.Data->Grid->IsWall(tile)) cost += c_wall;
    for (const Ref<BuildingInstance>& building : town.Buildings()) {
      if (!building->TowerControl || !building->IsAlive()) continue;
      if (building->SqrDistanceFromPoint(point) <= building->RangeSquared()) cost += c_tower;
    }
  }
  return cost;
}
int32_t ScriptedAttacker::LowestCostFrom(IntVector2 a_tile) const {
  int32_t best = std::numeric_limits<int32_t>::max();
  for (const IntVector2 star : StarBuildings()) best = std::min(best, PathCost(a_tile, star));
  return best;
}

// The tile (0, 0) is the centre; X grows to the east and Y to the north.
bool ScriptedAttacker::IsOnSide(IntVector2 a_tile) const {
  const bool isNorthEast = a_tile.X + a_tile.Y >= 0, isNorthWest = a_tile.Y > a_tile.X;
  switch (m_strategy.side) {
    case AttackStrategy::Side::North:
      return isNorthEast && isNorthWest;
    case AttackStrategy::Side::East:
      return isNorthEast && !isNorthWest;
    case AttackStrategy::Side::South:
      return !isNorthEast && !isNorthWest;
    case AttackStrategy::Side::West:
      return !isNorthEast && isNorthWest;
    default:
      return true;
  }
}

IntVector2 ScriptedAttacker::FindWeakestTile() const {
  const TownData& town = *m_battle.Town().Data;
  IntVector2 best;
  int32_t least = std::numeric_limits<int32_t>::max();
  for (int32_t x = -town.Columns() / 2; x < town.Columns() / 2; ++x) {
    for (int32_t y = -town.Rows() / 2; y < town.Rows() / 2; ++y) {
      const int32_t cost = IsOnSide({x, y}) && m_battle.IsOpen({x, y}) ? LowestCostFrom({x, y}) : least;
      if (cost >= least) continue;
      least = cost;
      best = {x, y};
    }
  }
  return best;
}

// Returns the nearest tile where units can be deployed. Some towns do not allow it at all corners.
IntVector2 ScriptedAttacker::FindNearestOpenTile(IntVector2 a_tile) const {
  for (int32_t away = 0; away < m_battle.Town().Data->Columns(); ++away) {
    for (int32_t x = -away; x <= away; ++x) {
      for (int32_t y = -away; y <= away; ++y) {
        const IntVector2 tile{a_tile.X + x, a_tile.Y + y};
        if (std::max(std::abs(x), std::abs(y)) == away && m_battle.IsOpen(tile)) return tile;
      }
    }
  }
  return a_tile;
}

IntVector2 ScriptedAttacker::FindStrongestCorner() const {
  const int32_t low = -m_battle.Town().Data->Columns() / 2 + 1, high = -low - 1;
  const std::array<IntVector2, 5> corners = {{{low, low}, {high, low}, {high, high}, {low, high}, {low, low}}};
  IntVector2 best;
  int32_t most = -1;
  for (size_t side = 0; side < 4; ++side) {
    const IntVector2 from = corners[side], to = corners[side + 1];
    int32_t cost = 0;
    for (int32_t i = 0; i <= 4; ++i) {
      cost += LowestCostFrom({from.X + (to.X - from.X) * i / 4, from.Y + (to.Y - from.Y) * i / 4});
    }
    if (cost <= most) continue;
    most = cost;
    best = LowestCostFrom(from) > LowestCostFrom(to) ? from : to;
  }
  return best;
}

}  // namespace qorv
