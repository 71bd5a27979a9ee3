// Tests of ArsenalUI through touches: slots of the army, towers of the defence, and exhausted units.
#include <gmock/gmock.h>

#include "client/start/StartupStages.h"
#include "driver/screens/ScreenChecks.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/ScrollView.h"
#include "net/Account.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/PlayerActions.h"
#include "net/server_actions/TownActions.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/world/PvPData.h"
#include "tests/simulation/combat/TestServer.h"
#include "tests/support/Authored.h"
#include "tests/support/TestScreens.h"
#include "tutorial/results/NavigationResults.h"
#include "tutorial/staging/AttentionCues.h"
#include "ui/army/ArsenalSelectedUnitEntry.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/CleanseRadiationPanelUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/hud/ResourceBarPanel.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/town/TownEditHUDUI.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t c_brawler = 1;
constexpr int32_t c_caller = 2;
constexpr int32_t c_marksman = 3;
constexpr int32_t c_kite = 4;

struct ArsenalUITest : testing::Test {
  TestGame game{"Trained"};
  PlayerData& player = game.Player();

  ArsenalUITest() {
    for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
      if (unit->UnitTemplateID > c_kite) unit->LootLevel = -1;  // limits the library to four units
    }
    Own(c_caller);
    Town().GetCitizenDataByID(c_brawler)->SetIsNew(false);
    Town().GetCitizenDataByID(c_marksman)->SetIsNew(false);
    player.Info->Army = New<TownArmyList>(TownArmyList::Seats{c_brawler, 0, c_marksman});
    StartupStages::SendArmyChanges(player);
  }
  ~ArsenalUITest() override {
    if (ArsenalUI::Instance()) DestroyNow(&ArsenalUI::Instance()->Owner());
  }

  TownData& Town() { return *player.Town; }
  void Own(int32_t a_unit) { Town().CreateCitizen(a_unit); }
  ArsenalUI& Open() {
    ArsenalUI* arsenal = ArsenalUI::OpenArsenalUI(true);
    game.Settle();
    Name();
    return *arsenal;
  }
  // Gives slots and cards unique names for the paths of TestScreen.
  static void Name() {
    ArsenalUI& arsenal = *ArsenalUI::Instance();
    for (const auto& seat : arsenal.ArsenalSlots()) {
      seat->Owner().SetName("Seat" + std::to_string(seat->SlotNumber()));
    }
    for (const auto& card : arsenal.TokenEntries()) card->Owner().SetName("Card" + std::to_string(card->GetUnitID()));
  }
  static TestScreen Screen() { return TestScreen(ArsenalUI::Instance()); }
  static std::vector<int32_t> Visible() {
    std::vector<int32_t> ids;
    for (const auto& card : ArsenalUI::Instance()->TokenEntries()) {
      if (card->Owner().Shown()) ids.push_back(card->GetUnitID());
    }
    return ids;
  }
  template <class Action>
  static std::vector<Ref<Action>> Sent() {
    std::vector<Ref<Action>> found;
    for (const auto& action : ServerActionManager::Get().WaitingActions()) {
      if (const Ref<Action> one = As<Action>(action)) found.push_back(one);
    }
    return found;
  }
};

// --- Units ---

TEST_F(ArsenalUITest, MovesADraggedCardIntoASlot) {
  UnitManager::Get().FindUnit(c_kite)->LootLevel = 3;
  player.PvP->SetCurrentBandID(2);
  Open();
  EXPECT_EQ(Screen().Text("TroopsFound"), "Found: 3 of 4");
  EXPECT_THAT(Visible(), ElementsAre(c_caller, c_kite));
  EXPECT_EQ(Screen().Text("Card4/FromRank"), "From rank 3 on");

  Screen().DragTo("Card2", "Seat1");
  game.Settle();
  EXPECT_THAT(player.Info->Army->m_occupantIDs, ElementsAre(c_brawler, c_caller, c_marksman));
  ASSERT_EQ(Sent<UpdatePlayerArmyAction>().size(), 1u);
  EXPECT_THAT(Sent<UpdatePlayerArmyAction>()[0]->m_occupantIDs, ElementsAre(c_brawler, c_caller, c_marksman));
  EXPECT_THAT(Visible(), ElementsAre(c_kite));
  Screen().Press("Close");
  game.Settle();
  EXPECT_FALSE(ArsenalUI::Instance());
  ASSERT_EQ(Sent<MarkCitizenAsViewedAction>().size(), 1u);
  EXPECT_EQ(Sent<MarkCitizenAsViewedAction>()[0]->m_citizenTemplateID, c_caller);
}

