// Tutorial steps that wait for an action of the player.
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/Visual.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/powers/CombatPower.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tests/server/Journey.h"
#include "tests/support/Authored.h"
#include "tutorial/StatefulActionList.h"
#include "tutorial/TutorialTargets.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDAbilityButton.h"
#include "ui/combat/CombatHUDUI.h"

namespace qorv {
namespace {

using enum StatefulAction::ActionResult;

struct TutorialWaitsTest : Journey {
  TutorialWaitsTest() : Journey({.players = {"Trained"}, .content = ContentWith({StrongArmy()})}) {}

  static Ref<StatefulActionList> Started(const std::string& a_step) {
    const auto list = Authored<StatefulActionList>(R"({"m_operator": "AND", "m_actions": [{"type": )" + a_step + "}]}");
    EXPECT_TRUE(list->CanStart()) << a_step;
    list->Start();
    EXPECT_EQ(list->CheckResult(), InProgress) << a_step;
    return list;
  }
  // Starts the steps and checks that they are complete only after `a_action`.
  template <class Action>
  static void ExpectCompletionBy(const std::vector<std::string>& a_steps, Action a_action) {
    std::vector<Ref<StatefulActionList>> lists;
    for (const std::string& step : a_steps) lists.push_back(Started(step));
    a_action();
    for (size_t i = 0; i < lists.size(); ++i) {
      EXPECT_EQ(lists[i]->CheckResult(), Succeeded) << a_steps[i];
      lists[i]->CleanUp();
    }
  }
  static TestScreen Screens() { return TestScreen(&MainUICanvas::Instance()->Owner()); }
  static void Press(const char* a_button) {
    Screens().Press(a_button);
    TestGameServer::Pass(2);
  }
  static TestScreen Unit(int32_t a_unit) {
    const auto& army = Seen<CombatHUDUI>().Get<CombatHUDUI>()->GetBattleSquadPanel()->Entries();
    const auto entry =
        std::ranges::find(army, a_unit, [](const auto& a_entry) { return a_entry->GetCitizenData()->TemplateID(); });
    return TestScreen(entry->Get());
  }
};

}  // namespace

TEST_F(TutorialWaitsTest, WaitsForActionsInTown) {
  const BuildingInstance* hall = nullptr;
  for (const Ref<BuildingTileOccupant>& tile : Game().PlayerTown->Data->Grid->GetBuildings(true)) {
    const BuildingInstance* building = tile->BuildingInstance();
    if (building && building->ViewTransform()->Name().starts_with("TownHall")) hall = building;
  }
  ASSERT_TRUE(hall);
  const std::string id = std::to_string(hall->TemplateID());
  ExpectCompletionBy({R"("ScreenTapAction")", R"("BuildingSelectedAction", "m_BldgTID": )" + id},
                     [&] { Tap(hall->ViewTransform()->Position()); });
  Press("Side/Options");
  ExpectCompletionBy({R"("WaitForHUDClickBarrierAction")"}, [] {
    TapPixel({60, 300});
    TestGameServer::Pass(1);
  });
  ExpectCompletionBy({R"("WaitForEndOfFrameAction")"}, [] { TestGameServer::Pass(0.1f); });

  const Ref<Visual> barrier(TutorialTargets::Find("HUDClickBarrier")->Get<Visual>());
  barrier->SetTakesHits(false);
  ExpectCompletionBy({R"("SafeOpenedAction")"}, [] { SafeData::SafeOpened.Raise(); });
  EXPECT_TRUE(barrier->TakesHits());
}

TEST_F(TutorialWaitsTest, WaitsForActionsInArsenal) {
  EXPECT_FALSE(Authored<StatefulActionList>(R"({"m_actions": [{"type": "UMVInitializedAction"}]})")->CanStart());
  Press("Menu/Arsenal");
  ExpectCompletionBy({R"("UnitManagementSlotSelected", "m_unitID": 1)"},
                     [] { TestScreen(TutorialTargets::Arsenal()->GetUnitSlotByID(1)).Press("Home"); });
  SeenScreen::PressBack();
  TestGameServer::Pass(2);
  ExpectCompletionBy({R"("TrackGameObjectActiveAction", "m_objectName": "ArsenalUI")"},
                     [] { Press("ArsenalUI(Clone)/Close"); });
}

TEST_F(TutorialWaitsTest, WaitsForActionsInFight) {
  Press("Lifted/Attack");
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(WorldMapClientManager::Instance()->WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([] { return WorldMapClientManager::Instance()->WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  const RegionMap* region = WorldMapClientManager::Instance()->CurrentRegion()->RegionMap();
  Tap(region->GetPOINode(1)->Owner().FindChild("Touch")->Position());
  BeginFight();
  TestGameServer::Pass(6);
  const Vector3 place = GridData::GridToWorldCoordinatesCentered(14, 3).ToVector();
  BringIntoView(place);
  const auto point = Started(R"("POICompletedAction", "m_poiID": 1)");
  const auto result = Started(R"("CombatResultListenAction")");
  for (const int32_t unit : {3, 1}) {
    const std::string id = std::to_string(unit);
    ExpectCompletionBy({R"("ArmyListElementSelectedAction", "m_unitID": )" + id}, [&] { Unit(unit).Press("Card"); });
    ExpectCompletionBy({R"("UnitDeployedAction")"}, [&] {
      Tap(place);
      TestGameServer::Pass(1);
    });
  }
  constexpr const char* c_power = "CombatHUDAbilityButton(Clone)";
  const auto* button = Unit(3).Find(c_power)->Get<CombatHUDAbilityButton>();
  Wait([&] { return !button->ActivePower()->IsReady(); });
  ExpectCompletionBy({R"("PowerSelectedAction", "m_unitID": 3)"}, [&] { Unit(3).Press(c_power); });
  ExpectCompletionBy({R"("WaitForPowerActivatedAction", "m_unitID": 3)"}, [&] { Tap(place); });
  Fight();
  TestGameServer::Pass(10);
  EXPECT_EQ(result->CheckResult(), Succeeded);
  EXPECT_EQ(point->CheckResult(), Succeeded);
}

}  // namespace qorv
