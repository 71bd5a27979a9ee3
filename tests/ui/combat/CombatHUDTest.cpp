#include "simulation/combat/DeployCitizenRecord.h"
#include "simulation/combat/InputRecorder.h"
#include "ui/combat/CombatHUDEnergyBar.h"
#include "ui/combat/TestCombatHud.h"

namespace qorv {
namespace {

using LOCATIONTYPE = Location::LOCATIONTYPE;

struct CombatHUDTest : testing::Test {
  TestCombatHud test;
  CombatHUDUI& hud = *test.hud;
};

}  // namespace

TEST_F(CombatHUDTest, AUnitCostsItsEnergyAndIsRecorded) {
  test.fight.soldier.DeploymentCost = 3;
  test.Scout(LOCATIONTYPE::SUPPLYRUN);
  hud.ClickedOnAttackButton();
  test.Seconds(2);
  ASSERT_TRUE(test.Combat().Updating());
  test.Combat().Goo = FixedValue(3.5f);
  ASSERT_EQ(hud.GetBattleSquadPanel()->Entries().size(), 1u);
  test.Select(0);
  const FixedVector3 place(100, 0, 0);
  EXPECT_TRUE(hud.PlayerRequestedAnArmyPlacement(place));
  EXPECT_EQ(test.Combat().Goo, FixedValue(0.5f));
  hud.SetRemainingDeployEnergy(test.Combat().Goo, true, false);
  test.Frames(1);
  EXPECT_EQ(test.seen.Text("Energy/Number"), "0");
  EXPECT_FALSE(hud.PlayerRequestedAnArmyPlacement(place));
}

}  // namespace qorv
