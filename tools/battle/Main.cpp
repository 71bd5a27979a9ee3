// Runs battles for designers and tests. See Help for the commands.
#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cstdio>
#include <functional>
#include <optional>
#include <span>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Types.h"
#include "server/FightCheck.h"
#include "server/battle/Battle.h"
#include "server/battle/BattleState.h"
#include "server/battle/FightSummary.h"
#include "server/battle/RandomBattles.h"
#include "server/battle/ScriptedAttacker.h"
#include "server/battle/TownPicture.h"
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
  return "Usage: qorv_battle TOWN...          plays the towns in many ways, and prints how the fights end\n"
         "         --all                        all of them\n"
         "         --seeds N                    so many fights for each way (20)\n"
         "         --armies [N]                 compares each choice of units instead, or each of N kinds\n"
         "         --powers                     compares the power of each unit\n"
         "         --units 1,3 --level N        with these, not with those that the town expects\n"
         "       qorv_battle --neighbours       lets people of each rank attack their neighbours\n"
         "       qorv_battle --strengths        compares each kind of unit with each kind of tower\n"
         "       qorv_battle --verify N [FROM]  fights N random battles from that number (1) on; compares their\n"
         "                                      replays, and checks them as the server does; prints one checksum,\n"
         "                                      the same in every build\n"
         "       qorv_battle --break N [FROM]   breaks such battles off; the dev build then reports what stays behind\n"
         "       qorv_battle --layouts          writes the points of interest anew from the pictures of their towns\n"
         "       qorv_battle --streets TOWN     shows the map with the streets that it gets as the town of a player, "
         "or\n"
         "                                      as that of the neighbour of this name\n"
         "Run it in the folder that holds the content.\n";
}

// --- Towns ---

struct Comparison {
  std::vector<std::string> towns;
  int32_t fights = 20;
  std::function<std::vector<WayOfPlaying>(const std::vector<int32_t>&)>
      ways;                    // returns the ways of playing to compare for an army
  std::vector<int32_t> units;  // empty: the units that the town is designed for
  int32_t level = 0;
};

std::string NameOf(int32_t a_unit) {
  return UnitManager::Instance()->FindUnit(a_unit)->DebugName;
}

std::vector<WayOfPlaying> WaysOfPlaying(const std::vector<int32_t>& a_army) {
  using enum WayOfPlaying::Powers;
  using enum WayOfPlaying::Side;
  std::vector<WayOfPlaying> ways = {
      {}, {"powers wasted", Weak, true, Wasted}, {"no powers", Weak, true, None}, {"one by one", Weak, false}};
  for (const int32_t unit : a_army) ways.push_back({NameOf(unit) + " alone", Weak, true, WellPlaced, {unit}});
  ways.insert(ways.end(), {{"from the north", North},
                           {"from the east", East},
                           {"from the south", South},
                           {"from the west", West},
                           WayOfPlaying::Newcomer(),
                           {"newcomer with powers", Weak, false, Wasted, {}, {}, 90},
                           WayOfPlaying::Careless()});
  return ways;
}

// Returns one way of playing for each subset of the army, or for each subset of `a_kinds` units if that is not 0.
std::vector<WayOfPlaying> ChoicesOf(const std::vector<int32_t>& a_army, int32_t a_kinds) {
  std::vector<WayOfPlaying> ways;
  for (uint32_t choice = 1; choice < 1u << a_army.size(); ++choice) {
    if (a_kinds > 0 && std::popcount(choice) != a_kinds) continue;
    WayOfPlaying way{""};
    for (size_t i = 0; i < a_army.size(); ++i) {
      if (!(choice >> i & 1)) continue;
      way.name += (way.name.empty() ? "" : " ") + NameOf(a_army[i]);
      way.units.push_back(a_army[i]);
    }
    ways.push_back(std::move(way));
  }
  return ways;
}

// Returns ways of playing that use each unit's power alone, once well placed and once wasted.
std::vector<WayOfPlaying> UsesOfPowers(const std::vector<int32_t>& a_army) {
  using enum WayOfPlaying::Powers;
  using enum WayOfPlaying::Side;
  std::vector<WayOfPlaying> ways = {{"no powers", Weak, true, None}};
  for (const int32_t unit : a_army) {
    ways.push_back({"power of " + NameOf(unit), Weak, true, WellPlaced, {}, {unit}});
    ways.push_back({"power of " + NameOf(unit) + ", wasted", Weak, true, Wasted, {}, {unit}});
  }
  return ways;
}

void PrintFights(const std::string& a_way, const FightSummary& a_fights) {
  std::printf("  %-32s  %3d %%   %3.1f  %3d s   %3d %%    %4.1f    %4.1f\n", a_way.c_str(), a_fights.won,
              a_fights.stars, a_fights.seconds, a_fights.losses, a_fights.powers, a_fights.towers);
}

