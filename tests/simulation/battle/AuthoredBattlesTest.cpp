// The authored numbers make the fights that they are meant to make. What does not hold is tuned in the manifests;
// qorv_battle shows each fight.
#include <gtest/gtest.h>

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