TEST_F(ArsenalUITest, ShowsUnitsWhenOpenedByLink) {
  const int32_t id = GameSettings::Screens().ArsenalUITID();
  const auto result = Authored<ResOpenUI>("{\"m_uiTid\": " + std::to_string(id) + "}");
  EXPECT_TRUE(result->RunResult(*New<GameEventParticipant>(&game.Game())));
  game.Settle();
  EXPECT_THAT(Visible(), ElementsAre(c_caller, c_kite));
}

TEST_F(ArsenalUITest, FitsNamesOfOtherLanguages) {
  Open();
  LengthenTexts(*Screen().Top());
  TestClock::Frames(1);
  EXPECT_THAT(FindLayoutFaults(*Screen().Top()), IsEmpty());
}

TEST_F(ArsenalUITest, HidesTheLevelUpArrowAtTheLastLevel) {
  CitizenData& brawler = *Town().GetCitizenDataByID(c_brawler);
  brawler.SetTokenAmount(1000, nullptr, false);
  for (const int32_t below : {1, 0}) {
    brawler.SetLevel(brawler.Template()->GetMaxLevel() - below, game.Game());
    Open();
    EXPECT_EQ(Screen().IsShown("Seat0/LevelUp"), below > 0) << below;
    Screen().Press("Close");
    game.Settle();
  }
}

TEST_F(ArsenalUITest, ShowsBadgeAgainWhenAccountChanges) {
  Town().GetCitizenDataByID(c_brawler)->SetTokenAmount(1000, nullptr, false);
  Town().GetCitizenDataByID(c_caller)->SetIsNew(false);
  ArsenalUI::sm_viewedLevelableUnits = {c_brawler};
  EXPECT_FALSE(ArsenalUI::HasTroopActions());
  Account::OnChanging.Raise();
  EXPECT_TRUE(ArsenalUI::HasTroopActions());
}

TEST_F(ArsenalUITest, IgnoresRemovedUnitsInBadge) {
  constexpr int32_t c_removed = 987654;  // no longer part of the content
  Town().AllCitizens = {New<CitizenData>(c_removed, 1)};
  EXPECT_FALSE(ArsenalUI::HasTroopActions());
}

TEST_F(ArsenalUITest, ReplacedUnitsGlideBackToTheLibrary) {
  ArsenalUI& arsenal = Open();
  Screen().DragTo("Card2", "Seat0");
  const ArsenalTokenEntry& brawler = *arsenal.GetArsenalTokenEntry(UnitManager::Get().FindUnit(c_brawler).Get());
  EXPECT_TRUE(brawler.Owner().Shown());
  EXPECT_FALSE(brawler.Container()->IsInside(&brawler.Owner()));
  game.Settle();
  EXPECT_TRUE(brawler.Container()->IsInside(&brawler.Owner()));

  // Slots can be swapped in both directions, and a slot can be swapped with a card of the library.
  Screen().DragTo("Seat0/Home", "Seat2");
  EXPECT_THAT(player.Info->Army->m_occupantIDs, ElementsAre(c_marksman, 0, c_caller));
  Screen().DragTo("Seat2/Home", "Card1");
  EXPECT_THAT(player.Info->Army->m_occupantIDs, ElementsAre(c_marksman, 0, c_brawler));
}

TEST_F(ArsenalUITest, PicksUpCardsOnlyByDownwardDrags) {
  ArsenalUI& arsenal = Open();
  Screen().Drag("Card2", {200, 10});
  Screen().Drag("Card2", {60, 120});
  Screen().Drag("Seat1/Home", {0, 120});  // an empty slot
  EXPECT_THAT(player.Info->Army->m_occupantIDs, ElementsAre(c_brawler, 0, c_marksman));
  EXPECT_TRUE(arsenal.TokenEntries()[0]->Container()->IsInside(&arsenal.TokenEntries()[0]->Owner()));
}

TEST_F(ArsenalUITest, ShortDragCountsAsTap) {
  SceneObject::New("Flow")->Add<QorvUICentralizer>();
  Open();
  for (const char* card : {"Seat0/Home", "Card2"}) {
    Screen().Drag(card, {10, -18});
    game.Settle();
    const UnitDetailsUI* details = Screens::Inspection()->UnitDetails();
    ASSERT_TRUE(details && details->Running()) << card;
    TestGame::PressBack();
    game.Settle();
  }
}

