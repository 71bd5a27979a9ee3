// The authored numbers make the fights that they are meant to make. What does not hold is tuned in the manifests;
// qorv_battle shows each fight.
#include <gtest/gtest.h>

#include <tuple>

#include "battle/Battle.h"
#include "battle/FightSummary.h"
#include "battle/RandomBattles.h"
#include "battle/ScriptedAttacker.h"
#include "battle/TownPicture.h"

namespace qorv {
namespace {

TEST(AuthoredBattles, TheHamletIsWonByThought) {
  Battle::StartManagers("content");
  const TownPicture town = TownPicture::Load("content", "Hamlet");
  EXPECT_EQ(PlayOften(town, {}, ScriptedAttacker::Army(), 1, 5).won, 100);
  EXPECT_EQ(PlayOften(town, WayOfPlaying::Careless(), ScriptedAttacker::Army(), 1, 5).won, 0);
}

// Each kind of tower has a unit that fells it, and one that falls to it.
TEST(AuthoredBattles, EachTowerHasItsMaster) {
  Battle::StartManagers("content");
  constexpr int32_t c_brawler = 1, c_caller = 2, c_marksman = 3, c_kite = 4;
  constexpr int32_t c_repeater = 1101, c_mortar = 1102, c_chiller = 1103, c_walls = 0;
  const auto fight = [](int32_t a_unit, int32_t a_tower) {
    return PlayOften(TrialTown(a_tower), {"", WayOfPlaying::Side::Weak, true, WayOfPlaying::Powers::None}, {a_unit}, 1,
                     3);
  };
  for (const auto& [tower, master, victim] : {std::tuple{c_repeater, c_caller, c_kite},
                                              {c_mortar, c_kite, c_caller},
                                              {c_chiller, c_marksman, c_caller},
                                              {c_walls, c_brawler, c_marksman}}) {
    const FightSummary won = fight(master, tower), lost = fight(victim, tower);
    EXPECT_EQ(won.won, 100) << tower;
    EXPECT_LE(won.losses, 10) << tower;
    EXPECT_GT(lost.seconds, won.seconds + 15) << tower;
  }
}

TEST(AuthoredBattles, RandomOnesReplay) {
  Battle::StartManagers("content");
  const RandomBattles battles("content");
  for (int32_t number = 1; number <= 5; ++number) EXPECT_NO_THROW(battles.Verify(number)) << number;
}

// What stays behind is reported by the leak check at the end of the process.
TEST(AuthoredBattles, OfBrokenOffOnesNothingStays) {
  Battle::StartManagers("content");
  const RandomBattles battles("content");
  for (const int32_t number : {3, 6, 7, 8}) battles.BreakOff(number);
}

}  // namespace
}  // namespace qorv
