// Random touches in the arsenal must leave the same army on the screen, on the server and in the next fight.
#include <gmock/gmock.h>

#include <random>

#include "client/buildings/BuildingRenderBehavior.h"
#include "client/world/POINode.h"
#include "client/world/RegionInstance.h"
#include "client/world/RegionMap.h"
#include "client/world/WorldMap.h"
#include "client/world/WorldMapClientManager.h"
#include "client/world/WorldMap_RegionObject.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/CSRActions.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingAppearanceTemplate.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/town/grid/BuildingTileOccupant.h"
#include "simulation/town/grid/GridData.h"
#include "tests/server/Journey.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {
namespace {

constexpr int32_t c_firstHouse = 1;

struct ArsenalFingersTest : Journey {
  std::mt19937 random{63};

  ArsenalFingersTest() {
    for (const int32_t unit : {2, 4}) GiveTokens(unit, 1);
  }
  static void GiveTokens(int32_t a_unit, int32_t a_amount) {
    const auto action = New<CSRSyncCitizenTokensAction>();
    action->m_citizenID = a_unit;
    action->m_amount = a_amount;
    ServerActionManager::SendAction(action);  // must be sent before the unit is added to the army
    Current::PlayerTown()->ModifyCitizenRewardTokens(a_unit, a_amount, nullptr, false);
  }

  static TownArmyList& Army() { return *Current::Player()->Army(); }
  static TestScreen Buttons() { return TestScreen(TownHUDUI::Instance()); }

  // Returns a point, mostly on a card or a slot.
  Vector2 Anywhere() {
    std::vector<const SceneObject*> places;
    if (const ArsenalUI* arsenal = ArsenalUI::Instance()) {
      for (const auto& seat : arsenal->ArsenalSlots()) places.push_back(&seat->Owner());
      for (const auto& card : arsenal->TokenEntries()) places.push_back(&card->Owner());
    }
    std::erase_if(places, [](const SceneObject* a_place) { return !a_place->Shown(); });
    if (places.empty() || random() % 8 == 0) {
      return {static_cast<float>(random() % static_cast<unsigned>(Display::Width())),
              static_cast<float>(random() % static_cast<unsigned>(Display::Height()))};
    }
    const auto corners = places[random() % places.size()]->Rect()->Corners();
    return ((corners[0] + corners[2]) * 0.5f).XY();
  }
  static void PressBack() {
    Input::KeyDown(KeyCode::Escape);
    TestGameServer::Step(0.05f);
    Input::KeyUp(KeyCode::Escape);
  }
  void Gesture() {
    const Vector2 from = Anywhere();
    const Vector2 to = random() % 4 == 0 ? from : Anywhere();
    const unsigned frames = 2 + random() % 5;
    const unsigned isCutAt = random() % 12 == 0 ? random() % frames : frames;
    Input::FingerDown(1, from);
    for (unsigned frame = 0; frame < frames; ++frame) {
      Input::FingerMove(1, Lerp(from, to, static_cast<float>(frame + 1) / static_cast<float>(frames)));
      TestGameServer::Step(0.03f);
      if (frame == isCutAt) PressBack();
    }
    Input::FingerUp(1, to);
    TestGameServer::Step(0.03f);
  }
  // Closes the unit details, which a tap may have opened.
  static void CloseDetails() {
    for (int tries = 0; tries < 5; ++tries) {
      const UnitDetailsUI* details = QorvUICentralizer::Get().UnitDetails();
      if (!details || !details->Running()) return;
      PressBack();
      TestGameServer::Pass(1);
    }
  }
  // Closes whatever covers the button first, such as the newspaper or the question whether to quit.
  static void OpenArsenal() {
    for (int tries = 0; tries < 10 && !ArsenalUI::Instance(); ++tries) {
      TestGameServer::Pass(1);
      if (const auto* leaves = MainUICanvas::Instance()->Owner().GetInChildren<QorvPlatformMessageBox>()) {
        TestScreen(leaves).Press("Buttons/Stop");
      } else if (!Buttons().SeenScreen::Press("Menu/Arsenal").empty()) {
        PressBack();
      }
      TestGameServer::Pass(1);
    }
  }
};

}  // namespace