// A tutorial highlights a slot. Dragging a unit hides the highlights of all slots.
TEST_F(ArsenalUITest, HighlightOfTutorialReturnsAfterDrag) {
  Open();
  const auto highlight = Authored<HighlightUMVUnitAction>(R"({"m_unitID": 1, "m_isInUnitSlot": true})");
  ASSERT_TRUE(highlight->CanStart());
  highlight->Start();
  EXPECT_TRUE(Screen().IsShown("Seat0/Highlight"));
  Screen().Drag("Seat0/Home", {0, 200});
  game.Settle();
  highlight->CheckResult(&game.Game());
  EXPECT_TRUE(Screen().IsShown("Seat0/Highlight"));
  highlight->CleanUp();
  EXPECT_FALSE(Screen().IsShown("Seat0/Highlight"));
}

TEST_F(ArsenalUITest, ReturnsADraggedCardWhenTheListIsHidden) {
  ArsenalUI& arsenal = Open();
  const ArsenalTokenEntry& card = *arsenal.GetArsenalTokenEntry(UnitManager::Get().FindUnit(c_caller).Get());
  const auto corners = card.Owner().Rect()->Corners();
  const Vector2 at = ((corners[0] + corners[2]) * 0.5f).XY();
  Input::FingerDown(1, at);
  TestClock::Frames(1);
  for (float way = 0; way < 80; way += 20) {
    Input::FingerMove(1, at - Vector2(0, way));
    TestClock::Frames(1);
  }
  EXPECT_FALSE(card.Container()->IsInside(&card.Owner()));
  EXPECT_FALSE(arsenal.CloseButton()->Interactive());
  arsenal.ShowBaseLibrary(false);
  EXPECT_TRUE(card.Container()->IsInside(&card.Owner()));
  EXPECT_TRUE(arsenal.CloseButton()->Interactive());
  Input::FingerUp(1, at);
  TestClock::Frames(1);
}

TEST_F(ArsenalUITest, ShowsUnitsThatWereBoughtInTheShop) {
  Open();
  EXPECT_EQ(Screen().Text("TroopsFound"), "Found: 3 of 4");
  Own(c_kite);
  QorvShopUI::OnStoreClose.Raise();
  game.Settle();
  EXPECT_EQ(Screen().Text("TroopsFound"), "Found: 4 of 4");
}

TEST_F(ArsenalUITest, HidesItsTitleBehindUnitDetails) {
  SceneObject::New("Flow")->Add<QorvUICentralizer>();
  Open();
  Screens::Inspection()->InspectCitizen(Town().GetCitizenDataByID(c_brawler), true);
  const TestScreen offer = game.Open("UnitDetailsShopUI");
  offer.Get<UnitDetailsUI>()->Hide();
  EXPECT_FALSE(Screen().IsShown("Header/Title"));
  Screens::Inspection()->UnitDetails()->Hide();
  EXPECT_TRUE(Screen().IsShown("Header/Title"));
}

TEST_F(ArsenalUITest, SwitchesToCrystalsWhileTheLibraryLoads) {
  ArsenalUI& arsenal = *ArsenalUI::OpenArsenalUI(true);
  while (arsenal.TokenEntries().empty()) TestClock::Frames(1, 1.0f / 60);
  EXPECT_FALSE(arsenal.UnitLoadComplete());
  arsenal.SwitchToCrystalMangement();
  game.Settle();
  EXPECT_FALSE(Screen().IsShown("TroopsFound"));
}

TEST_F(ArsenalUITest, ScalesTheLibraryToTheScreenHeight) {
  const auto scaleAt = [&](int a_height) {
    Display::SetSize(1136, a_height);
    TestClock::Frames(2);
    ArsenalUI& arsenal = *ArsenalUI::Instance();
    CellLayout& grid = *arsenal.Owner().GetInChildren<CellLayout>(true);
    grid.SetCellSize({100, 100});
    arsenal.SwitchToTroopManagement();
    game.Settle();
    return std::pair(grid.FixedCount(), grid.Owner().LocalScale().x);
  };
  Open();
  EXPECT_EQ(scaleAt(700), std::pair(3, 1.0f));
  EXPECT_EQ(scaleAt(680), std::pair(2, 1.4f));
}

