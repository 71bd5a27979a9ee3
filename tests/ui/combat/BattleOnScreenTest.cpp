// A whole battle on the real content, seen and led on the combat HUD.
#include <utility>

#include "battle/TownPicture.h"
#include "engine/content/Content.h"
#include "foundation/types/TypeInfo.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/ports/TownViewPort.h"
#include "simulation/town/GridData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/POIData.h"
#include "support/TestScreens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

struct BattleOnScreenTest : testing::Test, TownViewPort {
  TestGame game{"New"};
  TownPicture hamlet = TownPicture::Load("content", "Hamlet");
  GameInstance& fight = game.Game();
  CombatManager& combat = *fight.Combat;
  QorvUICentralizer& flow = *SceneObject::New("Flow")->Add<QorvUICentralizer>();
  TestScreen seen = game.Open("CombatHUDUI");
  CombatHUDUI& hud = *seen.Get<CombatHUDUI>();

  BattleOnScreenTest() {
    TownViewPort::Install(this);
    QorvUICentralizer::StaticType().FindField("m_combatHUD")->Set(&flow, Value(Ref(&hud)));
  }
  ~BattleOnScreenTest() override { TownViewPort::Install(nullptr); }
  TownMode Mode() const override { return TownMode::SupplyRun; }

  static void Frames(int a_count) { TestClock::Frames(a_count, 1.0f / 30); }

  // As a lesson, of which no server has to know.
  void Scout() {
    POIData& layout = hamlet.Layout();
    TownInstance::LoadNewTown(fight, POIData::MakeTownData(&layout, &fight, true));
    Location place;
    place.Type = Location::LOCATIONTYPE::TUTORIAL;
    place.Name = hamlet.Name();
    place.Tier = layout.Level;
    place.GooRechargeTime = layout.EnergyRechargeTime();
    place.InitialGoo = layout.InitialEnergy();
    place.InitialCombatTime = layout.InitialCombatTime();
    place.MinVictoryStars = layout.MinStarsForVictory();
    combat.SetLocation(place);
    flow.InitEnergyBar();
    flow.CombatSelected(place);
    Frames(30);
  }

  int32_t StarsSeen() const {
    return seen.IsShown("First/Won") + seen.IsShown("Second/Won") + seen.IsShown("Third/Won");
  }
  // Of a clock that says "1m 58s" or "9s".
  int32_t SecondsSeen() const {
    int32_t seconds = 0;
    int32_t number = 0;
    for (const char c : seen.Text("Clock/Time")) {
      if (c >= '0' && c <= '9') number = number * 10 + (c - '0');
      if (c == 'm') seconds += std::exchange(number, 0) * 60;
    }
    return seconds + number;
  }
};

}  // namespace

TEST_F(BattleOnScreenTest, EnergyStarsAndTimeAreThoseOfTheFight) {
  for (const Ref<CitizenData>& unit : game.Player().Town->AllCitizens) unit->SetLevel(8, fight);  // enough to win
  Scout();
  seen.Press("Scouting/Attack");
  Frames(150);  // the bar of energy has filled
  ASSERT_TRUE(combat.InCombat());
  const FixedVector3 place = GridData::GridToWorldCoordinatesCentered(14, 3);  // behind the town
  int32_t stars = 0;
  int quietFrames = 0;
  int sent = 0;
  for (int frame = 0; combat.InCombat() && frame < 9000; ++frame) {
    const Ref<BattleSquadEntry> next = hud.GetBattleSquadPanel()->Entries()[sent % 2];
    if (hud.CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
      if (hud.GetBattleSquadPanel()->Selected() != next) TestScreen(next.Get()).Press("Card");
      sent += hud.PlayerRequestedAnArmyPlacement(place);
    }
    Frames(1);
    quietFrames = combat.StarsAwarded == stars ? quietFrames + 1 : 0;
    stars = combat.StarsAwarded;
    if (quietFrames % 60 != 59 || !combat.InCombat()) continue;
    ASSERT_EQ(StarsSeen(), stars);
    ASSERT_EQ(seen.Text("Energy/Number"), std::to_string(combat.Goo.ToInt()));
    ASSERT_NEAR(SecondsSeen(), combat.LastCombatLocation().InitialCombatTime - combat.CombatTime() / 30, 1);
  }
  EXPECT_FALSE(combat.InCombat());
  EXPECT_GT(sent, 5);
  EXPECT_EQ(stars, 3);
}

TEST_F(BattleOnScreenTest, ByFingersAlone) {
  GTEST_SKIP() << "BuildingRenderBehavior::ShowHealthbar";
}

}  // namespace qorv
