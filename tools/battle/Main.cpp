// Battles for designers and for tests: see Help.
#include <algorithm>
#include <cstdio>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "battle/Battle.h"
#include "battle/BattleState.h"
#include "battle/RandomBattles.h"
#include "battle/ScriptedAttacker.h"
#include "battle/TownPicture.h"
#include "foundation/files/Files.h"
#include "foundation/text/Numbers.h"
#include "foundation/types/Types.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/state/GameInstance.h"
#include "simulation/state/TownInstance.h"
#include "simulation/units/UnitInstance.h"

namespace qorv {

namespace {

const std::string c_content = "content";

const char* Help() {
  return "Usage: qorv_battle TOWN [--seeds N]   plays the town so many times (20), and prints how the fights end\n"
         "       qorv_battle --verify N [FROM]  fights N random battles from that number (1) on, and compares their\n"
         "                                      replays; prints one checksum, the same in every build\n"
         "       qorv_battle --break N [FROM]   breaks such battles off; the dev build then reports what stays behind\n"
         "       qorv_battle --layouts          writes the points of interest anew from the pictures of their towns\n"
         "Run it in the folder that holds the content.\n";
}

void PrintFight(const TownPicture& a_town, ScriptedAttacker::Manner a_manner, int32_t a_seed) {
  Battle battle(a_town, Battle::Place::Point, ScriptedAttacker::Army());
  ScriptedAttacker attacker(battle, a_manner, a_seed);
  attacker.Play();
  const CombatManager& combat = battle.Combat();
  const auto& attackers = battle.Town().Attackers();  // and what they have summoned
  const auto living = std::ranges::count_if(
      attackers, [](const Ref<UnitInstance>& a_unit) { return a_unit->IsAlive() && a_unit->Template()->IsCitizen; });
  std::printf("   %-4s %4d s  %d of %d  %3d of %2d", combat.IsVictory() ? "won" : "lost",
              battle.Game().Logic->FrameNumber() / GameLogicProcessManager::c_ticksPerSecond, combat.StarsAwarded,
              combat.MaxStars, attacker.Sent() - static_cast<int32_t>(living), attacker.Sent());
}

void PlayTown(const std::string& a_name, int32_t a_seeds) {
  const TownPicture town = TownPicture::Load(c_content, a_name);
  std::printf("seed   patient   time   stars   losses      careless  time   stars   losses\n");
  for (int32_t seed = 1; seed <= a_seeds; ++seed) {
    std::printf("%4d", seed);
    PrintFight(town, ScriptedAttacker::Manner::Patient, seed);
    PrintFight(town, ScriptedAttacker::Manner::Careless, seed);
    std::printf("\n");
  }
}

int Verify(int32_t a_count, int32_t a_from) {
  const RandomBattles battles(c_content);
  uint64_t sum = 0;
  int32_t differences = 0;
  for (int32_t number = a_from; number < a_from + a_count; ++number) {
    try {
      sum = JoinChecksum(sum, battles.Verify(number));
    } catch (const BattleDifference& difference) {
      std::printf("%s\n", difference.what());
      ++differences;
    }
  }
  std::printf("%d battles, %d differ, checksum %016llx\n", a_count, differences, static_cast<unsigned long long>(sum));
  std::fflush(stdout);  // before a leak check ends the program
  return differences > 0;
}

void BreakOff(int32_t a_count, int32_t a_from) {
  const RandomBattles battles(c_content);
  for (int32_t number = a_from; number < a_from + a_count; ++number) battles.BreakOff(number);
}

void WriteLayouts() {
  Files::MakeFolders(c_content + "/resources/POIs");
  for (const char* name : {"Hamlet", "Fortress"}) {
    Files::Replace(c_content + TownPicture::PointPath(name), TownPicture::Load(c_content, name).PointFile());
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
  const bool isTown = !first.empty() && first[0] != '-';
  const bool takesSeeds = isTown && (words.size() == 1 || (words.size() == 3 && words[1] == "--seeds"));
  const auto count = number(isTown ? 2 : 1, 20), from = number(2, 1);
  const bool takesNumbers = (words.size() == 2 || words.size() == 3) && count && from;
  Types::Close();
  if (takesSeeds && count) {
    Battle::StartManagers(c_content);
    PlayTown(first, *count);
  } else if (first == "--verify" && takesNumbers) {
    Battle::StartManagers(c_content);
    return Verify(*count, *from);
  } else if (first == "--break" && takesNumbers) {
    Battle::StartManagers(c_content);
    BreakOff(*count, *from);
  } else if (first == "--layouts" && words.size() == 1) {
    Battle::StartManagers(c_content);
    WriteLayouts();
  } else {
    std::fputs(Help(), first == "--help" ? stdout : stderr);
    return first == "--help" ? 0 : 2;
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