using FightsByWay = std::vector<std::pair<std::string, FightSummary>>;

FightsByWay PlayTown(const TownPicture& a_town, const Comparison& a_comparison) {
  std::vector<int32_t> army = a_comparison.units.empty() ? a_town.Attackers() : a_comparison.units;
  if (army.empty()) army = ScriptedAttacker::Army();
  const int32_t level = a_comparison.level > 0 ? a_comparison.level : a_town.AttackersLevel();
  std::printf("%s: %s\n%-34s    won  stars   time  losses  powers  towers\n", a_town.Name().c_str(),
              a_town.Idea().c_str(), fmt::format("  units of level {}", level).c_str());
  FightsByWay ways;
  for (const WayOfPlaying& way : a_comparison.ways(army)) {
    ways.emplace_back(way.name, PlayOften(a_town, way, army, level, a_comparison.fights));
    PrintFights(ways.back().first, ways.back().second);
  }
  return ways;
}

// Prints the average of all towns for each way of playing.
void PrintMeans(const std::vector<FightsByWay>& a_towns) {
  const auto count = static_cast<int32_t>(a_towns.size());
  std::printf("All %d towns\n", count);
  for (const auto& [way, first] : a_towns.front()) {
    FightSummary sum;
    int32_t found = 0;
    for (const FightsByWay& town : a_towns) {
      const auto same = std::ranges::find(town, way, &FightsByWay::value_type::first);
      if (same == town.end()) continue;
      sum += same->second;
      ++found;
    }
    if (found == count) PrintFights(way, sum / count);
  }
}

int PlayTowns(const std::vector<std::string>& a_words) {
  Battle::StartManagers(c_content);
  Comparison comparison;
  comparison.ways = WaysOfPlaying;
  for (size_t i = 0; i < a_words.size(); ++i) {
    const std::string next = i + 1 < a_words.size() ? a_words[i + 1] : "";
    if (a_words[i] == "--all") {
      comparison.towns = TownPicture::Names(c_content);
    } else if (a_words[i] == "--armies") {
      int32_t kinds = 0;
      if (TryParse(next, kinds)) ++i;
      comparison.ways = [kinds](const std::vector<int32_t>& a_army) { return ChoicesOf(a_army, kinds); };
    } else if (a_words[i] == "--powers") {
      comparison.ways = UsesOfPowers;
    } else if (a_words[i] == "--units") {
      std::istringstream list(next);
      for (std::string id; std::getline(list, id, ',');) {
        if (!TryParse(id, comparison.units.emplace_back()) ||
            !UnitManager::Instance()->FindUnit(comparison.units.back())) {
          return 2;
        }
      }
      ++i;
    } else if (a_words[i] == "--seeds" || a_words[i] == "--level") {
      int32_t& number = a_words[i] == "--seeds" ? comparison.fights : comparison.level;
      if (!TryParse(next, number) || number < 1) return 2;
      ++i;
    } else if (a_words[i].starts_with("-")) {
      return 2;
    } else {
      comparison.towns.push_back(a_words[i]);
    }
  }
  if (comparison.towns.empty()) return 2;
  std::vector<FightsByWay> fights;
  for (const std::string& town : comparison.towns) {
    fights.push_back(PlayTown(TownPicture::Load(c_content, town), comparison));
  }
  if (fights.size() > 1) PrintMeans(fights);
  return 0;
}

// --- Simulated players of the server ---

std::vector<TownPlan> Neighbours() {
  const Json content = Json::Parse(Files::Read(c_content + "/server/Neighbours.json"));
  std::vector<TownPlan> neighbours;
  for (const Json& person : content["people"].Items()) neighbours.emplace_back(person);
  std::ranges::stable_sort(neighbours, {}, &TownPlan::Trophies);
  return neighbours;
}

// Attacks the towns of each rank with the units that players of that level have.
void CompareNeighbours(int32_t a_fights) {
  constexpr int32_t c_rank = 1000;
  const std::vector<WayOfPlaying> ways = {
      {},
      {"no powers", WayOfPlaying::Side::Weak, true, WayOfPlaying::Powers::None},
      {"with powers", WayOfPlaying::Side::Weak, false, WayOfPlaying::Powers::Wasted, {}, {}, 90},
      WayOfPlaying::Newcomer(),
      WayOfPlaying::Careless()};
  std::printf(
      "trophies  towns  towers  their level  won by the thoughtful, without powers, newcomers, without, careless\n");
  const std::vector<TownPlan> neighbours = Neighbours();
  for (auto first = neighbours.begin(); first != neighbours.end();) {
    const int32_t rank = first->Trophies() / c_rank;
    const auto end = std::find_if(first, neighbours.end(),
                                  [&](const TownPlan& a_plan) { return a_plan.Trophies() / c_rank != rank; });
    const auto count = static_cast<int32_t>(end - first);
    size_t towers = 0;
    int32_t level = 0;
    std::vector<FightSummary> sums(ways.size());
    for (; first != end; ++first) {
      towers += first->Towers().size();
      for (const int32_t tower : first->Towers()) level += first->LevelOf(tower);
      const TownPicture town(first->Draw());
      for (size_t i = 0; i < ways.size(); ++i) {
        sums[i] +=
            PlayOften(town, ways[i], town.Attackers(), town.AttackersLevel(), a_fights, Battle::Place::PlayerTown);
      }
    }
    std::printf("%5d     %3d    %4.1f    %4.1f       ", rank * c_rank, count, double(towers) / count,
                static_cast<double>(level) / static_cast<double>(towers));
    for (const FightSummary& sum : sums) std::printf("  %3d %%", (sum / count).won);
    std::printf("\n");
    std::fflush(stdout);
  }
}

