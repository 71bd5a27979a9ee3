#include "server/battle/FightAverages.h"

#include <algorithm>
#include <string>

#include "server/battle/Battle.h"
#include "server/battle/TownDefinition.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/TowerControl.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

FightAverages& FightAverages::operator+=(const FightAverages& a_other) {
  won += a_other.won;
  stars += a_other.stars;
  seconds += a_other.seconds;
  losses += a_other.losses;
  powers += a_other.powers;
  towers += a_other.towers;
  return *this;
}
FightAverages FightAverages::operator/(int32_t a_count) const {
  return {won / a_count, stars / a_count, seconds / a_count, losses / a_count, powers / a_count, towers / a_count};
}

FightAverages SimulateFights(const TownDefinition& a_town, const AttackStrategy& a_strategy,
                             const std::vector<int32_t>& a_army, int32_t a_level, int32_t a_fights,
                             Battle::Place a_place) {
  int32_t wins = 0, stars = 0, ticks = 0, deployed = 0, living = 0, powers = 0, towers = 0;
  for (int32_t seed = 1; seed <= a_fights; ++seed) {
    Battle battle(a_town, a_place, a_army, a_level);
    ScriptedAttacker attacker(battle, a_strategy, seed);
    attacker.Play();
    wins += battle.Combat().IsVictory();
    stars += battle.Combat().StarsAwarded;
    ticks += battle.Game().Logic->FrameNumber();
    deployed += attacker.DeployedCount();
    powers += attacker.PowersUsed();
    towers += static_cast<int32_t>(std::ranges::count_if(
        battle.Town().Buildings(),
        [](const Ref<BuildingInstance>& a_building) { return a_building->TowerControl && !a_building->IsAlive(); }));
    // Summoned units do not count.
    living +=
        static_cast<int32_t>(std::ranges::count_if(battle.Town().Attackers(), [](const Ref<UnitInstance>& a_unit) {
          return a_unit->IsAlive() && a_unit->Template()->IsCitizen;
        }));
  }
  return {wins * 100 / a_fights,
          static_cast<double>(stars) / a_fights,
          ticks / GameLogicProcessManager::c_ticksPerSecond / a_fights,
          deployed > 0 ? (deployed - living) * 100 / deployed : 0,
          static_cast<double>(powers) / a_fights,
          static_cast<double>(towers) / a_fights};
}

TownDefinition CreateTestTown(int32_t a_tower) {
  std::vector<std::string> lines(32, std::string(32, '.'));
  const auto fill = [&](size_t a_column, size_t a_line, size_t a_size, char a_sign) {
    for (size_t line = a_line; line < a_line + a_size; ++line) lines[line].replace(a_column, a_size, a_size, a_sign);
  };
  if (a_tower == 0) {
    fill(12, 12, 9, '#');
    fill(14, 14, 5, '.');
  } else {
    for (const size_t column : {12, 19}) fill(column, 13, 2, 't');
  }
  fill(15, 15, 3, 'T');
  Json map = Json::Array();
  for (const std::string& line : lines) map.Add(line);
  const Json legend =
      Json::Object({{"T", Json::Object({{"building", 1201}, {"star", 2}})}, {"t", Json::Object({{"tower", a_tower}})}});
  const Json zones = Json::Object({{"North", Json::Array({0, 0, 32, 4})}});
  return TownDefinition(
      Json::Object({{"name", "Trial"}, {"legend", legend}, {"zones", zones}, {"map", std::move(map)}}));
}

}  // namespace qorv
