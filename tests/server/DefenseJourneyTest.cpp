// Somebody attacks the player's town: he watches the fight, and takes revenge.
#include "server/Journey.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/town/TownInstance.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {
namespace {

struct DefenseJourneyTest : Journey {};

}  // namespace

TEST_F(DefenseJourneyTest, AnAttackIsWatchedAndAvenged) {
  server.Attack(QorvUserManager::LocalPlayerHandleID());
  TestScreen(TownHUDUI::Instance()).Press("Buttons/Defence");
  TestGameServer::Pass(5);
  TestScreen log = Seen<DefenseRewardsUI>();
  log.Press("Tabs/Attacks/Other");
  TestGameServer::Pass(2);
  EXPECT_EQ(log.Text("Who/Name"), "Rival");

  log.Press("Buttons/Watch");
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return !combat.InCombat(); });
  ASSERT_TRUE(combat.InCombat());
  EXPECT_FALSE(log.IsOpen());
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) TestGameServer::Step(1.0f / 30);
  TestGameServer::Pass(10);
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  EXPECT_EQ(Game().PlayerTown, Game().CurrentTown);

  log = Seen<DefenseRewardsUI>();  // it comes back by itself
  EXPECT_FALSE(log.IsShown("Row/New"));
  log.Press("Buttons/Revenge");
  Wait([] { return Game().PlayerTown == Game().CurrentTown; });
  EXPECT_EQ(Game().CurrentTown->DisplayName(), "Crossways");
  EXPECT_TRUE(combat.IsRevenge);
}

}  // namespace qorv
