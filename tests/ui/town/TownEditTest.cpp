// Tests the town editor's cards, points and slots, and the layout that it sends to the server.
#include <gmock/gmock.h>

#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Toggle.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/town/grid/GridData.h"
#include "tests/support/TestScreens.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"
#include "ui/town/TownSelectorView.h"

namespace qorv {
namespace {

constexpr int32_t c_largeHouse = 3;
constexpr const char* c_largeHouseCard = "TownEditEntry(Clone)Fodder3x3";

struct TownEditTest : testing::Test {
  TestGame game{"Trained"};
  Ref<QorvUICentralizer> flow = SceneObject::New("Flow")->Add<QorvUICentralizer>();

  ~TownEditTest() override {
    if (!flow) return;
    if (flow->TownEditHUD()) DestroyNow(&flow->TownEditHUD()->Owner());
    DestroyNow(&flow->Owner());
  }
  TestScreen Open(bool a_slotUnlock = false) {
    flow->OpenBuildingMovePanel(a_slotUnlock, false, false, false);
    game.Settle();
    return TestScreen(flow->TownEditHUD());
  }
  TownEditHUDUI& Editor() { return *flow->TownEditHUD(); }
  TestScreen Box() { return TestScreen(game.Canvas().Owner().GetInChildren<QorvPlatformMessageBox>()); }
  TownInstance& town() { return *game.Game().PlayerTown; }
  TownDataTemplate& Level() { return *TownDataManager::Get().FindTownData(town().TownLevel()); }
  // Returns the texts of all floating messages.
  std::vector<std::string> Told() {
    std::vector<std::string> texts;
    for (const auto* notice : game.Canvas().Owner().GetAllInChildren<HUDFloatyTxt>()) {
      texts.push_back(notice->Owner().GetInChildren<Label>()->Text());
    }
    return texts;
  }
  static Ref<UpdateTownAction> Sent() {
    Ref<UpdateTownAction> sent;
    for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
      const Ref<UpdateTownAction> layout = As<UpdateTownAction>(action);
      EXPECT_FALSE(layout && sent) << "sent twice";
      if (layout) sent = layout;
    }
    return sent;
  }
};

TEST_F(TownEditTest, ExplainsMissingConstructionPoints) {
  BuildingManager::Get().FindBuilding(c_largeHouse)->m_placementCost = 10;
  town().TakeTownSnapshot();
  Level().m_totalConstructionPts = town().ConstructPts() + 5;
  const TestScreen editor = Open();
  EXPECT_TRUE(editor.IsShown("TownEditEntry(Clone)0/Card/Normal"));
  EXPECT_FALSE(editor.IsShown("TownEditEntry(Clone)0/Card/Normal/Count"));  // towers show no count
  editor.Press("Buildings/Other");
  EXPECT_EQ(editor.Text(fmt::format("{}/Count", c_largeHouseCard)), "x0");
  const size_t before = town().Buildings().size();
  editor.Press(c_largeHouseCard);
  EXPECT_THAT(Told(), testing::ElementsAre("Not enough building points"));
  EXPECT_EQ(town().Buildings().size(), before);
}

TEST_F(TownEditTest, ExplainsMissingTowerPoints) {
  town().TakeTownSnapshot();
  Level().m_totalTowerPts = town().TowerPts();
  const TestScreen editor = Open();
  editor.Press("TownEditEntry(Clone)0");
  EXPECT_THAT(Told(), testing::ElementsAre("All tower points are used"));
  TestClock::Frames(40, 0.1f);

  ++Level().m_totalTowerPts;  // less than a tower costs
  Editor().UpdateFillBars(false);
  editor.Press("TownEditEntry(Clone)0");
  EXPECT_THAT(Told(), testing::ElementsAre("Not enough tower points"));
}

TEST_F(TownEditTest, ReplacedTowerFreesPointsForOthers) {
  constexpr int32_t c_repeater = 1101;
  constexpr int32_t c_chiller = 1103;
  TownData& data = *town().Data;
  for (const int32_t id : {c_repeater, c_chiller}) {
    if (!data.GetTowerDataByID(id)) data.AllDefenseTowers.push_back(New<DefenseTowerUnitData>(id));
  }
  data.m_towerSlots = {c_repeater, c_chiller};
  town().TakeTownSnapshot();
  Level().m_totalTowerPts = town().TowerPts();
  Open();
  EXPECT_TRUE(Editor().GetTowerInSlot(0)->IsGray());
  Level().m_totalTowerPts += 10;  // as if another tower had left the town
  Editor().TowerSelected(0, c_chiller);
  EXPECT_FALSE(Editor().GetTowerInSlot(0)->IsGray());
}

TEST_F(TownEditTest, CardsShowHowManyHousesCanBeAdded) {
  const TestScreen editor = Open();
  editor.Press("Buildings/Other");
  const int32_t left = Level().m_totalConstructionPts - town().ConstructPts();
  ASSERT_GT(left, 0);
  for (const auto& [size, cost] : {std::pair("1x1", 1), {"2x2", 2}, {"3x3", 4}}) {
    const std::string count = editor.Text(fmt::format("TownEditEntry(Clone)Fodder{}/Count", size));
    EXPECT_EQ(count, fmt::format("x{}", left / cost)) << size;
  }
  EXPECT_TRUE(editor.IsShown("TownEditEntry(Clone)/Normal"));  // the wall
  EXPECT_FALSE(editor.IsShown("TownEditEntry(Clone)/Count"));
}

TEST_F(TownEditTest, AnimatesUnlockedTowerSlot) {
  town().ExpandTowerSlots(1);
  Open(true);
  TownEditEntry* card = Editor().GetTowerInSlot(2);
  ASSERT_TRUE(card);
  EXPECT_EQ(Editor().m_cardToUnlock, card);
  const TestScreen seen(card);
  EXPECT_TRUE(seen.IsShown("Locked"));
  Editor().TriggerSlotUnlock();
  game.Settle();
  EXPECT_FALSE(seen.IsShown("Locked"));
  EXPECT_TRUE(seen.IsShown("Add"));
  EXPECT_TRUE(seen.Get<Button>()->Interactive());
  EXPECT_TRUE(TestScreen(Editor().GetTowerInSlot(1)).IsShown("Add"));
  EXPECT_TRUE(TestScreen(Editor().GetTowerInSlot(3)).IsShown("Locked"));
}

TEST_F(TownEditTest, UnlocksTowerSlotOnHiddenTab) {
  town().ExpandTowerSlots(1);
  for (const bool isHiddenBefore : {true, false}) {
    const TestScreen editor = Open(true);
    const TestScreen card(Editor().GetTowerInSlot(2));
    if (isHiddenBefore) Editor().SetTowerTabActive(false);
    Editor().TriggerSlotUnlock();
    TestClock::Frames(2, 0.05f);
    Editor().SetTowerTabActive(false);
    game.Settle();
    editor.Press("Towers/Other");
    EXPECT_FALSE(card.IsShown("Locked")) << isHiddenBefore;
    EXPECT_TRUE(card.IsShown("Add")) << isHiddenBefore;
    EXPECT_TRUE(card.Get<Button>()->Interactive()) << isHiddenBefore;
    editor.Press("Done");
  }
}

TEST_F(TownEditTest, UnlocksTowerSlotIfResetDuringAnimation) {
  town().ExpandTowerSlots(1);
  const TestScreen editor = Open(true);
  Editor().TriggerSlotUnlock();
  editor.Press("Tools/Reset");
  TestClock::Frames(2, 0.05f);
  Box().Press("Go");
  game.Settle();
  const TestScreen card(Editor().GetTowerInSlot(2));
  EXPECT_FALSE(card.IsShown("Locked"));
  EXPECT_TRUE(card.IsShown("Add"));
}

TEST_F(TownEditTest, BackKeyClosesEditorWithoutFlow) {
  const TestScreen editor = Open();
  DestroyNow(&flow->Owner());
  TestGame::PressBack();
  game.Settle();
  EXPECT_FALSE(editor.IsOpen());
  EXPECT_TRUE(Sent());
}

TEST_F(TownEditTest, SendsOneLayoutPerEdit) {
  for (const bool hasChanged : {true, false}) {
    const TestScreen editor = Open();
    if (hasChanged) town().Data->Grid->OccupantAdded.Raise();
    editor.Press("Done");
    EXPECT_FALSE(editor.IsOpen());
    const Ref<UpdateTownAction> sent = Sent();
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->m_grid, town().Data->Grid);
    sent->OnActionProcessed(*sent, {});
    EXPECT_EQ(Told().size(), hasChanged ? 1u : 0u);
    DestroyNow(&ServerActionManager::Get().Owner());  // discards the waiting actions
    TestClock::Frames(40, 0.1f);
  }
}

TEST_F(TownEditTest, CopiesLayoutInTwoSteps) {
  const TestScreen editor = Open();
  EXPECT_FALSE(editor.IsShown("Layouts"));  // a layout, biome or theme would not change the town
  Editor().Owner().FindChild("Layouts")->SetActive(true);
  game.Settle();
  editor.Press("Layouts/Choice/Copy");
  game.Settle();
  Box().Press("Layout2");
  Box().Press("Go");
  game.Settle();
  const auto* toggle = Box().Find("Layout2")->Get<Toggle>();
  EXPECT_FALSE(toggle->Interactive());
  Box().Press("Layout3");
  Box().Press("Go");
  game.Settle();
  EXPECT_FALSE(Box().IsOpen());
}

}  // namespace
}  // namespace qorv
