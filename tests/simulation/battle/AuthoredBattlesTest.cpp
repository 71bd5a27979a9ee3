// The authored numbers make the fights that they are meant to make. What does not hold is tuned in the manifests;
// qorv_battle shows each fight.
#include <gtest/gtest.h>

#include "battle/Battle.h"
#include "battle/RandomBattles.h"
#include "battle/ScriptedAttacker.h"
#include "battle/TownPicture.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/GameLogicProcessManager.h"
#include "simulation/state/GameInstance.h"

namespace qorv {
namespace {

struct Outcome {
  int32_t wins = 0;
  int32_t shortest = 1000;  // victory, in seconds
  int32_t longest = 0;
};

Outcome Play(const char* a_town, ScriptedAttacker::Manner a_manner, int32_t a_fights) {
  const TownPicture town = TownPicture::Load("content", a_town);
  Outcome outcome;
  for (int32_t seed = 1; seed <= a_fights; ++seed) {
    Battle battle(town, Battle::Place::Point, ScriptedAttacker::Army());
    ScriptedAttacker(battle, a_manner, seed).Play();
    if (!battle.Combat().IsVictory()) continue;
    const int32_t seconds = battle.Game().Logic->FrameNumber() / GameLogicProcessManager::c_ticksPerSecond;
    ++outcome.wins;
    outcome.shortest = std::min(outcome.shortest, seconds);
    outcome.longest = std::max(outcome.longest, seconds);
  }
  return outcome;
}

using enum ScriptedAttacker::Manner;
constexpr int32_t c_fights = 20;
constexpr int32_t c_fewFights = 5;  // for those that always end alike

TEST(AuthoredBattles, TheHamletIsWonByPatience) {
  Battle::StartManagers("content");
  const Outcome patient = Play("Hamlet", Patient, c_fights);
  EXPECT_GE(patient.wins, 15);
  EXPECT_GE(patient.shortest, 100);
  EXPECT_LE(patient.longest, 180);
  EXPECT_EQ(Play("Hamlet", Careless, c_fewFights).wins, 0);
}

TEST(AuthoredBattles, TheFortressIsWonNowAndThen) {
  Battle::StartManagers("content");
  const int32_t wins = Play("Fortress", Patient, c_fights).wins;
  EXPECT_GE(wins, 2);
  EXPECT_LE(wins, c_fights / 2);
  EXPECT_EQ(Play("Fortress", Careless, c_fewFights).wins, 0);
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