// --- Units against towers ---

// Lets each kind of unit alone attack each kind of tower.
void CompareStrengths(int32_t a_fights) {
  std::vector<std::pair<std::string, int32_t>> trials;
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Instance()->GetTowers()) {
    trials.emplace_back(tower->DebugName, tower->TemplateID);
  }
  trials.emplace_back("Walls", 0);
  std::printf("%-10s", "");
  for (const auto& [name, tower] : trials) std::printf("  %-20s", name.c_str());
  std::printf("\n%-10s", "");
  for (size_t i = 0; i < trials.size(); ++i) std::printf("    won   time  losses");
  for (const int32_t unit : ScriptedAttacker::Army()) {
    std::printf("\n%-10s", NameOf(unit).c_str());
    for (const auto& [name, tower] : trials) {
      const FightSummary fights = PlayOften(
          TrialTown(tower), {"", WayOfPlaying::Side::Weak, true, WayOfPlaying::Powers::None}, {unit}, 1, a_fights);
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
      sum = JoinChecksum(sum, battle.checksum);
      if (battle.record.IsNull()) continue;
      const FightCheck check = FightCheck::Run(c_content, battle.record, battle.town);
      if (check.verdict != BattleRecord::VerifyResult::Passed) {
        throw BattleDifference(fmt::format("Battle {}: the server rejects it: {}", number, check.reason));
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

void BreakOff(int32_t a_count, int32_t a_from) {
  const RandomBattles battles(c_content);
  for (int32_t number = a_from; number < a_from + a_count; ++number) battles.BreakOff(number);
}

void WriteLayouts() {
  Files::MakeFolders(c_content + "/resources/POIs");
  for (const std::string& name : TownPicture::Names(c_content)) {
    const TownPicture town = TownPicture::Load(c_content, name);
    if (town.IsPoint()) Files::Replace(c_content + TownPicture::PointPath(name), town.PointFile());
  }
}

// Prints the map of a town with the streets that a player's town gets automatically.
void PrintStreets(const std::string& a_name) {
  const std::vector<TownPlan> neighbours = Neighbours();
  const auto neighbour = std::ranges::find(neighbours, a_name, &TownPlan::Name);
  const Json picture = neighbour != neighbours.end()
                           ? neighbour->Draw()
                           : Json::Parse(Files::Read(c_content + "/towns/" + a_name + ".town"));
  const TownPicture town(picture);
  Battle battle(town, Battle::Place::PlayerTown, ScriptedAttacker::Army());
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
  std::vector<std::string> words(a_arguments.begin(), a_arguments.end());
  const auto number = [&](size_t a_index, int32_t a_default) -> std::optional<int32_t> {
    int32_t value = a_default;
    if (a_index < words.size() && (!TryParse(words[a_index], value) || value < 1)) return std::nullopt;
    return value;
  };
  const std::string first = words.empty() ? "" : words[0];
  const auto count = number(1, 20), from = number(2, 1);
  const bool takesNumbers = (words.size() == 2 || words.size() == 3) && count && from;
  Types::Close();
  if (first == "--verify" && takesNumbers) {
    Battle::StartManagers(c_content);
    return Verify(*count, *from);
  } else if (first == "--break" && takesNumbers) {
    Battle::StartManagers(c_content);
    BreakOff(*count, *from);
  } else if (first == "--strengths" && words.size() == 1) {
    Battle::StartManagers(c_content);
    CompareStrengths(10);
  } else if (first == "--neighbours" && words.size() == 1) {
    Battle::StartManagers(c_content);
    CompareNeighbours(4);
  } else if (first == "--streets" && words.size() == 2) {
    Battle::StartManagers(c_content);
    PrintStreets(words[1]);
  } else if (first == "--layouts" && words.size() == 1) {
    Battle::StartManagers(c_content);
    WriteLayouts();
  } else if (first == "--help") {
    std::fputs(Help(), stdout);
  } else {
    const int result = PlayTowns(words);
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
