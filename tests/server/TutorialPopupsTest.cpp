// The pointing hands of tutorials must follow their target, in the world and on screens.
#include "client/camera/QorvSimCamera.h"
#include "client/combat/CitizenRenderBehavior.h"
#include "client/world/POINode.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/ScreenRect.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/safes/CrateData.h"
#include "simulation/economy/safes/Locksmith.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/units/CitizenInstance.h"
#include "tests/server/Journey.h"
#include "tests/tutorial/Authored.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/popups/MovingPopupTargetAction.h"
#include "tutorial/popups/ScreenPopups.h"
#include "tutorial/popups/WorldPopups.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/missions/QuestPrompt.h"
#include "ui/safes/LocksmithPanel.h"
#include "ui/safes/SafeSlot.h"

namespace qorv {
namespace {

struct TutorialPopupsTest : Journey {
  static std::string Fields(const std::string& a_fields) { return R"({"m_popupTID": 7033002)" + a_fields + "}"; }
  // Starts the action, moves the camera, and returns the display pixel that the hand points at.
  template <class Action>
  static Vector2 Show(const std::string& a_fields, float a_seconds = 2.5f) {
    const auto action = Authored<Action>(Fields(a_fields));
    EXPECT_TRUE(action->CanStart()) << a_fields;
    action->Start();
    QorvSimCamera::Instance()->AdjustFocusPosition({6, 0, 6});
    for (float i = 0; i < a_seconds; i += 0.1f) {
      action->CheckResult(&Game());
      TestGameServer::Step(0.1f);
    }
    const SceneObject* hand = Scenes::Find("TutorialHand(Clone)");
    EXPECT_TRUE(hand) << a_fields;
    const Vector2 place = hand ? hand->Position().XY() : Vector2();
    action->CleanUp();
    TestGameServer::Step(0.1f);
    return place;
  }
  static void ExpectNear(Vector2 a_hand, Vector3 a_place, Vector2 a_offset = {}, int a_line = __builtin_LINE()) {
    const Vector2 wanted = Pixel(a_place) + a_offset;
    EXPECT_LT((a_hand - wanted).Magnitude(), 3)
        << "line " << a_line << ": " << a_hand.x << " " << a_hand.y << ", not " << wanted.x << " " << wanted.y;
  }
};

}  // namespace

TEST_F(TutorialPopupsTest, FollowCamera) {
  const BuildingInstance* hall = nullptr;
  const QuestPrompt* prompt = nullptr;
  for (const Ref<BuildingInstance>& building : Game().PlayerTown->Buildings()) {
    if (building->TemplateID() == 1201) hall = building.Get();
  }
  for (const Ref<CitizenInstance>& citizen : Game().PlayerTown->ActiveCitizens()) {
    const auto* view = dynamic_cast<CitizenRenderBehavior*>(citizen->CitizenRenderBehavior());
    if (view && view->QuestPrompt()) prompt = view->QuestPrompt();
    citizen->Stop();
  }
  ASSERT_TRUE(hall && prompt);
  ExpectNear(Show<AttachPopupToBuildingAction>(R"(, "m_BldgTID": 1201)"), hall->ViewTransform()->Position());
  ExpectNear(Show<PlacePopupAtWorldPosAction>(R"(, "m_worldPos": {"x": 20, "z": 30})"), {20, 0, 30});
  ExpectNear(Show<AttachPopupToQuestPromptAction>(""), prompt->Owner().Position(), {0, 20});

  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  TestScreen(TownHUDUI::Instance()).Press("Attack");
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  WorldMap_RegionObject& region = *map.WorldMapObject()->GetRegion(1);
  ExpectNear(Show<AttachPopupToWorldMapRegionAction>(R"(, "m_regionID": 1)"), region.RegionNode()->Position());
  Tap(region.Owner().Position());
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  const POINode& point = *TutorialTargets::OpenRegionMap()->GetPOINode(1);
  ExpectNear(Show<AttachPopupToPOINodeAction>(R"(, "m_poiID": 1)"), point.Owner().Position());
  ExpectNear(Show<AttachPopupToPOINodeAction>(R"(, "m_poiID": 1, "m_positionOffset": [0, 60])"),
             point.Owner().Position(), {0, 60});
}

TEST_F(TutorialPopupsTest, PointAtCardsAndCrystals) {
  TestScreen(TownHUDUI::Instance()).Press("Menu/Arsenal");
  TestGameServer::Pass(3);
  const SceneObject* seat = &ArsenalUI::Instance()->GetUnitSlotByID(1)->Owner();
  const auto corners = seat->Rect()->Corners();
  const Vector2 hand = Show<AttachPopupToUnitViewAction>(R"(, "m_unitID": 1, "m_attachMode": "BOUNDS_CENTER")");
  EXPECT_LT((hand - ((corners[0] + corners[2]) * 0.5f).XY()).Magnitude(), 3);
}

TEST_F(TutorialPopupsTest, DragOnlyCardsWithoutSlot) {
  TestScreen(TownHUDUI::Instance()).Press("Menu/Arsenal");
  TestGameServer::Pass(3);
  const auto canDrag = [](int32_t a_unit) {
    return Authored<MovingPopupUMVAction>(fmt::format(R"({{"m_startingUnitID": {}, "m_endUnitID": -1}})", a_unit))
        ->CanStart();
  };
  EXPECT_FALSE(canDrag(1));  // in the army
  EXPECT_TRUE(canDrag(2));   // in the library
}

TEST_F(TutorialPopupsTest, PointAtSafeInItsSlot) {
  for (const int32_t safe : {21, 12}) {
    Game().Player->Data->Info->Locksmith->AddSafe(New<SafeData>(*SafeManager::Find(safe), 1));
  }
  TownHUDUI::Get().RefreshLocksmith();
  TestGameServer::Pass(1);
  const auto expectAt = [](const char* a_safe, int32_t a_slot) {
    const auto corners = TownHUDUI::Get().GetLocksmithPanel()->GetSafeSlot(a_slot)->Owner().Rect()->Corners();
    const std::string fields = std::string(R"(, "m_attachMode": "BOUNDS_CENTER", "m_safeID": )") + a_safe;
    const Vector2 hand = Show<AttachPopupToSafeAction>(fields);
    EXPECT_LT((hand - ((corners[0] + corners[2]) * 0.5f).XY()).Magnitude(), 3) << a_safe;
  };
  expectAt("12", 1);
  expectAt("56", 0);  // there is no such safe
}

TEST_F(TutorialPopupsTest, DragUnitOntoBattlefield) {
  Game().Combat->AttackQuestPOI(QuestManager::Get().GetQuestTemplate(101), 1);
  Wait([] { return Game().Combat->CurrentStage != CombatManager::Stage::PreCombat; });
  ExpectNear(
      Show<AttachMovingPopupToArmyUnitAction>(R"(, "m_citizenID": 1, "m_worldPos": [40, 60], "m_moveTime": 0.2)"),
      {40, 0, 60});
}

}  // namespace qorv