TEST_F(ArsenalUITest, WidensCardsToFillTheLibrary) {
  for (const int32_t unit : {c_kite, 5, 6, 8, 9, 10, 11, 12}) Own(unit);
  ArsenalUI& arsenal = Open();
  const auto right = [](const ScreenRect& a_rect) { return a_rect.Corners()[2].x; };
  const ScreenRect& view = arsenal.Owner().GetInChildren<ScrollView>()->View();
  const auto expectFilled = [&](size_t a_cards) {
    ASSERT_THAT(Visible(), testing::SizeIs(a_cards));
    float last = 0;
    for (const auto& card : arsenal.TokenEntries()) {
      if (card->Owner().Shown()) last = std::max(last, right(*card->Owner().Rect()));
    }
    EXPECT_NEAR(right(view) - last, 6, 1);
  };
  expectFilled(9);
  Screen().DragTo("Card2", "Seat1");  // leaves one column less
  game.Settle();
  expectFilled(8);
  Display::SetSize(640, 1136);
  game.Settle();
  expectFilled(8);
}

// --- Exhausted units ---

struct TiredUnitsTest : ArsenalUITest {
  TiredUnitsTest() {
    ExhaustionTemplateManager::Find(1)->m_libraryResetCost = {5, 8};
    player.Info->InitInventory(0, 20, 0);
    ExhaustionData& kind = *player.PlayerExhaustionData->GetOrCreateExhaustionData(1, TimeUtility::Server());
    for (const int32_t unit : {c_brawler, c_caller, c_marksman}) kind.IncrementExhaustion(unit);
  }
  TestScreen Panel() { return TestScreen(ArsenalUI::Instance()->Get<CleanseRadiationPanelUI>()); }
  void CleanseAll() {
    Screen().Press("Cleanse/All");
    game.Settle();
    TestScreen(game.Canvas().Owner().GetInChildren<ConfirmUI>()).Press("Go");
    game.Settle();
  }
};

TEST_F(ArsenalUITest, ExhaustionMarkMovesWithTheUnit) {
  player.PlayerExhaustionData->GetOrCreateExhaustionData(1, TimeUtility::Server())->IncrementExhaustion(c_brawler);
  Open();
  const auto tiredSeats = [] {
    std::vector<int> seats;
    for (const int seat : {0, 1, 2}) {
      if (Screen().IsShown("Seat" + std::to_string(seat) + "/Tired")) seats.push_back(seat);
    }
    return seats;
  };
  EXPECT_THAT(tiredSeats(), ElementsAre(0));
  Screen().DragTo("Seat2/Home", "Seat0");
  game.Settle();
  EXPECT_THAT(tiredSeats(), ElementsAre(2));
  Screen().DragTo("Seat2/Home", "Seat1");  // an empty slot
  game.Settle();
  EXPECT_THAT(tiredSeats(), ElementsAre(1));
}

TEST_F(TiredUnitsTest, CleansesAllUnitsForOnePrice) {
  Open();
  EXPECT_EQ(Screen().Text("Cleanse/All/Caption"), "8");
  EXPECT_TRUE(Screen().IsShown("Card2/Tired"));
  EXPECT_TRUE(Screen().IsShown("Seat0/Tired"));
  CleanseAll();
  EXPECT_TRUE(LoadingPopupUI::Instance());  // prevents another request at a price that may change
  const auto request = TestServer::Find("PlayerDataStore/ClearAllExhaustion");
  ASSERT_TRUE(request);
  EXPECT_THAT(QVServiceClient::ToJson(request->Params()[0].second), testing::HasSubstr(R"("CurrencySpent":8)"));
  EXPECT_THAT(Sent<CleanseUnitAction>(), IsEmpty());

  TestServer::Answer("PlayerDataStore/ClearAllExhaustion", R"({"CurrencySpent":8,"ExhaustionID":1})");
  game.Settle();
  EXPECT_FALSE(LoadingPopupUI::Instance());
  Name();
  EXPECT_EQ(Sent<CleanseUnitAction>().size(), 1u);
  EXPECT_FALSE(Screen().IsShown("Card2/Tired"));
  EXPECT_FALSE(Screen().IsShown("Seat0/Tired"));
  EXPECT_FALSE(Screen().IsShown("Cleanse/All"));
}

TEST_F(TiredUnitsTest, ShowsThatUnitsHaveRecovered) {
  Open();
  EXPECT_TRUE(Screen().IsShown("Cleanse/All"));
  const DateTime end = TimeUtility::Server() - TimeSpan::FromSeconds(1);
  player.PlayerExhaustionData->GetFirstActiveExhaustionData()->Sync(end, {{c_brawler, 1}, {c_caller, 1}});
  TestClock::Frames(20);
  game.Settle();
  Name();
  EXPECT_FALSE(Screen().IsShown("Cleanse/All"));
  EXPECT_FALSE(Screen().IsShown("Card2/Tired"));
  EXPECT_FALSE(Screen().IsShown("Seat0/Tired"));
}

