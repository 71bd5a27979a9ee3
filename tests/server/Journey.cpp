#include "tests/server/Journey.h"

#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "driver/game/Goods.h"
#include "driver/game/HomeState.h"
#include "driver/game/Records.h"
#include "engine/frame/FrameLoop.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/grid/GridData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CinematicHUDUI.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/hud/TownHUDUI.h"

namespace qorv {

Journey::Journey(const LocalServer::Options& a_server) : server(a_server) {
  clock.SetUtc(now);
  StartClient();
}

void Journey::TearDown() {
  std::string faults;
  for (int frames = 0; frames < 100 && HomeState::Blocker().empty();
       ++frames) {  // rewards may still be flying to the counters
    faults = Goods::DifferencesOnScreen();
    if (faults.empty()) return;
    FrameLoop::Step(0.1f);  // does not wait for the server, which may not respond
  }
  EXPECT_EQ(faults, "") << "counters in the town";
}

void Journey::BeginFight() {
  const CombatManager& combat = *Game().Combat;
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  const TestScreen intro = Seen<CinematicHUDUI>();
  if (intro.IsShown("Skip")) {
    intro.Press("Skip");
    TestGameServer::Pass(3);
  }
  Seen<CombatHUDUI>().Press("Scouting/Attack");
  Wait([&] { return !combat.InCombat(); });
  ASSERT_TRUE(combat.InCombat());
}

void Journey::Fight(int32_t a_column, int32_t a_row, int32_t a_stars) {
  const CombatManager& combat = *Game().Combat;
  const CombatHUDUI& hud = *MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
  const BattleSquadPanel& army = *hud.GetBattleSquadPanel();
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(a_column, a_row).ToVector();
  BringIntoView(place);
  size_t sent = 0;
  for (int frame = 0; combat.InCombat() && combat.StarsAwarded < a_stars && frame < 9000; ++frame) {
    const Ref<BattleSquadEntry> next = army.Entries()[sent % army.Entries().size()];
    if (hud.CanDeductEnergy(next->GetCitizenData()->Template()->DeploymentCost)) {
      if (army.Selected() != next) TestScreen(next.Get()).Press("Card");
      const FixedValue before = combat.Goo;
      Tap(place);
      sent += combat.Goo < before ? 1 : 0;
    }
    TestGameServer::Step(1.0f / 30);
  }
}

int32_t Journey::Win(Vector2 a_tap) {
  BeginFight();
  Fight();
  const CombatManager& combat = *Game().Combat;
  const int32_t stars = combat.StarsAwarded;
  EXPECT_GT(stars, 0);
  TestGameServer::Pass(10);
  TapPixel(a_tap);
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::OutOfCombat; });
  return stars;
}

Vector2 Journey::OpenFirstPoint() {
  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  const Vector2 place = Pixel(map.CurrentRegion()->RegionMap()->GetPOINode(1)->Owner().FindChild("Touch")->Position());
  TapPixel(place);
  return place;
}

int32_t Journey::WinFirstFight() {
  return Win(OpenFirstPoint());  // the default tap closes the result; the pixel of the point must not be used for it
}

void Journey::ExpectSameOn(const LocalServer& a_server) {
  TestGameServer::Pass(3);
  HomeState::SendActions(&TestGameServer::Pass);
  for (const std::string& fault : Records::Differences(a_server.Record(QorvUserManager::LocalPlayerHandleID()))) {
    ADD_FAILURE() << fault;
  }
}

}  // namespace qorv
