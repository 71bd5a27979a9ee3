// Tests of CinematicHUDUI: cleansing exhausted units.
#include "tests/ui/combat/TestCombatHud.h"
#include "ui/combat/CinematicHUDUI.h"

namespace qorv {
namespace {

constexpr const char* c_clear = "PlayerDataStore/ClearGroupExhaustion";

// Three exhausted units. Cleansing costs 10 TP for each.
struct CinematicHUDTest : testing::Test {
  TestCombatHud test;
  PlayerData& player = *test.fight.player;

  CinematicHUDTest() {
    player.Info->Army = New<TownArmyList>(TownArmyList::Seats{1, 2, 3});
    player.Town->AllCitizens.clear();
    for (const int32_t id : {1, 2, 3}) {
      if (id > 1) test.fight.AddUnitKind(id);
      player.Town->AllCitizens.push_back(New<CitizenData>(id, 1));
    }
    test.TireArmy(10);
    test.Scout(Location::LOCATIONTYPE::SUPPLYRUN);
    test.flow->ShowCinematicHUD();
    BattleSquadPanel& army = *Hud().GetBattleSquadPanel();
    army.SetAttachPoints(test.hud, &army.Owner());
    army.SetCombatType(CombatMode::SUPPLYRUN);
    army.UpdateArmyList();
    test.Frames(30);
  }
  CinematicHUDUI& Hud() const { return *test.flow->CinematicHUD(); }
  int32_t Tired() const {
    int32_t count = 0;
    for (const Ref<BattleSquadEntry>& entry : Hud().GetBattleSquadPanel()->Entries()) {
      count += TestScreen(entry.Get()).IsShown("Card/Tired") ? 1 : 0;
    }
    return count;
  }
};

}  // namespace

TEST_F(CinematicHUDTest, CleansesUnitsAfterTheServerHasResponded) {
  ASSERT_EQ(Tired(), 3);
  player.Info->IncrementResource(Enums::RTYPE::TP, 30);
  Hud().CleanseAllEquippedUnitsClicked();
  ASSERT_TRUE(TestServer::Find(c_clear));
  EXPECT_EQ(Tired(), 3);
  TestServer::Answer(c_clear, R"({"CurrencySpent":30,"ExhaustionID":3})");
  EXPECT_EQ(player.Info->TP(), 0);
  EXPECT_EQ(Tired(), 0);
  EXPECT_TRUE(test.flow->ArmyList()->IsListValid());
}

TEST_F(CinematicHUDTest, SendsNoRequestWithoutEnoughTP) {
  player.Info->IncrementResource(Enums::RTYPE::TP, 29);
  Hud().CleanseAllEquippedUnitsClicked();
  EXPECT_FALSE(TestServer::Find(c_clear));
}

}  // namespace qorv