TEST_F(ArsenalFingersTest, KeepsArmyInSyncEverywhere) {
  for (int i = 0; i < 300; ++i) {
    if (!ArsenalUI::Instance()) OpenArsenal();
    ASSERT_TRUE(ArsenalUI::Instance()) << "gesture " << i;
    Gesture();
    CloseDetails();
  }
  TestGameServer::Pass(1);
  CloseDetails();
  if (!ArsenalUI::Instance()) OpenArsenal();
  ArsenalUI& arsenal = *ArsenalUI::Instance();
  arsenal.SwitchToTroopManagement();
  TestGameServer::Pass(1);

  std::vector<int32_t> seated;
  for (const auto& seat : arsenal.ArsenalSlots()) {
    if (!seat->Owner().Shown()) continue;
    EXPECT_EQ(seat->GetUnitID(),
              std::max(Army().GetOccupant(seat->SlotNumber()), -1) > 0 ? Army().GetOccupant(seat->SlotNumber()) : -1);
    if (!seat->IsEmpty()) seated.push_back(seat->GetUnitID());
    EXPECT_TRUE(seat->Container()->IsInside(&seat->Owner()));
  }
  EXPECT_THAT(std::set<int32_t>(seated.begin(), seated.end()), testing::SizeIs(seated.size()));
  for (const auto& card : arsenal.TokenEntries()) EXPECT_TRUE(card->Container()->IsInside(&card->Owner()));

  bool isFlushed = false;
  ServerActionManager::Get().FlushImmediate([&] { isFlushed = true; });
  TestGameServer::Frames([&] { return !isFlushed; });
  const Json record = server.Record(QorvUserManager::LocalPlayerHandleID());
  std::vector<int32_t> kept;
  for (const Json& id : record["Info"]["Army"]["m_occupantIDs"].Items()) kept.push_back(id.AsInt().value_or(-1));
  EXPECT_EQ(kept, Army().m_occupantIDs);
  EXPECT_THAT(server.Log("refused"), testing::IsEmpty());

  TestScreen(&arsenal).Press("Window/Close");
  TestGameServer::Pass(1);
  Buttons().Press("Attack");
  const WorldMapClientManager& map = *WorldMapClientManager::Instance();
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_WORLD; });
  Tap(map.WorldMapObject()->GetRegion(1)->Owner().Position());
  Wait([&] { return map.WorldMapState() != WORLDMAP_STATE::OPEN_REGION; });
  ASSERT_EQ(map.WorldMapState(), WORLDMAP_STATE::OPEN_REGION);
  Tap(map.CurrentRegion()->RegionMap()->GetPOINode(1)->Owner().FindChild("Touch")->Position());
  const CombatManager& combat = *Current::Combat();
  Wait([&] { return !combat.LastPOI() || map.MapIsOpen(); });
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::PreCombat; });
  auto* hud = MainUICanvas::Instance()->Owner().GetInChildren<CombatHUDUI>();
  ASSERT_TRUE(hud);
  const auto fighters = [&] {
    std::vector<int32_t> units;
    for (const auto& entry : hud->GetBattleSquadPanel()->Entries()) {
      units.push_back(entry->GetCitizenData()->TemplateID());
    }
    return units;
  };
  EXPECT_EQ(fighters(), seated);

  TestScreen(hud).Press("Army/Swap");
  TestGameServer::Pass(2);
  ASSERT_TRUE(ArsenalUI::Instance());
  ArsenalUI::Instance()->ArsenalSlots()[0]->Owner().SetName("Seat");
  ArsenalUI::Instance()->ArsenalSlots()[1]->Owner().SetName("Other");
  TestScreen(ArsenalUI::Instance()).DragTo("Seat", "Other");
  TestGameServer::Pass(1);
  ASSERT_TRUE(ArsenalUI::Instance());
  TestScreen(ArsenalUI::Instance()).Press("Window/Close");
  TestGameServer::Pass(1);
  EXPECT_FALSE(ArsenalUI::Instance());
  std::swap(seated[0], seated[1]);
  EXPECT_EQ(fighters(), seated);

  TestScreen(hud).Press("Army/Swap");
  TestGameServer::Pass(2);
  ASSERT_TRUE(ArsenalUI::Instance());
  GiveTokens(seated[0], 100);
  ArsenalUI::Instance()->SelectUnitBySlot(0);
  TestGameServer::Pass(1);
  const Ref<UnitDetailsUI> details = QorvUICentralizer::Get().UnitDetails();
  TestScreen(details.Get()).Press("Upgrade/Button");
  TownHUDUI::Get().OpenShop(QorvShopCategory::CategoryType::Gold, "");
  QorvShopUI::Instance()->PromptForTPJump();
  EXPECT_TRUE(Seen<QorvPlatformMessageBox>().IsOpen());
  hud->ClickedOnAttackButton();  // the end of the countdown calls this, too
  Wait([&] { return combat.CurrentStage != CombatManager::Stage::CombatUnderWay; });
  TestGameServer::Pass(1);
  EXPECT_FALSE(details) << "it cannot be closed by a tap during a level-up";
  EXPECT_FALSE(Seen<QorvPlatformMessageBox>().IsOpen()) << "the shop's question would cover the fight";
  EXPECT_FALSE(ArsenalUI::Instance());
  EXPECT_EQ(fighters(), seated);
}