TEST_F(TiredUnitsTest, PlaysEffectOnTheCleansedCard) {
  Open();
  const auto cleanse = [&](int32_t a_unit) {
    player.PlayerExhaustionData->ClearUnitExhaustion(a_unit, 1);
    ExhaustionRequestManager::Get().SingleExhaustionCleared.Raise(a_unit);
    TestClock::Frames(2, 1.0f / 60);
    Name();
  };
  cleanse(c_caller);
  EXPECT_TRUE(Screen().IsShown("Card2/Rested"));
  cleanse(c_brawler);
  EXPECT_TRUE(Screen().IsShown("Seat0/Rested"));
  EXPECT_FALSE(Screen().Find("Card1/Rested")->Active()) << "the hidden card of the same unit";
}

TEST_F(TiredUnitsTest, StaysOpenBelowDetailsOfExhaustedUnit) {
  SceneObject::New("Flow")->Add<QorvUICentralizer>();
  Open();
  UnitDetailsUI* details = Screens::Inspection()->InspectCitizen(Town().GetCitizenDataByID(c_brawler), true);
  ResourceBarPanel::OnResourceClicked.Raise();
  game.Settle();
  EXPECT_TRUE(ArsenalUI::Instance());
  details->Hide();
  ResourceBarPanel::OnResourceClicked.Raise();
  game.Settle();
  EXPECT_FALSE(ArsenalUI::Instance());
}

TEST_F(TiredUnitsTest, SendsNoCleanseRequestWithoutEnoughTP) {
  player.Info->InitInventory(0, 3, 0);
  Open();
  CleanseAll();
  EXPECT_FALSE(TestServer::Find("PlayerDataStore/ClearAllExhaustion"));
}

// --- Towers ---

struct TowerSeatsTest : ArsenalUITest {
  static constexpr int32_t c_repeater = 1101;
  static constexpr int32_t c_chiller = 1103;
  std::vector<std::pair<int32_t, int32_t>> changes;

  TowerSeatsTest() {
    SceneObject* below = game.Canvas().Owner().FindChild("Inset")->FindChild("HUDs");  // same hierarchy as in the game
    game.Open("TownHUDUI").Top()->SetParent(below, Keep::Local);
    SceneObject::New("Flow")->Add<QorvUICentralizer>();
    for (const int32_t id : {c_repeater, c_chiller}) {
      if (!Town().GetTowerDataByID(id)) Town().AllDefenseTowers.push_back(New<DefenseTowerUnitData>(id));
      Town().GetTowerDataByID(id)->SetIsNew(false);
    }
    Town().m_towerSlots = {c_repeater, 0};
  }
  void DropChillerOnFirstSeat() {
    ArsenalUI& arsenal = Open();
    Screen().Press("Tabs/Towers");
    game.Settle();
    Name();
    arsenal.del_newTowerInSlot.Add(nullptr,
                                   [this](int32_t a_left, int32_t a_came) { changes.emplace_back(a_left, a_came); });
    Screen().DragTo("Card1103", "Seat0");
    game.Settle();
    if (auto* question = game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>()) {
      TestScreen(question).Press("Go");
      game.Settle();
    }
    EXPECT_THAT(Sent<MarkTowerAsViewedAction>(), IsEmpty());
  }
};

TEST_F(TowerSeatsTest, ChangingATowerOpensTheTownEditor) {
  Town().XP = New<Experience>(2);
  DropChillerOnFirstSeat();
  EXPECT_EQ(game.Game().PlayerTown->GetDefenseTowerBySlotIndex(0), c_chiller);
  EXPECT_THAT(changes, ElementsAre(std::pair(c_repeater, c_chiller)));
  EXPECT_FALSE(ArsenalUI::Instance());
  EXPECT_TRUE(game.Canvas().Owner().GetInChildren<TownEditHUDUI>());
  game.Game().PlayerTown->ResetTown();  // same as "Start over" in the editor
  EXPECT_EQ(game.Game().PlayerTown->GetDefenseTowerBySlotIndex(0), c_repeater);
}

TEST_F(TowerSeatsTest, KeepsTheTowerWhileTheEditorIsLocked) {
  DropChillerOnFirstSeat();
  EXPECT_EQ(game.Game().PlayerTown->GetDefenseTowerBySlotIndex(0), c_repeater);
  EXPECT_THAT(changes, IsEmpty());
  EXPECT_TRUE(ArsenalUI::Instance());
}

}  // namespace
}  // namespace qorv
