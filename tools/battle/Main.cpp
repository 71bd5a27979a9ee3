// Runs battles for designers and tests. See Help for the commands.
#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cstdio>
#include <functional>
#include <optional>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Types.h"
#include "server/FightCheck.h"
#include "server/battle/Battle.h"
#include "server/battle/BattleState.h"
#include "server/battle/FightAverages.h"
#include "server/battle/RandomBattles.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownDefinition.h"
#include "server/battle/TownPlan.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GateTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/POIData.h"

namespace qorv {

namespace {

const std::string c_content = "content";

const char* Help() {
  return "Usage: qorv_battle TOWN... [OPTION]...   simulate attacks on towns with different strategies\n"
         "       qorv_battle COMMAND\n"
         "Simulates battles to balance and test the game. Must be run in the folder that contains `content`.\n\n"
         "Options for attacks on towns:\n"
         "  --all                 attack all towns\n"
         "  --seeds N             number of fights per strategy (default: 20)\n"
         "  --armies [N]          compare all subsets of the units, or only those with N units\n"
         "  --powers              compare the powers of the units\n"
         "  --units ID,ID...      units of the attacker (default: as defined by the town)\n"
         "  --level N             level of these units (default: as defined by the town)\n\n"
         "Commands:\n"
         "  --neighbours          simulate attacks on the towns of the server's simulated players, by rank\n"
         "  --strengths           compare each unit with each tower\n"
         "  --verify N [FIRST]    simulate N random battles, beginning with number FIRST (default: 1), compare them "
         "with\n"
         "                        their replays, and check them as the server does; print a checksum of each, which "
         "is\n"
         "                        the same in all builds\n"
         "  --states NUMBER       print the state of this random battle after each tick\n"
         "  --check FILE          check a fight again that the server has rejected, from its folder `rejected`\n"
         "  --break N [FIRST]     interrupt N random battles, so that the dev build can report memory leaks\n"
         "  --layouts             update the points of interest in the content from the .town files\n"
         "  --streets TOWN        print the map of a .town file or of a simulated player's town with its generated "
         "streets\n"
         "  --help                print this text\n";
}

// --- Towns ---

struct Comparison {
  std::vector<std::string> towns;
  int32_t fights = 20;
  std::function<std::vector<AttackStrategy>(const std::vector<int32_t>&)>
      strategies;              // returns the strategies to compare for an army
  std::vector<int32_t> units;  // empty: the units that the town is designed for
  int32_t level = 0;
};

std::string NameOf(int32_t a_unit) {
  return UnitManager::Get().FindUnit(a_unit)->DebugName;
}

std::vector<AttackStrategy> AllStrategies(const std::vector<int32_t>& a_army) {
  using enum AttackStrategy::Powers;
  using enum AttackStrategy::Side;
  std::vector<AttackStrategy> strategies = {
      {}, {"powers wasted", Weak, true, Wasted}, {"no powers", Weak, true, None}, {"one by one", Weak, false}};
  for (const int32_t unit : a_army) strategies.push_back({NameOf(unit) + " alone", Weak, true, WellPlaced, {unit}});
  strategies.insert(strategies.end(), {{"from the north", North},
                                       {"from the east", East},
                                       {"from the south", South},
                                       {"from the west", West},
                                       AttackStrategy::Newcomer(),
                                       {"newcomer with powers", Weak, false, Wasted, {}, {}, 90},
                                       AttackStrategy::Careless()});
  return strategies;
}

// Returns one strategy for each subset of the army, or for each subset of `a_kinds` units if that is not 0.
std::vector<AttackStrategy> UnitSubsets(const std::vector<int32_t>& a_army, int32_t a_kinds) {
  std::vector<AttackStrategy> strategies;
  for (uint32_t choice = 1; choice < 1u << a_army.size(); ++choice) {
    if (a_kinds > 0 && std::popcount(choice) != a_kinds) continue;
    AttackStrategy strategy{""};
    for (size_t i = 0; i < a_army.size(); ++i) {
      if (!(choice >> i & 1)) continue;
      strategy.name += (strategy.name.empty() ? "" : " ") + NameOf(a_army[i]);
      strategy.units.push_back(a_army[i]);
    }
    strategies.push_back(std::move(strategy));
  }
  return strategies;
}

// Returns strategies that use each unit's power alone, once well placed and once wasted.
std::vector<AttackStrategy> SinglePowers(const std::vector<int32_t>& a_army) {
  using enum AttackStrategy::Powers;
  using enum AttackStrategy::Side;
  std::vector<AttackStrategy> strategies = {{"no powers", Weak, true, None}};
  for (const int32_t unit : a_army) {
    strategies.push_back({"power of " + NameOf(unit), Weak, true, WellPlaced, {}, {unit}});
    strategies.push_back({"power of " + NameOf(unit) + ", wasted", Weak, true, Wasted, {}, {unit}});
  }
  return strategies;
}

void PrintFights(const std::string& a_strategy, const FightAverages& a_fights) {
  std::printf("  %-32s  %3d %%   %3.1f  %3d s   %3d %%    %4.1f    %4.1f\n", a_strategy.c_str(), a_fights.won,
              a_fights.stars, a_fights.seconds, a_fights.losses, a_fights.powers, a_fights.towers);
}

using FightsByStrategy = std::vector<std::pair<std::string, FightAverages>>;

FightsByStrategy PlayTown(const TownDefinition& a_town, const Comparison& a_comparison) {
  std::vector<int32_t> army = a_comparison.units.empty() ? a_town.Attackers() : a_comparison.units;
  if (army.empty()) army = ScriptedAttacker::AllUnits();
  for (const int32_t id : army) {
    if (UnitManager::Get().FindUnit(id)) continue;
    throw std::runtime_error(fmt::format("The attackers of {} contain an unknown unit {}.", a_town.Name(), id));
  }
  const int32_t level = a_comparison.level > 0 ? a_comparison.level : a_town.AttackersLevel();
  std::printf("%s: %s\n%-34s    won  stars   time  losses  powers  towers\n", a_town.Name().c_str(),
              a_town.Idea().c_str(), fmt::format("  units of level {}", level).c_str());
  FightsByStrategy strategies;
  for (const AttackStrategy& strategy : a_comparison.strategies(army)) {
    strategies.emplace_back(strategy.name, SimulateFights(a_town, strategy, army, level, a_comparison.fights));
    PrintFights(strategies.back().first, strategies.back().second);
  }
  return strategies;
}

// Prints the average of all towns for each strategy.
void PrintAverages(const std::vector<FightsByStrategy>& a_towns) {
  const auto count = static_cast<int32_t>(a_towns.size());
  std::printf("All %d towns\n", count);
  for (const auto& [strategy, first] : a_towns.front()) {
    FightAverages sum;
    int32_t found = 0;
    for (const FightsByStrategy& town : a_towns) {
      const auto same = std::ranges::find(town, strategy, &FightsByStrategy::value_type::first);
      if (same == town.end()) continue;
      sum += same->second;
      ++found;
    }
    if (found == count) PrintFights(strategy, sum / count);
  }
}

int PlayTowns(const std::vector<std::string>& a_arguments) {
  Battle::StartManagers(c_content);
  Comparison comparison;
  comparison.strategies = AllStrategies;
  for (size_t i = 0; i < a_arguments.size(); ++i) {
    const std::string next = i + 1 < a_arguments.size() ? a_arguments[i + 1] : "";
    if (a_arguments[i] == "--all") {
      comparison.towns = TownDefinition::Names(c_content);
    } else if (a_arguments[i] == "--armies") {
      int32_t kinds = 0;
      if (TryParse(next, kinds)) ++i;
      comparison.strategies = [kinds](const std::vector<int32_t>& a_army) { return UnitSubsets(a_army, kinds); };
    } else if (a_arguments[i] == "--powers") {
      comparison.strategies = SinglePowers;
    } else if (a_arguments[i] == "--units") {
      std::istringstream list(next);
      for (std::string id; std::getline(list, id, ',');) {
        if (!TryParse(id, comparison.units.emplace_back()) || !UnitManager::Get().FindUnit(comparison.units.back())) {
          return 2;
        }
      }
      ++i;
    } else if (a_arguments[i] == "--seeds" || a_arguments[i] == "--level") {
      int32_t& number = a_arguments[i] == "--seeds" ? comparison.fights : comparison.level;
      if (!TryParse(next, number) || number < 1) return 2;
      ++i;
    } else if (a_arguments[i].starts_with("-")) {
      return 2;
    } else {
      comparison.towns.push_back(a_arguments[i]);
    }
  }
  if (comparison.towns.empty()) return 2;
  std::vector<FightsByStrategy> fights;
  for (const std::string& town : comparison.towns) {
    fights.push_back(PlayTown(TownDefinition::Load(c_content, town), comparison));
  }
  if (fights.size() > 1) PrintAverages(fights);
  return 0;
}

// --- Simulated players of the server ---

std::vector<TownPlan> LoadNeighbours() {
  const Json content = Json::Parse(Files::Read(c_content + "/server/Neighbours.json"));
  std::vector<TownPlan> neighbours;
  for (const Json& person : content["people"].Items()) neighbours.emplace_back(person);
  std::ranges::stable_sort(neighbours, {}, &TownPlan::Trophies);
  return neighbours;
}

// Attacks the towns of each rank with the units that players of that level have.
void CompareNeighbours(int32_t a_fights) {
  constexpr int32_t c_rank = 1000;
  const std::vector<AttackStrategy> strategies = {
      {},
      {"no powers", AttackStrategy::Side::Weak, true, AttackStrategy::Powers::None},
      {"with powers", AttackStrategy::Side::Weak, false, AttackStrategy::Powers::Wasted, {}, {}, 90},
      AttackStrategy::Newcomer(),
      AttackStrategy::Careless()};
  std::printf(
      "trophies  towns  towers  tower level  won: thoughtful, no powers, newcomer with powers, newcomer, careless\n");
  const std::vector<TownPlan> neighbours = LoadNeighbours();
  for (auto first = neighbours.begin(); first != neighbours.end();) {
    const int32_t rank = first->Trophies() / c_rank;
    const auto end = std::find_if(first, neighbours.end(),
                                  [&](const TownPlan& a_plan) { return a_plan.Trophies() / c_rank != rank; });
    const auto count = static_cast<int32_t>(end - first);
    size_t towers = 0;
    int32_t level = 0;
    std::vector<FightAverages> sums(strategies.size());
    for (; first != end; ++first) {
      towers += first->Towers().size();
      for (const int32_t tower : first->Towers()) level += first->LevelOf(tower);
      const TownDefinition town(first->Draw());
      for (size_t i = 0; i < strategies.size(); ++i) {
        sums[i] += SimulateFights(town, strategies[i], town.Attackers(), town.AttackersLevel(), a_fights,
                                  Battle::Place::PlayerTown);
      }
    }
    std::printf("%5d     %3d    %4.1f    %4.1f       ", rank * c_rank, count, double(towers) / count,
                static_cast<double>(level) / static_cast<double>(towers));
    for (const FightAverages& sum : sums) std::printf("  %3d %%", (sum / count).won);
    std::printf("\n");
    std::fflush(stdout);
  }
}

// --- Units against towers ---

// Lets each kind of unit alone attack each kind of tower.
void CompareStrengths(int32_t a_fights) {
  std::vector<std::pair<std::string, int32_t>> targets;
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    targets.emplace_back(tower->DebugName, tower->TemplateID);
  }
  targets.emplace_back("Walls", 0);
  std::printf("%-10s", "");
  for (const auto& [name, tower] : targets) std::printf("  %-20s", name.c_str());
  std::printf("\n%-10s", "");
  for (size_t i = 0; i < targets.size(); ++i) std::printf("    won   time  losses");
  for (const int32_t unit : ScriptedAttacker::AllUnits()) {
    std::printf("\n%-10s", NameOf(unit).c_str());
    for (const auto& [name, tower] : targets) {
      const FightAverages fights =
          SimulateFights(CreateTestTown(tower), {"", AttackStrategy::Side::Weak, true, AttackStrategy::Powers::None},
                         {unit}, 1, a_fights);
      std::printf("  %3d %%  %3d s   %3d %%", fights.won, fights.seconds, fights.losses);
    }
  }
  std::printf("\n");
}

// --- Random battles ---

int Verify(int32_t a_count, int32_t a_from) {
  const RandomBattles battles(c_content);
  uint64_t sum = 0;
  int32_t differences = 0;
  for (int32_t number = a_from; number < a_from + a_count; ++number) {
    try {
      const RandomBattles::Result battle = battles.Verify(number);
      sum = CombineChecksums(sum, battle.checksum);
      std::printf("%5d  %016llx\n", number, static_cast<unsigned long long>(battle.checksum));
      if (battle.record.IsNull()) continue;
      const FightCheck check = FightCheck::Run(c_content, battle.record, battle.town);
      if (check.result != BattleRecord::VerifyResult::Passed) {
        throw BattleDifference(fmt::format("Battle {}: rejected by the server: {}", number, check.reason));
      }
    } catch (const BattleDifference& difference) {
      std::printf("%s\n", difference.what());
      ++differences;
    }
  }
  std::printf("%d battles, %d differ, checksum %016llx\n", a_count, differences, static_cast<unsigned long long>(sum));
  std::fflush(stdout);  // the leak check may end the program without flushing
  return differences > 0;
}

int CheckRejected(const std::string& a_file) {
  const Json fight = Json::Parse(Files::Read(a_file));
  const FightCheck check = FightCheck::Run(c_content, fight["record"], fight["town"]);
  const bool isAccepted = check.result == BattleRecord::VerifyResult::Passed;
  std::printf("%s\n", isAccepted ? "The fight is accepted." : check.reason.c_str());
  return !isAccepted;
}

void Interrupt(int32_t a_count, int32_t a_from) {
  const RandomBattles battles(c_content);
  for (int32_t number = a_from; number < a_from + a_count; ++number) battles.Interrupt(number);
}

void WriteLayouts() {
  Files::MakeFolders(c_content + "/resources/POIs");
  for (const std::string& name : TownDefinition::Names(c_content)) {
    const TownDefinition town = TownDefinition::Load(c_content, name);
    if (town.IsPoint()) Files::Replace(c_content + TownDefinition::PointPath(name), town.PointFile());
  }
}

// Prints the map of a town with the streets that a player's town gets automatically.
void PrintStreets(const std::string& a_name) {
  const std::vector<TownPlan> neighbours = LoadNeighbours();
  const auto neighbour = std::ranges::find(neighbours, a_name, &TownPlan::Name);
  const Json picture = neighbour != neighbours.end()
                           ? neighbour->Draw()
                           : Json::Parse(Files::Read(c_content + "/towns/" + a_name + ".town"));
  const TownDefinition town(picture);
  Battle battle(town, Battle::Place::PlayerTown, ScriptedAttacker::AllUnits());
  battle.Visit(1);
  const GridData& grid = *battle.Town().Data->Grid;
  const Json& map = picture["map"];
  for (int32_t line = 0; line < 32; ++line) {
    std::string signs = map[static_cast<size_t>(line)].AsText().value_or("");
    for (int32_t column = 0; column < 32; ++column) {
      const TileOccupant* tile = grid.Cell(column, 31 - line);
      char& sign = signs[static_cast<size_t>(column)];
      if (std::string_view(".=#+").find(sign) == std::string_view::npos) continue;
      sign = dynamic_cast<const GateTileOccupant*>(tile)   ? '+'
             : dynamic_cast<const WallTileOccupant*>(tile) ? '#'
             : POIData::IsNonEmptyRoad(tile)               ? '='
                                                           : '.';
    }
    std::printf("    \"%s\"%s\n", signs.c_str(), line < 31 ? "," : "");
  }
}

int RunProgram(std::span<const char* const> a_arguments) {
  std::vector<std::string> arguments(a_arguments.begin(), a_arguments.end());
  const auto number = [&](size_t a_index, int32_t a_default) -> std::optional<int32_t> {
    int32_t value = a_default;
    if (a_index < arguments.size() && (!TryParse(arguments[a_index], value) || value < 1)) return std::nullopt;
    return value;
  };
  const std::string first = arguments.empty() ? "" : arguments[0];
  const auto count = number(1, 20), from = number(2, 1);
  const bool takesNumbers = (arguments.size() == 2 || arguments.size() == 3) && count && from;
  Types::DescribeAll();
  if (first == "--verify" && takesNumbers) {
    Battle::StartManagers(c_content);
    return Verify(*count, *from);
  } else if (first == "--states" && arguments.size() == 2 && count) {
    Battle::StartManagers(c_content);
    RandomBattles(c_content).Describe(*count, [](const std::string& a_state) { std::printf("%s\n", a_state.c_str()); });
  } else if (first == "--check" && arguments.size() == 2) {
    Battle::StartManagers(c_content);
    return CheckRejected(arguments[1]);
  } else if (first == "--break" && takesNumbers) {
    Battle::StartManagers(c_content);
    Interrupt(*count, *from);
  } else if (first == "--strengths" && arguments.size() == 1) {
    Battle::StartManagers(c_content);
    CompareStrengths(10);
  } else if (first == "--neighbours" && arguments.size() == 1) {
    Battle::StartManagers(c_content);
    CompareNeighbours(4);
  } else if (first == "--streets" && arguments.size() == 2) {
    Battle::StartManagers(c_content);
    PrintStreets(arguments[1]);
  } else if (first == "--layouts" && arguments.size() == 1) {
    Battle::StartManagers(c_content);
    WriteLayouts();
  } else if (first == "--help") {
    std::fputs(Help(), stdout);
  } else {
    const int result = PlayTowns(arguments);
    if (result != 0) std::fputs(Help(), stderr);
    return result;
  }
  return 0;
}

}  // namespace

}  // namespace qorv

int main(int a_count, char** a_arguments) {
  try {
    return qorv::RunProgram(std::span(a_arguments, a_count).subspan(1));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