// After a lost connection, changes must apply to the reloaded player.
TEST_F(ArsenalFingersTest, IgnoresOutdatedPlayerAfterReload) {
  OpenArsenal();
  ArsenalUI::Instance()->SelectUnitBySlot(0);
  TestGameServer::Pass(1);
  ASSERT_TRUE(QorvUICentralizer::Get().UnitDetails()->Running());
  QorvSimClient::Get().ReloadPlayerData(false, false, false);
  TestGameServer::Pass(3);
  EXPECT_FALSE(QorvUICentralizer::Get().UnitDetails());
  EXPECT_FALSE(ArsenalUI::Instance());

  OpenArsenal();
  const ArsenalUI& arsenal = *ArsenalUI::Instance();
  const int32_t unit = Army().GetOccupant(0);
  arsenal.ArsenalSlots()[0]->Owner().SetName("Seat");
  arsenal.ArsenalSlots()[1]->Owner().SetName("Other");
  TestScreen(&arsenal).DragTo("Seat", "Other");
  TestGameServer::Pass(1);
  EXPECT_EQ(Army().GetOccupant(1), unit);
}

// The content has only one appearance for each building, so the test adds a second one.
TEST_F(ArsenalFingersTest, AppliesAppearanceChosenForSlot) {
  BuildingAppearanceManifest& looks = *BuildingManager::Get().m_appearanceManifest;
  const auto look = New<BuildingAppearanceTemplate>();
  look->m_templateID = 99;
  look->m_buildingTemplateID = c_firstHouse;
  look->m_displayName = looks.FindAppearance(c_firstHouse)->m_displayName;
  look->m_prefabID = looks.FindAppearance(c_firstHouse)->m_prefabID;
  look->m_spriteTID = looks.FindAppearance(c_firstHouse)->m_spriteTID;
  looks.AppearanceTemplates.push_back(look);
  looks.OnPostLoad();
  Ref<BuildingInstance> house;
  for (const auto& building : Current::PlayerTown()->Data->Grid->GetBuildings(false)) {
    if (building->BuildingInstance()->Template()->TemplateID == c_firstHouse) house = building->BuildingInstance();
  }
  ASSERT_TRUE(house);

  QorvUICentralizer::Get().ShowInspectionPanelAsBuildings(BuildingRenderBehavior::Of(*house));
  TestGameServer::Pass(2);
  const ArsenalUI& arsenal = *ArsenalUI::Instance();
  ASSERT_THAT(arsenal.TokenEntries(), testing::SizeIs(1));
  arsenal.TokenEntries()[0]->Owner().SetName("Card");
  arsenal.ArsenalSlots()[0]->Owner().SetName("Seat");
  TestScreen(&arsenal).DragTo("Card", "Seat");
  TestGameServer::Pass(1);
  EXPECT_NE(house->AppearanceTemplate(), look.Get());
  TestScreen(&arsenal).Press("Window/Close");
  TestGameServer::Pass(2);
  EXPECT_FALSE(ArsenalUI::Instance());
  EXPECT_EQ(house->AppearanceTemplate(), look.Get());
}

}  // namespace qorv
