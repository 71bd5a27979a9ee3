// The console commands that set the player's progress.
#include <gmock/gmock.h>

#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/world/PvPData.h"
#include "tests/server/ConsoleJourney.h"
#include "tests/support/LogLines.h"
#include "ui/base/GameSettings.h"
#include "ui/ranks/RankSettings.h"

namespace qorv {

struct ProgressCommandsTest : ConsoleJourney {
  template <class Action>
  static Ref<Action> LastAction() {
    const auto& waiting = ServerActionManager::Get().WaitingActions();
    return waiting.empty() ? nullptr : As<Action>(waiting.back());
  }
};

TEST_F(ProgressCommandsTest, AcceptsRatingAsShown) {
  auto& ranks = const_cast<RankSettings&>(GameSettings::Ranks());
  ranks.Type().FindField("m_eloAmountRankMultiplier")->Set(&ranks, Value(100));
  Run("SetPvPBand 3");
  LogLines lines(LogLevel::Status);
  Run("SetELO 1500");
  EXPECT_EQ(lines.Count("Setting ELO to 1200, rank 3 ( = 1500)"), 1U);
  const auto action = LastAction<CSRSetPlayerELOAction>();
  ASSERT_TRUE(action);
  EXPECT_EQ(action->m_elo, 1200);
  EXPECT_EQ(action->m_playerID, QorvUserManager::LocalPlayerHandleID());
  Run("SetELO 100");
  EXPECT_EQ(Game().Player->Data->PvP->Shared->ELO, 0);
  EXPECT_EQ(lines.Count("Setting ELO to 0, rank 3 ( = 300)"), 1U);
  Run("SetPvPBand 99");
  EXPECT_EQ(lines.Count("Unable to set pvp band to 99"), 1U);
  EXPECT_EQ(Game().Player->Data->PvP->CurrentBandID(), 3);
}

TEST_F(ProgressCommandsTest, ContinuesFromLevelThatWasSet) {
  const TownData& town = *Game().PlayerTown->Data;
  Run("SetLevel 4");
  EXPECT_EQ(town.XP->Level(), 4);
  for (const char* line : {"SetLevel 0", "SetLevel 1000"}) Run(line);
  EXPECT_EQ(town.XP->Level(), 4);
  int heard = 0;
  town.XP->Changed.Add(nullptr, [&](Experience&, const Experience::ChangedEventArgs&) { ++heard; });
  Run("SetLevel 3");
  Run("AddXP 5");
  EXPECT_EQ(heard, 1);
  ReloadPlayer();
  EXPECT_EQ(Game().PlayerTown->Data->XP->Level(), 3);
}

}  // namespace qorv
