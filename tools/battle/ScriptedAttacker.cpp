#include "battle/ScriptedAttacker.h"

#include <algorithm>
#include <array>
#include <limits>

#include "battle/Battle.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/state/BuildingData.h"
#include "simulation/state/BuildingInstance.h"
#include "simulation/state/CitizenData.h"
#include "simulation/state/GridData.h"
#include "simulation/state/TownData.h"
#include "simulation/state/TownInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitManager.h"

namespace qorv {

ScriptedAttacker::ScriptedAttacker(Battle& a_battle, Manner a_manner, int32_t a_seed)
    : m_battle(a_battle), m_manner(a_manner), m_seed(a_seed) {
  m_random->ResetSequence(a_seed);
  std::vector<Ref<CitizenData>> squad = a_battle.squad;
  std::ranges::stable_sort(squad, {}, [](const auto& a_unit) { return a_unit->Template()->DeploymentCost; });
  for (const Ref<CitizenData>& unit : squad) m_army.push_back(unit->TemplateID());
  m_wait = m_random->NextInt(0, 60);
}

std::vector<int32_t> ScriptedAttacker::Army() {
  std::vector<int32_t> army;
  for (const Ref<UnitTemplate>& unit : UnitManager::Instance()->Manifest->UnitTemplates) {
    if (unit->IsCitizen) army.push_back(unit->UnitTemplateID);
  }
  return army;
}

void ScriptedAttacker::Play() {
  m_battle.Visit(m_seed);
  m_battle.Start();
  while (m_battle.Goes()) {
    Act();
    m_battle.Tick();
  }
}

void ScriptedAttacker::Act() {
  constexpr FixedValue c_enoughForGroup{9};
  const size_t stars = StarBuildings().size();
  if (stars == 0 || m_wait-- > 0) return;
  if (m_starsAtPlace != stars) {
    m_place = m_manner == Manner::Patient ? WeakPlace() : StrongCorner();
    m_starsAtPlace = stars;
  }
  if (m_manner == Manner::Careless) {
    while (m_battle.CanPay(m_army[m_next % m_army.size()])) Send(m_army[m_next++ % m_army.size()]);
  } else if (m_battle.Combat().Goo >= c_enoughForGroup) {
    for (const int32_t unit : m_army) {
      if (m_battle.CanPay(unit)) Send(unit);
    }
  }
}

void ScriptedAttacker::Send(int32_t a_unit) {
  const IntVector2 beside{m_place.X + m_random->NextInt(-1, 2), m_place.Y + m_random->NextInt(-1, 2)};
  const IntVector2 tile = m_battle.IsOpen(beside) ? beside : m_place;
  m_battle.Deploy(a_unit, GridData::RandomWorldPointOnTile(tile, *m_random));
  ++m_sent;
}

// --- Places ---

std::vector<IntVector2> ScriptedAttacker::StarBuildings() const {
  std::vector<IntVector2> tiles;
  for (const Ref<BuildingInstance>& building : m_battle.Town().Buildings()) {
    if (building->IsAlive() && building->Data->StarBuilding()) {
      tiles.push_back(GridData::WorldToGridCoordinates(building->Position()));
    }
  }
  return tiles;
}

// Tiles that towers reach count more, and so do walls.
int32_t ScriptedAttacker::CostOfWay(IntVector2 a_from, IntVector2 a_to) const {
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
int32_t ScriptedAttacker::CostFrom(IntVector2 a_tile) const {
  int32_t best = std::numeric_limits<int32_t>::max();
  for (const IntVector2 star : StarBuildings()) best = std::min(best, CostOfWay(a_tile, star));
  return best;
}

IntVector2 ScriptedAttacker::WeakPlace() const {
  const TownData& town = *m_battle.Town().Data;
  IntVector2 best;
  int32_t least = std::numeric_limits<int32_t>::max();
  for (int32_t x = -town.Columns() / 2; x < town.Columns() / 2; ++x) {
    for (int32_t y = -town.Rows() / 2; y < town.Rows() / 2; ++y) {
      const int32_t cost = m_battle.IsOpen({x, y}) ? CostFrom({x, y}) : least;
      if (cost >= least) continue;
      least = cost;
      best = {x, y};
    }
  }
  return best;
}

IntVector2 ScriptedAttacker::StrongCorner() const {
  const int32_t low = -m_battle.Town().Data->Columns() / 2 + 1, high = -low - 1;
  const std::array<IntVector2, 5> corners = {{{low, low}, {high, low}, {high, high}, {low, high}, {low, low}}};
  IntVector2 best;
  int32_t most = -1;
  for (size_t side = 0; side < 4; ++side) {
    const IntVector2 from = corners[side], to = corners[side + 1];
    int32_t cost = 0;
    for (int32_t i = 0; i <= 4; ++i) {
      cost += CostFrom({from.X + (to.X - from.X) * i / 4, from.Y + (to.Y - from.Y) * i / 4});
    }
    if (cost <= most) continue;
    most = cost;
    best = CostFrom(from) > CostFrom(to) ? from : to;
  }
  return best;
}

}  // namespace qorv
